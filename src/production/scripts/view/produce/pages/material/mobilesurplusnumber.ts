import { listScript } from '@/cards/list-script';
import {
  countAdded,
  dropFilters,
  openSearchScan,
  searchByCode,
  surplusCards,
} from '@/production/surplus-list';
import { receiveScans } from '@/shell/scanner';

listScript({
  cards: surplusCards,
  hooks: {
    dealButtons: countAdded,
    searchScanPage: () => void openSearchScan(),
    loadPda() {
      app.addMessageEvent('MobileSurplusNumberSearchScanf', dropFilters);
      receiveScans((code) => window.getResult(code));
    },
    getResult: (code) => void searchByCode(code),
  },
  commands: { SNAddOnce: () => countAdded() },
});
