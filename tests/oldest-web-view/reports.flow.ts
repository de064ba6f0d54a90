import { oldestWalks, scan, sees, tap, type } from '../harness/both-phones.ts';

const report = 'sysn/view/produceV2/ProcedureProgres/ProcessReportScanfReport_Mobile.ashx';

oldestWalks([
  [
    'a report by scanning, and its lines',
    report,
    sees('请扫派工单码、工序码或人员码'),
    scan('PG00001'),
    sees('定子嵌线'),
    type('合格数量', '5'),
    tap('保存到汇总'),
    tap('查看明细'),
    '合计：5.00',
  ],
  [
    'tools for a report',
    report,
    sees('请扫派工单码、工序码或人员码'),
    scan('PG00001'),
    '指定用具',
    '定额数量',
  ],
  [
    'materials that are missing',
    report,
    sees('请扫派工单码、工序码或人员码'),
    scan('PG00003'),
    sees('缸筒珩磨'),
    type('合格数量', '5'),
    '保存并继续',
    '物料未上料',
  ],
]);
