/** Products for a count. */
import { productChoice } from '@/stocktaking/product-choice';

productChoice({ page: 'kupd/StocktakingAdd.ashx', title: '直接盘点', cell: 1, key: 1 });
