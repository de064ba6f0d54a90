import { openOwnPage } from '@/own-pages/open';
import { SearchSample } from '@/statistics/samples-parts';
import SamplesSearch from '@/statistics/SamplesSearch.vue';

document.title = '首页';
openOwnPage(new SearchSample(), SamplesSearch);
