import BarStatisticsView from '@/statistics/BarStatisticsView.vue';
import { BarSample, openModel } from '@/statistics/samples';
import { dataObj, oneTab } from '@/statistics/samples-data';

openModel(new BarSample(), BarStatisticsView, '合同合计金额统计', dataObj('项目阶段漏斗', oneTab));
