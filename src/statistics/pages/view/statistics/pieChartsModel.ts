import RingStatisticsView from '@/statistics/RingStatisticsView.vue';
import { openModel, RingSample } from '@/statistics/samples';
import { dataObj, oneTab } from '@/statistics/samples-data';

openModel(new RingSample(), RingStatisticsView, '饼图', dataObj('支出', oneTab));
