import { ListStatistics } from '@/statistics/list-statistics';
import { openStatistics } from '@/statistics/open';
import StatisticsView from '@/statistics/StatisticsView.vue';

openStatistics(new ListStatistics(), StatisticsView, '一个列表');
