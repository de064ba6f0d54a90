import { openModel, productRanking, RankingSample } from '@/statistics/samples';
import { dataObj, fiveTrends } from '@/statistics/samples-data';
import StatisticsView from '@/statistics/StatisticsView.vue';

const title = '畅销产品排行榜';
openModel(new RankingSample(productRanking), StatisticsView, title, dataObj(title, fiveTrends));
