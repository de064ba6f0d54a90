/** What the entry files of the pages for serial numbers do. */
import { installDocumentHelpers } from '@/document/document';
import { registerCommands } from '@/shell/commands';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';
import type { SerialPage } from './serial-page';
import SerialNumbers from './SerialNumbers.vue';

export function openSerials(make: () => SerialPage): void {
  installShell();
  installDocumentHelpers();
  // The server has the numbers. The script of the form that opened the page may have a say in that.
  registerCommands({ onSaveXlhData: () => (window.newApp as unknown as SerialPage).close() });
  window.onPageLoad = () => mountPage(make(), SerialNumbers).start();
}
