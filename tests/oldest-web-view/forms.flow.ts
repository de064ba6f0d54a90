import { oldestWalks, scan, sees, swipe, type } from '../harness/both-phones.ts';

const order = 'sysn/view/store/caigou/caigoubill.ashx';
const claims = 'sysn/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/';

oldestWalks([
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
  [
    'parts for a repair',
    'extrasys/mesb/appRepair/repair',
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
  [
    'a construction report',
    'sysn/view/sales/construction/ConstructionReport.ashx',
    type('工作时长', '8'),
    '人工3',
  ],
  ['an acceptance', 'sysn/view/sales/construction/QualityAcceptance.ashx', '不通过', '添加明细', '验收项2'],
  [
    'a contract with a discount',
    'sysn/view/sales/contract/ContractBill.ashx?ord=48',
    sees('合同修改'),
    '优惠',
    '折扣',
  ],
  [
    'instalments',
    'sysn/view/sales/pages/contract/MobileContractPayback.ashx?money=600',
    '新增期次',
    sees('回款第1期'),
    '按执行进度分期',
    '新增期次',
    sees('100.00%'),
  ],
  ['saving', `${order}?ord=300`, '去结算', '确定', '审批人', '李丽华（总经办）', '提交审批', '采购单'],
]);
