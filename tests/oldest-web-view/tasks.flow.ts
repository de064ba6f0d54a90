import { oldestWalks, sees } from '../harness/both-phones.ts';

const folder = 'sysn/view/produceV2/ProcedureProgres/';

oldestWalks([
  [
    'the home of site workers',
    'sysn/view/sales/pages/engineeringprojects/construction/ConstructionMobileTaskList.ashx?home=1',
    '施工汇报',
    sees('镀锌钢管敷设'),
    '我的',
    sees('199****1001'),
  ],
  [
    'a task of a dispatch',
    'sysn/view/producev2/WorkAssign/MobileWorkAssignList.ashx',
    '微型减速电机派工',
    sees('工序计划'),
    '分配任务',
    sees('未分配数量'),
    '设备',
    sees('装配线 A'),
  ],
  [
    'the shares of a wage',
    `${folder}ProcessReportWageShareRole_Mobile.ashx?wfpId=2&cateIds=1,24&wsRole=3`,
    sees('分摊明细'),
    '按工作时长',
    '手动填写比例',
    sees('分摊比例（%）'),
  ],
  [
    'a report and its shares',
    `${folder}ProcessReportDetail_Mobile.ashx?process=10`,
    '按工作时长',
    sees('37.50'),
  ],
]);
