import { h } from 'vue';
import { openSample } from '@/statistics/samples';

openSample({}, () => h('p', '列表编辑页面'), '列表');
