import { PostDetail } from '@/office/post-detail';
import PostDetailView from '@/office/PostDetailView.vue';
import { installRichContent } from '@/office/rich-content';
import { openOwnPage } from '@/own-pages/open';

openOwnPage(new PostDetail(), PostDetailView);
installRichContent();
