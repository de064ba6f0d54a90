/** Lists in which a scanned document is looked for: over the camera, and with the scanner of a terminal. */
import type { CardRule } from '@/cards/card-rules';
import { cardsBy, listScript } from '@/cards/list-script';
import type { SearchRecord } from '@/list/search-bar';
import { clone } from '@/shell/clone';
import { isTerminal } from '@/shell/native';
import { receiveScans } from '@/shell/scanner';
import { closeOpenersCamera } from '@/shell/scanning';
import { currentWindow, windowDocument } from '@/shell/surface';

/** The page over the camera that reads a single code. */
const OVERLAY = 2;

/** The list shows what belongs to the code. Scanned with the camera, it comes from the page over the list. */
function findCode(code: string): void {
  // Behind the layer of approvers, the list stays.
  if (!code || window.newApp?.showSpLayer) return;
  app.sendMessage('scanSearch', code);
  if (isTerminal()) return;
  closeOpenersCamera();
  currentWindow()?.close();
}

/** The script runs in the list, and in the page over the camera that the list opens with its own document. */
export function scannedList(rules: readonly CardRule[]): void {
  const makeCards = cardsBy(rules);
  listScript({
    cards(answer, page: Parameters<typeof makeCards>[1] & { searchData?: SearchRecord }) {
      page.isSupportScanToSearch = true;
      if (page.searchData && !isTerminal()) page.searchData.canScan = true;
      return makeCards(answer, page);
    },
    hooks: {
      loadPda: () => receiveScans((code) => window.getResult(code)),
      searchScanPage() {
        const document = windowDocument();
        if (document) window.LoadBillScanfBox(clone(document), null, OVERLAY);
      },
      getResult: findCode,
    },
  });
}
