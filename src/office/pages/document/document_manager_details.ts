import { DocumentDetail } from '@/office/document-detail';
import DocumentDetailView from '@/office/DocumentDetailView.vue';
import { openOwnPage } from '@/own-pages/open';

openOwnPage(new DocumentDetail(), DocumentDetailView);
