import { openStatistics } from '@/statistics/open';
import { RingStatistics } from '@/statistics/ring-statistics';
import RingStatisticsView from '@/statistics/RingStatisticsView.vue';

openStatistics(new RingStatistics(), RingStatisticsView);
