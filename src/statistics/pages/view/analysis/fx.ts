import { openOwnPage } from '@/own-pages/open';
import { beginBeforeScript } from '@/shell/start';
import { ManagementAnalysis } from '@/statistics/management';
import ManagementView from '@/statistics/ManagementView.vue';

openOwnPage(new ManagementAnalysis(), ManagementView);
beginBeforeScript();
document.title = '分析页面';
