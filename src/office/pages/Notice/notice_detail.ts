import { NoticeDetail } from '@/office/notice-detail';
import NoticeDetailView from '@/office/NoticeDetailView.vue';
import { openOwnPage } from '@/own-pages/open';

openOwnPage(new NoticeDetail(), NoticeDetailView);
