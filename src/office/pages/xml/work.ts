import { PostForm } from '@/office/post-form';
import PostFormView from '@/office/PostFormView.vue';
import { openOwnPage } from '@/own-pages/open';

openOwnPage(new PostForm(), PostFormView);
