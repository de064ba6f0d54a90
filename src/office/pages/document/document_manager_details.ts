import { DocumentDetail } from '@/office/document-detail';
import DocumentDetailView from '@/office/DocumentDetailView.vue';
import { openOwnPage } from '@/own-pages/open';
import { beginBeforeScript } from '@/shell/start';

openOwnPage(new DocumentDetail(), DocumentDetailView);
beginBeforeScript();
