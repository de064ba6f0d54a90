import { oldestWalks, sees } from '../harness/both-phones.ts';

const sales = 'sysa/mobilephone/salesManage/';
const project = 'sysn/view/sales/pages/engineeringproject/project/';
const claims = 'sysn/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/';

oldestWalks([
  ['the home, a list and a form', '', '采购单', '凌沣包装制品厂', '采购添加'],
  ['fields to read', 'sysn/view/samples/FieldsRead.ashx', '字段示例', '采购合同.txt'],
  [
    'an order to read',
    'sysn/view/store/caigou/CaiGouDetails.ashx?ord=270',
    sees('采购分类'),
    '审批记录',
    '附件',
    '青麓机电设备有限公司',
    '供应商详情',
  ],
  ['stock moves', 'sysn/view/stock/pages/kumovemanage/KuMoveList.ashx', '调拨入库'],
  ['purchase management', 'sysa/mobilephone/storemanage/caigou/list.asp?stype=1', '共18条'],
  ['the filter of a list', 'sysn/view/store/caigou/CaiGouList.ashx', '筛选', '逾期未到', '清空'],
  ['products by category', `${sales}product/billlist.asp`, '轴承', '共6条'],
  ['stock warnings', 'sysn/view/store/stock/StockWarningList.ashx', '高于上限', sees('库存上限')],
  ['negotiations', 'sysa/mobilephone/systemmanage/replylist.asp', sees('添加的点评')],
  ['expenses by status', 'sysa/mobilephone/financeManage/expenditurelist.asp', '待审批', '共12条'],
  ['receivables to tick', 'sysa/mobilephone/financeManage/moneyback/list.asp', '多选', sees('合并收款')],
  ['an account', 'sysa/mobilephone/financeManage/banklist.asp', '招商银行一般户', sees('-4200.50')],
  ['a reply', 'sysa/mobilephone/systemmanage/reply.asp?ord=1', '添加', sees('下次联系'), '自由填写'],
  ['the phases of a project', `${project}ProjectStageList.ashx?ord=1`, sees('主机就位')],
  ['a project', `${project}ProjectDetails.ashx?ord=1`, sees('主机就位')],
  ['an approval', `${claims}Detail.ashx`, '审批金额 1200.50', '取消', '同意'],
]);
