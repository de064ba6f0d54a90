import { ExpenseStatistics } from '@/statistics/expense-statistics';
import { openStatistics } from '@/statistics/open';
import StatisticsView from '@/statistics/StatisticsView.vue';

openStatistics(new ExpenseStatistics(), StatisticsView, '费用统计分析');
