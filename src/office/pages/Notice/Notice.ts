import { openListPage } from '@/list/open';
import { NoticeList } from '@/office/notice-list';
import NoticeListView from '@/office/NoticeListView.vue';

openListPage(new NoticeList(), NoticeListView);
