/** Products for the plan of a count. */
import { productChoice } from '@/stocktaking/product-choice';

productChoice({ page: 'StocktakingPlanAdd.ashx', title: '盘点计划添加', cell: 3, key: 0 });
