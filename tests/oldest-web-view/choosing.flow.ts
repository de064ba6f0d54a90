import { oldestWalks, sees, swipe } from '../harness/both-phones.ts';

const order = 'sysn/view/store/caigou/caigoubill.ashx';
const payments = 'sysn/uview/finace/Pages/MobilePhone/Payback/PaybackSure/MobilePayBackSure';
const sales = 'sysa/mobilephone/salesManage/';

oldestWalks([
  ['a list to pick from', order, '供应商', '梧溪五金工具厂', '蒋静怡'],
  ['a storage location', 'sysn/view/samples/Fields.ashx', '存放库位', '五金原料仓 A02'],
  ['serial numbers', 'sysn/view/samples/Fields.ashx', '出库序列号', 'QC26-0074', sees('合计：1'), '全选'],
  ['acceptance bills', `${payments}AcceptanceList.ashx?Company=4`, '全选', sees('合计:20张')],
  ['a tree to pick from', order, '采购人员', '仓储部', '钱志远', '采购添加'],
  ['many options', 'sysn/view/samples/Fields.ashx', '工位', '北区工位004', '北区工位004'],
  ['colleagues to pick from', 'sysn/view/samples/Fields.ashx', '参与同事', '采购部', '已选择（7）', '取消'],
  ['a contract to share', `${sales}contract/share.asp?ord=47`, '共享给以下用户', '采购部', '全选'],
  ['a customer to hand over', `${sales}custom/assign.asp?ord=4`, '采购部', '王若溪'],
  ['products of a contract', `${sales}contract/contractlist.asp?ord=46`, '个', sees('取消')],
  ['parts of a repair', `${sales}repair/DealProList.asp?repID=18`, sees('深沟球轴承')],
  ['rights to a document', 'sysn/view/office/document/DocumentShare.ashx?ord=3', '已选 4 个', sees('浏览')],
  [
    'addresses to choose from',
    'sysn/view/sales/delivery/Delivery.ashx',
    '陈建国',
    swipe('林晓燕'),
    '删除',
    '取消',
  ],
]);
