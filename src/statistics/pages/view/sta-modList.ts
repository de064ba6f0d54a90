import { ListStatistics } from '@/statistics/list-statistics';
import { openStatistics } from '@/statistics/open';

openStatistics(new ListStatistics(), '一个列表');
