import { openSample } from '@/statistics/samples';
import SamplesWidgets from '@/statistics/SamplesWidgets.vue';

openSample({}, SamplesWidgets, '统计页面');
