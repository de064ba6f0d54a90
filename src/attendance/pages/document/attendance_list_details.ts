/*
 * Opens a RequestDetail in its view as an own page, then begins the page.
 */
import { RequestDetail } from '@/attendance/request-detail';
import RequestDetailView from '@/attendance/RequestDetailView.vue';
import { openOwnPage } from '@/own-pages/open';
import { beginBeforeScript } from '@/shell/start';

openOwnPage(new RequestDetail(), RequestDetailView);
beginBeforeScript();
