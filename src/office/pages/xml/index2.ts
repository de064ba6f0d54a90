import { openListPage } from '@/list/open';
import { PostList } from '@/office/post-list';
import PostListView from '@/office/PostListView.vue';

openListPage(new PostList(), PostListView);
