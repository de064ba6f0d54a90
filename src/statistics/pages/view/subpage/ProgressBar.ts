import { openSample } from '@/statistics/samples';
import SamplesProgress from '@/statistics/SamplesProgress.vue';

openSample({}, SamplesProgress, '进度条、步骤条组件');
