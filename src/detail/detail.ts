/** What the entry file of the detail page does. */
import { installDocumentHelpers } from '@/document/document';
import { installShell } from '@/shell/shell';
import { DetailPage } from './detail-page';
import DetailView from './DetailView.vue';
import { startPage } from './page-start';

export function openDetail(): void {
  installShell();
  installDocumentHelpers();
  window.onPageInit = () => startPage(new DetailPage(), DetailView);
}
