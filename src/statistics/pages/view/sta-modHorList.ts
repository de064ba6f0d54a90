import { openStatistics } from '@/statistics/open';
import { ReportStatistics } from '@/statistics/report-statistics';
import StatisticsView from '@/statistics/StatisticsView.vue';

openStatistics(new ReportStatistics(), StatisticsView, '一个横向柱图和一个列表页');
