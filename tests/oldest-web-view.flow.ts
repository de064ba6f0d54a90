import { bothFlow, scan, sees, type Step, swipe, type } from './harness/both-phones.ts';

const order = 'sysn/view/store/caigou/caigoubill.ashx';
const claims = 'sysn/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/';

/** Each way begins at a server page, or at the home, and leads through screens by what is tapped there. */
bothFlow.for<[name: string, open: string, ...way: Step[]]>([
  ['the home, a list and a form', '', '采购单', '凌沣包装制品厂', '采购添加'],
  ['fields to read', 'sysn/view/samples/FieldsRead.ashx', '字段示例', '采购合同.txt'],
  ['stock moves', 'sysn/view/stock/pages/kumovemanage/KuMoveList.ashx', '调拨入库'],
  ['purchase management', 'sysa/mobilephone/storemanage/caigou/list.asp?stype=1', '共18条'],
  ['a list to pick from', order, '供应商', '梧溪五金工具厂', '蒋静怡'],
  ['the filter of a list', 'sysn/view/store/caigou/CaiGouList.ashx', '筛选', '逾期未到', '清空'],
  ['a tree to pick from', order, '采购人员', '仓储部', '钱志远', '采购添加'],
  ['many options', 'sysn/view/samples/Fields.ashx', '工位', '北区工位004', '北区工位004'],
  ['colleagues to pick from', 'sysn/view/samples/Fields.ashx', '参与同事', '采购部', '已选择（7）', '取消'],
  [
    "a line's page",
    `${order}?ord=296`,
    swipe('工业触摸屏'),
    '编辑',
    '明细编辑',
    type('数量', '9'),
    '保存',
    '34645.40',
  ],
  ['a scan', order, '更多', '扫一扫', sees('扫描完毕(0)'), scan('2006800000019'), '扫描完毕(1)', '数量 1.00'],
  ['formatted text', 'sysn/view/samples/Fields.ashx', type('请输入图文', '先断电'), '先断电'],
  [
    'printing',
    `${order}?ord=200`,
    '更多',
    '远程打印',
    '采购单（一份）',
    '采购合同（一式两份）',
    '请选择',
    '采购专用章',
    '骑缝章',
    '密码验证',
  ],
  [
    'files and a signature',
    'sysn/view/samples/Fields.ashx',
    '字段示例',
    sees('采购合同.txt'),
    '全屏',
    '撤销',
  ],
  ['two lists under tabs', 'sysn/view/store/kuout/KuoutExec.ashx?ord=9', '扫码出库', '手动出库', '确认出库'],
  [
    'parts for a repair',
    'sysn/view/service/Repair.ashx',
    '手动添加',
    '标准气缸',
    sees('YX-10037'),
    '维修明细',
  ],
  [
    'a claim for expenses',
    `${claims}DetailInfoAdd.ashx`,
    '供应商',
    '更多',
    '费用分摊',
    '招待费(合计:300.00)',
  ],
  ['an approval', `${claims}Approve.ashx`, '审批金额 1200.50', '取消', '同意'],
  ['saving', `${order}?ord=300`, '去结算', '确定', '审批人', '李丽华（总经办）', '提交审批', '采购单'],
])('old terminals show %s as new phones do', ([, open, ...way], { phones }) => phones.walk(open, way));
