import { openHostPage } from '@/own-pages/open';
import { ManagementAnalysis } from '@/statistics/management';
import ManagementView from '@/statistics/ManagementView.vue';

openHostPage(new ManagementAnalysis(), ManagementView);
document.title = '分析页面';
