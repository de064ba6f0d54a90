/**
 * The amount in the bottom bar, where the server says in the detail list's markup for the bar which column it
 * sums. Each row's amount is its price by its quantity; which price counts depends on the form.
 */
import { reactive, toRaw } from 'vue';
import { plainCell } from '@/document/cells';
import { ownerOf } from '@/document/detail-list';
import { type CardField, type DetailCard, findDetailList } from '@/document/detail-rows';
import { fieldNamed } from '@/document/form-fields';
import { fixedDecimals, leadingNumber, withoutNoise } from '@/document/numbers';
import type { Cell, ColumnHeader, ListView } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { CardColumn } from './card-columns';
import type { EditorPage } from './editor-page';
import { Sum } from './sum';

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
