/** The start of the printing page, which is the same for all bills: only its address says which one it prints. */
import { mountPage } from '@/shell/page';
import { currentWindow } from '@/shell/surface';
import { PrintingPage } from './printing-page';
import PrintingView from './PrintingView.vue';

declare global {
  interface Window {
    /** A tap on the preview shows it full screen. */
    onPriview(): void;
  }
}

const SERVICE = 'comm/TemplatePreview.ashx';

export function startPrinting(): void {
  const view = currentWindow();
  if (!view) return;
  const { url = '' } = view;
  // A tool may name the bill alone.
  if (!url.includes(SERVICE)) view.url = `SYSN/view/${SERVICE}?${url}`;
  const page = mountPage(new PrintingPage(), PrintingView);
  window.onPriview = () => window.previewImg(page.preview);
  page.pageReady();
}
