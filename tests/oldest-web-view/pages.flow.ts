import { oldestWalks, sees } from '../harness/both-phones.ts';

const statistics = 'sysa/mobilephone/statisticsManage/';
const plans = 'sysa/mobilephone/officemanage/plan/';

oldestWalks([
  ['the chart of a statistic', `${statistics}purchase.asp`, sees('总计'), '采购统计', '统计明细'],
  [
    'its rankings',
    `${statistics}purchase.asp`,
    '采购排行',
    '采购人员',
    '周转排行',
    sees('库存周转TOP20'),
    '采购金额',
  ],
  [
    'the filter of a statistic',
    `${statistics}suppliers.asp`,
    sees('共40条'),
    '筛选',
    sees('采购分类'),
    '重置',
  ],
  ['bars by category', `${statistics}categories.asp`, '采购人员', sees('总计'), '采购分布', '统计明细'],
  [
    'the production of a contract',
    '',
    '生产',
    '生产进度追踪',
    '查看更多 >>',
    sees('第 1/2 页'),
    '标准气缸',
    '标准气缸派工（PG00003）',
    '加工工序',
  ],
  [
    'a production order and its processes',
    'sysn/view/produce/ProductionOrderProgressDetail.ashx?ord=1',
    sees('核定产量'),
    'PG00001',
    '定子嵌线',
  ],
  ['rings by currency', `${statistics}currencies.asp`, '月', '美元'],
  ['the models of charts', 'view/statistics/verChartsModel.html', '周', sees('总计'), '面积图', '占比图'],
  [
    'a notice to change',
    'sysa/mobilephone/officeManage/notice/add.asp?ord=1',
    sees('停止收发货'),
    '部分',
    '采购部',
    '全选',
  ],
  ['the schedule', `${plans}schedule.asp`, sees('部门晨会'), '周', sees('本周目标'), '年', '本年目标'],
  ['the plan of a day and its form', `${plans}content.asp?ord=1`, '更多', '修改', sees('完成说明')],
  ['a plan to review', `${plans}content.asp?ord=2`, '点评', '完成得很好'],
  ['the plan of a month', `${plans}add_week_month.asp?sort=2`, sees('月计划日期')],
]);
