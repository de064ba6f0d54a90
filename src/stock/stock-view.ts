/** The list that shows what is in stock: products and places are looked for by their labels. */
import type { ListPage } from '@/list/list-page';
import { searchByCode } from '@/list/scanned-keyword';
import { receiveScans } from '@/shell/scanner';
import { windowDocument } from '@/shell/surface';

const page = () => window.newApp as ListPage | undefined;

export const searchStock = (code: string): void => searchByCode(page(), code);

export function startStockView(): void {
  receiveScans(searchStock);
  app.addMessageEvent<string>('kuinApply', searchStock);
  const list = page();
  if (list) list.tableClass = 'grayBg';
}

export function scanStock(): void {
  const scan = { noSdsr: true, title: windowDocument()?.body.report?.caption ?? '' };
  window.LoadBillScanfBox(scan, searchStock);
}
