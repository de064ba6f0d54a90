import { listScript } from '@/cards/list-script';
import { openListPage } from '@/list/open';
import { documentCards, DocumentList } from '@/office/document-list';
import DocumentListView from '@/office/DocumentListView.vue';
import { beginBeforeScript } from '@/shell/start';

openListPage(new DocumentList(), DocumentListView);
listScript({ cards: documentCards });
beginBeforeScript();
