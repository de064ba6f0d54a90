import { RequestDetail } from '@/attendance/request-detail';
import RequestDetailView from '@/attendance/RequestDetailView.vue';
import { openOwnPage } from '@/own-pages/open';

openOwnPage(new RequestDetail(), RequestDetailView);
