import { ExpenseStatistics } from '@/statistics/expense-statistics';
import { openStatistics } from '@/statistics/open';

openStatistics(new ExpenseStatistics(), '费用统计分析');
