/** What the entry files of pages to read and to choose from do. */
import { installDocumentHelpers } from '@/document/document';
import { previewTap, showPictures } from '@/frame/previews';
import { bringCleaner } from '@/shell/formatted-text';
import * as markup from '@/shell/markup';
import { mountPage } from '@/shell/page';
import { renewOn } from '@/shell/refresh';
import { installShell } from '@/shell/shell';
import { currentWindow, windowDocument } from '@/shell/surface';
import { AddressPicker } from './address-picker';
import AddressList from './AddressList.vue';
import { DetailPage } from './detail-page';
import DetailView from './DetailView.vue';
import { detailScript } from './hooks';
import { startPage } from './page-start';
import { readPhases, requestPhaseButton } from './phase-buttons';

/** The page starts when its private script has loaded. */
function install(start: () => void): void {
  bringCleaner(markup);
  installShell();
  installDocumentHelpers();
  window.onPageInit = start;
}

/**
 * Read at each call, not once: the hooks are registered before startPage has put the page in the
 * window, so a value taken early would be undefined.
 */
const page = () => window.newApp as DetailPage;

export function openDetail(): void {
  // The private script may replace these.
  detailScript({
    hooks: {
      // The hooks are set before install, and the page is built only inside onPageInit, so a
      // private script that loads in between can put its own in their place.
      dealPhaseDetails: (field) => readPhases(page(), field),
      previewFile: previewTap,
      showImgFun: (address) => showPictures(address),
      buttonRequest: (button, consent) => requestPhaseButton(page(), button, consent),
    },
  });
  install(() => startPage(new DetailPage(), DetailView));
}

export const openAddresses = () => install(() => startAddresses(new AddressPicker()));

/**
 * Without a document nothing is mounted. Otherwise the list is mounted first, because pageReady
 * and the refresh handler both work on the page that mountPage returns, not on the state passed
 * in.
 */
export function startAddresses(state: AddressPicker): void {
  window.__currwin = currentWindow();
  const document = windowDocument();
  if (!document) return;
  const page = mountPage(state, AddressList);
  renewOn('SysRefreshOpenerPage', () => page.billdoReresh());
  page.pageReady(document);
}
