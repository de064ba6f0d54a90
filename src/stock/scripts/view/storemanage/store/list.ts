/** The list of what is in stock. */
import { listScript } from '@/cards/list-script';
import { scanStock, searchStock, startStockView } from '@/stock/stock-view';

listScript({
  hooks: { loadPda: startStockView, searchScanPage: scanStock, kcScanSearch: searchStock },
});
