import { openStatistics } from '@/statistics/open';
import { ProductStatistics } from '@/statistics/product-statistics';
import StatisticsView from '@/statistics/StatisticsView.vue';

openStatistics(new ProductStatistics(), StatisticsView);
