import { openOwnPage } from '@/own-pages/open';
import { ManagementAnalysis } from '@/statistics/management';
import ManagementView from '@/statistics/ManagementView.vue';

openOwnPage(new ManagementAnalysis(), ManagementView);
document.title = '分析页面';
