import { mountPage } from '@/shell/page';
import { Dashboard } from '@/statistics/dashboard';
import { installDashboardShell } from '@/statistics/dashboard-shell';
import DashboardView from '@/statistics/DashboardView.vue';

installDashboardShell();
document.title = '企业经营大盘';
const page = mountPage(new Dashboard(), DashboardView);
window.init = () => page.init();
document.addEventListener('plusready', () => void page.start(), { once: true });
