import { openListPage } from '@/list/open';
import { NoticeList } from '@/office/notice-list';
import NoticeListView from '@/office/NoticeListView.vue';
import { installRichContent } from '@/office/rich-content';

openListPage(new NoticeList(), NoticeListView);
installRichContent();
