import { h } from 'vue';
import { openSample } from '@/statistics/samples';

openSample({}, () => h('p', '列表页面'), '报表');
