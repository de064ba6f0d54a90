/**
 * The amount in the bottom bar, where the server says in the detail list's markup for the bar which column it
 * sums. Each row's amount is its price by its quantity; which price counts depends on the form.
 */
import { reactive, toRaw } from 'vue';
import { plainCell } from '@/document/cells';
import { ownerOf } from '@/document/detail-list';
import { type CardField, type DetailCard, findDetailList } from '@/document/detail-rows';
import { fieldNamed } from '@/document/form-fields';
import { isPrePurchase } from '@/document/known-forms';
import { fixedDecimals, leadingNumber, withoutNoise } from '@/document/numbers';
import { t } from '@/shell/language';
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
  const rule = list && ruleFor(list, page.topbar.topbarTitle);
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
interface AmountColumns {
  quantity: string;
  price: string;
  amount: string;
}

type AmountRule = AmountColumns | 'hidden' | undefined;

let known: { list: ListView; title: string; rule: AmountRule } | undefined;

/** Each list is looked into once, not at every key. */
function ruleFor(list: ListView, title: string): AmountRule {
  if (known?.list !== list || known.title !== title) known = { list, title, rule: readRule(list, title) };
  return known.rule;
}

function readRule({ ui, headers }: ListView, title: string): AmountRule {
  const markup = String(ui?.mobilebottomformathtml ?? '');
  const part = markup.includes('<div') ? markup.split('</div>')[0]!.split('</span>')[2] : undefined;
  if (!part?.includes('@sumv')) return undefined;
  if (part.includes('visibility:hidden;')) return 'hidden';
  const [, summed = ''] = /@sumv\([^\w)]*(\w+)/.exec(part) ?? [];
  const columns = columnsFor(title, summed);
  const has = (name: string) => headers.some(({ dbname }) => dbname === name);
  return columns && Object.values(columns).every(has) ? columns : undefined;
}

/** Forms with columns of their own: that of the amount, and that of the price. */
const formColumns: Record<string, [amount: string, price: string]> = {
  合同添加: ['MoneyAfterTax', 'priceAfterTax'],
  报价添加: ['money1', 'priceAfterTax'],
  报价复制: ['money1', 'priceAfterTax'],
  报价修改: ['money1', 'priceAfterTax'],
  正式报价: ['money1', 'priceAfterTax'],
  项目添加: ['money2', 'price1'],
  销售开单: ['money1', 'priceAfterTax'],
  销售退货添加: ['MoneyAfterTax', 'PriceIncludeTax'],
  直接入库: ['money1', 'price1'],
  直接出库: ['money1', 'price1'],
};

/** On the other forms the summed column decides. */
const summedColumns: Record<string, [amount: string, price: string] | undefined> = {
  MoneyAfterTax: ['MoneyAfterTax', 'priceAfterTax'],
  money1: ['money1', 'priceAfterDiscountTax'],
};

function columnsFor(title: string, summed: string): AmountColumns | undefined {
  const isPre = isPrePurchase(title);
  const quantity = isPre ? 'Num1' : 'num1';
  if (isPre && summed.toLowerCase() === 'money1') return { quantity, price: 'Price1', amount: 'Money1' };
  const form = Object.keys(formColumns).find((name) => t(name) === title);
  const [amount, price] = (form ? formColumns[form] : summedColumns[summed]) ?? [];
  return amount && price ? { quantity, price, amount } : undefined;
}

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
