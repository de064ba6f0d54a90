import { h } from 'vue';
import { openOwnPage } from '@/own-pages/open';

document.title = '报表';
openOwnPage({ onPageLoad() {} }, () => h('p', '列表页面'));
