/** On a purchase order, grey notes beside the amounts tell which budgets it overdraws. */
import { toRaw } from 'vue';
import type { RowTable } from '@/cards/card';
import { escaped } from '@/fields/file-markup';
import { newerPages } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import { t } from '@/shell/language';
import type { BillRecord, Field, PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { DetailPage } from './detail-page';

interface Budget {
  /** -1 for the whole order; otherwise the line that it is for. */
  id?: number | string;
  /** The name of the currency. */
  bzname?: string | null;
  /** What is left of the money and of the quantity. */
  residuemoney?: number | string;
  residuenum?: number | string;
  /** 2 for a budget of quantities. */
  inputtype?: number | string;
  controlbillparam?: string;
}

/** Asks for the budgets of the order that is shown. */
export async function noteBudgets(page: DetailPage): Promise<void> {
  const bill = toRaw(page.bill);
  const { body } = windowDocument() ?? {};
  const values = new Map(body?.bill ? Bill.NetVerGetBillCBParams() : []);
  for (const name of ['cateid', 'bxcateid']) values.delete(name);
  values.set('cgOrd', bill.value).set('__msgid', 'BudgetMoney');
  const answer = await postWithoutAsking<
    PageDocument & { body?: { json?: { excesslist?: Budget[] | null } } }
  >(
    `${newerPages()}/uview/buy/caigou/GetBudgetMoney.ashx?`,
    window.getParams(values, body?.model, body?.action, 'BudgetMoney'),
    { unguarded: true },
  );
  // Another document may have taken the place of the one that was asked about.
  if (toRaw(page.bill) !== bill) return;
  const budgets = answer?.body?.json?.excesslist ?? [];
  for (const budget of budgets) noteBudget(page.bill, budget, budgets.length > 1, Boolean(answer.header));
}

const grey = (text: string) => `<span style="color:#999999">${escaped(text)}</span>`;

function noteBudget(bill: BillRecord, budget: Budget, areSeveral: boolean, isRounded: boolean): void {
  const { bzname, id, controlbillparam, inputtype } = budget;
  const written = (value: unknown, places = 0) =>
    String(isRounded ? Bill.FormatNumber(value as string, places) : (value ?? ''));
  const money = written(budget.residuemoney, Bill.dot.money);
  const number = written(budget.residuenum, Bill.dot.number);
  const lacksMoney = Number(money) < 0;
  const lacksNumber = Number(number) < 0 && Number(inputtype) === 2;
  if (!lacksMoney && !lacksNumber) return;

  const moneyNote = `(${t('剩余预算')}：${bzname ?? ''} ${money}`;
  const numberNote = t('剩余预算数量');
  const areBoth = areSeveral && lacksMoney && lacksNumber;
  const isForOrder = controlbillparam?.includes('采购分类') || Number(id) === -1;
  const single = grey(lacksMoney ? `${moneyNote})` : `(${numberNote}：${number})`);
  if (isForOrder) {
    const both = `${grey(moneyNote)};${grey(numberNote)}${grey(`： ${number})`)}`;
    noteOrder(bill, ` ${areBoth ? both : single}`);
  } else {
    const both = ` ${grey(`${moneyNote};`)}${grey(numberNote)}${grey(`：${number})`)}`;
    noteLine(bill, Number(id), areBoth ? both : single);
  }
}

const fieldsIn = ({ groups = [] }: BillRecord, caption: string): Field[] =>
  groups.filter((group) => group.caption === t(caption)).flatMap(({ fields }) => fields);

function noteOrder(bill: BillRecord, note: string): void {
  for (const field of fieldsIn(bill, '基本信息')) {
    if ((field.caption || field.title) === t('优惠后总额')) field.text = `${field.text ?? ''}${note}`;
  }
}

/** Where the amount and the line's identifier stand in lists that don't name their columns. */
const usualPlaces: [column: string, place: number][] = [
  ['money1', 1],
  ['ord', 4],
];

function noteLine(bill: BillRecord, line: number, note: string): void {
  for (const { type, source } of fieldsIn(bill, '产品明细')) {
    const { cols = [], rows = [] } = (source?.table ?? {}) as RowTable;
    if (type !== 'listview') continue;
    const [amount, ord] = usualPlaces.map(([column, usual]) => {
      const place = cols.findIndex(({ id }) => id === column);
      return place < 0 ? usual : place;
    }) as [number, number];
    for (const row of rows as unknown[][]) {
      if (Number(row[ord]) === line) row[amount] = `${String(row[amount] ?? '')}${note}`;
    }
  }
}
