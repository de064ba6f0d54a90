import { expenseRanking, openModel, RankingSample } from '@/statistics/samples';
import { dataObj, fiveTrends } from '@/statistics/samples-data';
import SamplesRanking from '@/statistics/SamplesRanking.vue';

const title = '客户领用统计';
openModel(new RankingSample(expenseRanking), SamplesRanking, title, dataObj(title, fiveTrends));
