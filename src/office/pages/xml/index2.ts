import { openListPage } from '@/list/open';
import { PostList } from '@/office/post-list';
import PostListView from '@/office/PostListView.vue';
import { installRichContent } from '@/office/rich-content';

openListPage(new PostList(), PostListView);
installRichContent();
