/**
 * The totals in the bottom bar, and the hooks of the form that follow a change of a value before them.
 *
 * The quantity adds up that of the cards. The amount adds up their money, too, unless the server says in the detail list's
 * markup for the bar which column it sums: then each row's amount is its price by its quantity, and which price counts
 * depends on the form.
 */
import { reactive, toRaw } from 'vue';
import { plainCell } from '@/document/cells';
import { type DetailList, ownerOf, shownList } from '@/document/detail-list';
import { type CardField, type DetailCard, findDetailList } from '@/document/detail-rows';
import { fieldNamed } from '@/document/form-fields';
import { decimalText, fixedDecimals, leadingNumber, withoutNoise } from '@/document/numbers';
import { takeDiscountOff } from '@/document/sales-discount';
import type { Cell, ColumnHeader, Field, ListView } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { CardColumn } from './card-columns';
import type { EditorPage } from './editor-page';
import { holdsGoods } from './goods-count';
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

/** Of quantities only those of ticked cards count, where cards can be ticked; amounts always do. */
function sumUp(cards: DetailCard[], ticked?: Set<number>): { quantity: number; amount: number } {
  const quantities = new Sum();
  const amounts = new Sum();
  cards.forEach(({ infos: { pNum }, details }, position) => {
    const quantity = leadingNumber(pNum?.value) || 0;
    const isCounted = holdsGoods(pNum?.dbname) && (!ticked || ticked.has(position));
    if (isCounted) quantities.add(quantity);
    for (const { dbtype, value } of details) {
      if (dbtype === 'money') amounts.add((leadingNumber(value) || 0) * quantity);
    }
  });
  return { quantity: quantities.value, amount: amounts.value };
}

/** The list that the amount is taken from. */
export const amountList = ({ bill }: EditorPage): ListView | undefined =>
  findDetailList(bill.groups, 'linked')?.listview;

export function updateBottomAmount(page: EditorPage): void {
  const list = toRaw(amountList(page));
  const rule = list && ruleFor(list, page);
  const { info } = page.bottomTools;
  if (!list || !rule || !info) return;
  if (rule === 'hidden') {
    info.price = 0;
    page.isShowBottomCommitMoney = false;
    return;
  }
  const places = windowDocument()?.header.moneybit;
  const amount = sumRows(page, list, rule);
  info.price = window.hidePrice ? 0 : fixedDecimals(amount, places);
}

/** The names of the columns that an amount is computed from. */
export interface AmountColumns {
  quantity: string;
  price: string;
  amount: string;
}

type AmountRule = AmountColumns | 'hidden' | undefined;

let known: { list: ListView; page: EditorPage; rule: AmountRule } | undefined;

/** Each list is looked into once, not at every key. */
function ruleFor(list: ListView, page: EditorPage): AmountRule {
  if (known?.list !== list || known.page !== page) known = { list, page, rule: readRule(list, page) };
  return known.rule;
}

function readRule({ ui, headers }: ListView, page: EditorPage): AmountRule {
  const markup = String(ui?.mobilebottomformathtml ?? '');
  const part = markup.includes('<div') ? markup.split('</div>')[0]!.split('</span>')[2] : undefined;
  if (!part?.includes('@sumv')) return undefined;
  if (part.includes('visibility:hidden;')) return 'hidden';
  const [, summed = ''] = /@sumv\([^\w)]*(\w+)/.exec(part) ?? [];
  const columns = page.amountColumns(summed);
  const has = (name: string) => headers.some(({ dbname }) => dbname === name);
  return columns && Object.values(columns).every(has) ? columns : undefined;
}

/** On most forms the summed column decides. */
const summedColumns: Record<string, AmountColumns | undefined> = {
  MoneyAfterTax: { quantity: 'num1', price: 'priceAfterTax', amount: 'MoneyAfterTax' },
  money1: { quantity: 'num1', price: 'priceAfterDiscountTax', amount: 'money1' },
};

export const columnsSummed = (summed: string): AmountColumns | undefined => summedColumns[summed];

/** Writes the amounts of the rows into them, and onto their cards, and adds them up. Only what is shown is rounded. */
function sumRows(page: EditorPage, list: ListView, columns: AmountColumns): number {
  const rows = toRaw(list.rows ?? []);
  const cards = new Map<number, DetailCard>();
  ownerOf(page, list)
    ?.places(rows)
    .forEach((place, card) => cards.set(place, card));
  const placeOf = (name: string) => list.headers.findIndex(({ dbname }) => dbname === name);
  const [price, quantity, amount] = [columns.price, columns.quantity, columns.amount].map(placeOf);

  const sum = new Sum();
  for (const [at, reactiveRow] of rows.entries()) {
    const row = toRaw(reactiveRow);
    if (!row) continue;
    const card = cards.get(at);
    // What is being typed reaches the row later.
    const value = (name: string, place: number) =>
      numberIn((card && fieldFor(card, name)?.value) ?? row[place]);
    const result = withoutNoise(value(columns.price, price!) * value(columns.quantity, quantity!));
    sum.add(result);
    if (numberIn(row[amount!]) === result) continue;
    row[amount!] = result;
    if (card) showCell(card, row, list.headers[amount!]!, amount!);
  }
  return sum.value;
}

/** The field in which a column is edited. */
const fieldFor = ({ infos: { pNum }, details }: DetailCard, name: string): CardField | undefined =>
  pNum.dbname === name ? pNum : fieldNamed(details, name);

function showCell({ infos }: DetailCard, row: Cell[], header: ColumnHeader, place: number): void {
  const line = fieldNamed(infos.pInfos, header.dbname);
  if (line) reactive(line).value = new CardColumn(header, place).field(row).value;
}

const numberIn = (cell: Cell) => leadingNumber(plainCell(cell) as string) || 0;
