import { PostDetail } from '@/office/post-detail';
import PostDetailView from '@/office/PostDetailView.vue';
import { openOwnPage } from '@/own-pages/open';

openOwnPage(new PostDetail(), PostDetailView);
