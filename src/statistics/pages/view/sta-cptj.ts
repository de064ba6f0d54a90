import { openStatistics } from '@/statistics/open';
import { ProductStatistics } from '@/statistics/product-statistics';

openStatistics(new ProductStatistics());
