/*
 * Opens the list of goods, with two commands that act on whichever page window.newApp holds when
 * they are called.
 */
import { openListPage } from '@/list/open';
import { GoodsChoice } from '@/packing/goods-choice';
import GoodsChoiceView from '@/packing/GoodsChoice.vue';

const choice = () => window.newApp as GoodsChoice;

openListPage(new GoodsChoice(), GoodsChoiceView, {
  selectAllData: () => choice().selectAllData(),
  shenhe: () => choice().shenhe(),
});
