import { openOwnPage } from '@/own-pages/open';
import { SortSample } from '@/statistics/samples-parts';
import SamplesSort from '@/statistics/SamplesSort.vue';

document.title = '首页';
openOwnPage(new SortSample(), SamplesSort);
