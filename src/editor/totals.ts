/** What follows a change of a value: the hooks of the form, and the totals in the bottom bar. */
import { plainCell } from '@/document/cells';
import { type DetailList, shownList } from '@/document/detail-list';
import type { DetailCard } from '@/document/detail-rows';
import { decimalText, fixedDecimals, leadingNumber } from '@/document/numbers';
import { takeDiscountOff } from '@/document/sales-discount';
import type { Cell, Field, ListView } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { EditorPage } from './editor-page';
import { Sum } from './sum';

declare global {
  interface FormHooks {
    // Called in this order; the position is that of the field's card.

    updateFtData?(field: Field, position?: number, row?: number): void;
    /** Takes changes of dates over. */
    dateTimeChange?(field: Field): void;
    /** Takes all changes over. */
    sumDateData?(field?: Field): void;
    updatelllvwByNum0?(position: number | undefined, field: Field): void;
    inputCallback?(page: PageRoot, field: Field): void;
    /** Works out what else changes in the row, and writes it there. */
    handleFieldFormul?(field: Field, position?: number, row?: number): void;
    mesupdate?(field?: Field, position?: number): void;
    /** Sums up for itself. Its presence also keeps the page's own amount out of the bar. */
    update?(): void;
    /** Looked for: the bar shows no amount. */
    hidePrice?: unknown;
  }
}

export function updateTotals(page: EditorPage, field?: Field, position?: number, row?: number): void {
  if (field) {
    window.updateFtData?.(field, position, row);
    if (field.uitype === 'datetimebox' && window.dateTimeChange) return window.dateTimeChange(field);
  }
  if (window.sumDateData) return window.sumDateData(field);
  if (field?.dbname === 'num0') window.updatelllvwByNum0?.(position, field);
  if (field) window.inputCallback?.(page, field);
  if (!page.bottomTools.info) return undefined;
  if (field) window.handleFieldFormul?.(field, position);
  window.mesupdate?.(field, position);
  if (page.bottomTools.info.nums === undefined) return undefined;
  window.update?.();
  showTotals(page);
  return takeDiscountOff(page);
}

function showTotals(page: EditorPage): void {
  const { numberbit, moneybit } = windowDocument()?.header ?? {};
  const { info } = page.bottomTools;
  // The view needn't follow the many values that are read here at every key.
  const list = shownList(page);
  const cards = list.rawCards();
  const { quantity, amount } = sumUp(cards, page.isEditModel ? new Set(list.ticks) : undefined);
  info.nums = written(quantity, numberbit);
  if (window.hidePrice || (window.update && cards.length)) info.price = 0;
  else if (!window.update) info.price = amount < 0 ? '' : written(amount, moneybit);
  if (cards.length) page.dealBottomBtns();
}

/** How many pieces the ticked cards of a list have. A view that shows it follows their values. */
export const tickedQuantity = (list: DetailList): number => sumUp(list.cards, new Set(list.ticks)).quantity;

const written = (total: number, places: number | undefined) =>
  places ? fixedDecimals(total, places) : decimalText(total);

/** The columns whose quantities add up; those of parent rows don't. */
const counted = ['Num1', 'num1', 'NumPlan'];

const textAt = (row: Cell[], place: number) => String(plainCell(row[place]) ?? '');

/** Reads how many pieces a row has. */
export function quantityIn(headers: ListView['headers']): (row: Cell[]) => number {
  const place = headers.findIndex(({ dbname = '' }) => counted.includes(dbname));
  return (row) => leadingNumber(textAt(row, place)) || 0;
}

/** How many pieces each row of a list has, of those with a number. */
export function goodsById({ headers = [], rows }: Partial<ListView> = {}): Map<string, number> {
  const id = headers.findIndex(({ dbname }) => dbname?.toLowerCase() === 'id');
  const quantity = quantityIn(headers);
  const present = (rows ?? []).filter((row) => row && Number(textAt(row, id)));
  return new Map(present.map((row) => [textAt(row, id), quantity(row)]));
}

/** Of quantities only those of ticked cards count, where cards can be ticked; amounts always do. */
function sumUp(cards: DetailCard[], ticked?: Set<number>): { quantity: number; amount: number } {
  const quantities = new Sum();
  const amounts = new Sum();
  cards.forEach(({ infos: { pNum }, details }, position) => {
    const quantity = leadingNumber(pNum?.value) || 0;
    const isCounted = counted.includes(pNum?.dbname ?? '') && (!ticked || ticked.has(position));
    if (isCounted) quantities.add(quantity);
    for (const { dbtype, value } of details) {
      if (dbtype === 'money') amounts.add((leadingNumber(value) || 0) * quantity);
    }
  });
  return { quantity: quantities.value, amount: amounts.value };
}
