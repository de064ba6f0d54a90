import { AttendanceBoard } from '@/attendance/attendance-board';
import AttendanceBoardView from '@/attendance/AttendanceBoardView.vue';
import { openOwnPage } from '@/own-pages/open';

openOwnPage(new AttendanceBoard(), AttendanceBoardView);
// Hosts know the board by this name.
Object.assign(window, { newapp: window.newApp });
