import { AttendanceList } from '@/attendance/attendance-list';
import { openListPage } from '@/list/open';

openListPage(new AttendanceList());
