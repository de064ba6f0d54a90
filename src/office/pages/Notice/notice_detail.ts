import { NoticeDetail } from '@/office/notice-detail';
import NoticeDetailView from '@/office/NoticeDetailView.vue';
import { openOwnPage } from '@/own-pages/open';
import { beginBeforeScript } from '@/shell/start';

openOwnPage(new NoticeDetail(), NoticeDetailView);
beginBeforeScript();
