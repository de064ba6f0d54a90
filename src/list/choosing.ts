/** The confirm buttons of lists that are there to choose several things. */
import { rowRecord } from '@/cards/card';
import { answerOpener, closeWith } from '@/frame/picker-answer';
import { currentWindow } from '@/shell/surface';
import type { ListPage } from './list-page';

/** Products have been added one by one, each with its own button. */
export function confirmProducts(page: ListPage): void {
  const url = currentWindow()?.url ?? '';
  if (url.includes('ProcessReportToolsAppoint')) answerOpener('ProcessReportToolsAppoint', page.productList);
  else if (url.includes('InventoryChooseProductList.ashx')) closeWith(() => {});
  else answerOpener(page.selectProCb, undefined);
}

/** The rows of all ticked cards, for the page that asked for them. */
export function answerWithTicked({ list }: ListPage): void {
  const rows = list
    .flatMap((card) => (card.isLevel ? (card.childs ?? []) : card))
    .filter(({ checked }) => checked)
    .map(({ sourceData: { cols, row } }) => rowRecord(cols, row));
  if (rows.length) answerOpener('sd-select-product', JSON.stringify(rows));
  else currentWindow()?.close();
}
