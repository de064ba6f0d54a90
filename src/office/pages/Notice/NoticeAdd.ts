import { installDocumentHelpers } from '@/document/document';
import { NoticeForm } from '@/office/notice-form';
import NoticeFormView from '@/office/NoticeFormView.vue';
import { openOwnPage } from '@/own-pages/open';

openOwnPage(new NoticeForm(), NoticeFormView);
installDocumentHelpers();
