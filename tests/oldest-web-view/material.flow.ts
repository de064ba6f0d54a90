import { oldestWalks, scan, sees } from '../harness/both-phones.ts';

oldestWalks([
  [
    'material to requisition, and merged lines',
    'sysn/view/produceV2/Material/MobileOrdersAdd.ashx',
    '扫描添加',
    sees('手动输入'),
    scan('PG00001'),
    sees('三相异步电动机'),
    '扫描完毕(1)',
    '查看明细',
    sees('未领料数量'),
    '保存',
  ],
  [
    'what is left of material',
    'sysn/uview/produce/Pages/Material/MobileReturnMaterialAdd.ashx',
    '扫描添加',
    sees('手动输入'),
    scan('2006800000071'),
    sees('关联单据'),
    '全选',
    '确定',
  ],
  [
    'a list of what is left of material',
    'sysn/uview/produce/Pages/Material/MobileWasteAdd.ashx',
    '手动添加',
    sees('深沟球轴承'),
    '选好了(0)',
    '废料添加(0)',
  ],
  [
    'a plan of production',
    'sysn/view/produceV2/ManuPlansPre/MobileManuPlanPreAdd.ashx',
    '手动添加',
    '加入预计划',
    '选好了',
    sees('预计划数量'),
    '选好了',
    sees('审批人'),
  ],
]);
