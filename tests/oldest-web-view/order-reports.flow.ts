import { oldestWalks, sees } from '../harness/both-phones.ts';

const report = 'sysn/view/produceV2/ProcedureProgres/ProcessReportWAReport_Mobile.ashx';
const lines = 'sysn/view/produceV2/ProcedureProgres/ProcessReportWAReportDetail_Mobile.ashx';

oldestWalks([
  [
    'a report by work order',
    report,
    sees('温馨提示'),
    '请选择',
    'PG00001',
    sees('添加任务'),
    '新增工序',
    '工序1',
  ],
  [
    'the lines behind a quantity',
    `${lines}?isBf=1&num=3&procedure=总装`,
    sees('报废数量：3'),
    '新增明细',
    '保存',
  ],
]);
