/*
 * Opens the schedule's home page and sets the window title itself before it begins.
 */
import { openOwnPage } from '@/own-pages/open';
import { ScheduleHome } from '@/schedule/schedule-home';
import ScheduleHomeView from '@/schedule/ScheduleHomeView.vue';
import { beginBeforeScript } from '@/shell/start';

openOwnPage(new ScheduleHome(), ScheduleHomeView);
document.title = '日程管理';
beginBeforeScript();
