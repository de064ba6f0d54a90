import { reactive } from 'vue';
import { AttendanceList } from '@/attendance/attendance-list';
import { openListPage } from '@/list/open';

// Its private script finds the page there, and may change it before it begins.
const page = (window.newApp = reactive(new AttendanceList()) as AttendanceList);
openListPage(page);
