import { openOwnPage } from '@/own-pages/open';
import { MessageSample } from '@/statistics/samples-parts';
import SamplesMessage from '@/statistics/SamplesMessage.vue';

document.title = '销售';
openOwnPage(new MessageSample(), SamplesMessage);
