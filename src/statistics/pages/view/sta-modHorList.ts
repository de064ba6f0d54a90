import { openStatistics } from '@/statistics/open';
import { ReportStatistics } from '@/statistics/report-statistics';

openStatistics(new ReportStatistics(), '一个横向柱图和一个列表页');
