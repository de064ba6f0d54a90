import { BarStatistics } from '@/statistics/bar-statistics';
import BarStatisticsView from '@/statistics/BarStatisticsView.vue';
import { openStatistics } from '@/statistics/open';

openStatistics(new BarStatistics(), BarStatisticsView);
