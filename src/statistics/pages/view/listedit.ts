import { h } from 'vue';
import { openOwnPage } from '@/own-pages/open';

document.title = '列表';
openOwnPage({ onPageLoad() {} }, () => h('p', '列表编辑页面'));
