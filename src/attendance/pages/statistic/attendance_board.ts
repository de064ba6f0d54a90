import { AttendanceBoard } from '@/attendance/attendance-board';
import AttendanceBoardView from '@/attendance/AttendanceBoardView.vue';
import { openHostPage } from '@/own-pages/open';

openHostPage(new AttendanceBoard(), AttendanceBoardView);
// Hosts know the board by this name.
Object.assign(window, { newapp: window.newApp });
