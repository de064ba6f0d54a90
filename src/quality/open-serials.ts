/** What the entry files of the pages for serial numbers do. */
import { installDocumentHelpers } from '@/document/document';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';
import type { SerialPage } from './serial-page';
import SerialNumbers from './SerialNumbers.vue';

export function openSerials(make: () => SerialPage): void {
  installShell();
  installDocumentHelpers();
  window.onPageLoad = () => mountPage(make(), SerialNumbers).start();
}
