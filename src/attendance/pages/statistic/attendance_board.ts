import { AttendanceBoard } from '@/attendance/attendance-board';
import AttendanceBoardView from '@/attendance/AttendanceBoardView.vue';
import { openOwnPage } from '@/own-pages/open';
import { beginBeforeScript } from '@/shell/start';

openOwnPage(new AttendanceBoard(), AttendanceBoardView);
beginBeforeScript();
// Hosts know the board by this name.
Object.assign(window, { newapp: window.newApp });
