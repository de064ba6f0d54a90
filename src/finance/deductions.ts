/** The lists of advances and of payables that are offset against a customer's payment, each with an amount. */
import { plainCell } from '@/document/cells';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { showValue } from '@/document/line-formulas';
import { type EditorScript, form } from '@/editor/editor-script';
import { rowTexts } from '@/editor/row-texts';
import type { TextRecord } from '@/fields/text-kinds';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { amountSum, moneyPlaces } from './amounts';
import { openCellLink } from './cell-link';
import { answerPayment } from './payment-pages';

/** The sum is rounded with each amount that is added, as on the server. */
function sumOf(amounts: Field['value'][]): string {
  const places = moneyPlaces();
  return amounts.reduce<string>((sum, amount) => amountSum([sum, amount], places), amountSum([], places));
}

const TITLE = '本次抵扣合计';

/** What the lines hold in the columns that the total's formula names, in quotes; with what is on the cards now. */
function countedBy({ formula }: Field): Field['value'][] {
  const page = form();
  page.details.writeCards();
  const [{ headers = [], rows } = {}] = fieldsOf(page.bill.groups)
    .flatMap(({ uitype, listview }) => (uitype === 'listview' && listview ? [listview] : []))
    .slice(-1);
  const counted = headers.flatMap(({ dbname }, place) =>
    formula?.includes(`'${dbname}'`) ? (rows ?? []).map((row) => plainCell(row?.[place])) : [],
  );
  return counted as Field['value'][];
}

const totals = () => form().bill.groups?.[0]?.fields.filter(({ title }) => title === t(TITLE)) ?? [];

/** Shows what all lines come to, over them. */
function showTotal(): void {
  const page = form();
  page.isCaiwuTitle = true;
  // The total follows from each column that it names, whatever that is called.
  window.newApp!.awaitedAmounts = totals().flatMap(({ formula }) => formula?.split("'") ?? []);
  for (const total of totals()) {
    showValue(total, sumOf(countedBy(total)));
    page.caiWuObj = { title: t(TITLE), value: total.value as string };
  }
}

/** An amount has been entered on a card. What is entered elsewhere changes no total. */
function addUp(field?: Field, position?: number): void {
  const { detailList, caiWuObj, bill } = form();
  const named = totals()
    .map(countedBy)
    .find(({ length }) => length);
  if (named && !detailList[position ?? -1]) return;
  const amounts = named ?? columnOf(field, position);
  if (!amounts.length && detailList.length) return;
  const total = amounts.length ? sumOf(amounts) : 0;
  for (const sum of fieldsOf(bill.groups)) if (sum.dbname === 'SumMoney') showValue(sum, total);
  caiWuObj.value = total;
}

/** Where the total names no columns, the one counts in which something was entered. */
const columnOf = (field?: Field, position?: number): Field['value'][] =>
  form().detailList.flatMap(({ details }, place) => {
    const cells = place === position ? [field] : details.filter(({ dbname }) => dbname === field?.dbname);
    return cells.map((cell) => cell?.value);
  });

const deductions = (hooks: EditorScript['hooks']): EditorScript => ({
  hooks: { updateProduct: showTotal, sumData: addUp, ...hooks },
  commands: { ...rowTexts(), UpdateFieldValue: answerPayment },
});

export const advances = (): EditorScript => deductions({ dealSpecialLink: openCellLink });

const BLANKS = '  ';
/** What a payable comes from, by its class. */
const sources: Record<string, string | undefined> = { 5: '整单委外主题', 4: '工序委外主题', 16: '分包主题' };

/** Says where each payable comes from. A purchase can be opened. */
function nameSources(): void {
  const { details } = form();
  for (const card of details.cards) {
    const subject = fieldNamed<TextRecord>(card.details, 'CaigouTitle');
    const line = details.line(card);
    if (!subject || !line) continue;
    const cell = (column: string) => plainCell(line.get(column)) ?? '';
    const kind = cell('Cls');
    if (Number(kind) !== 0) {
      const source = sources[String(kind)];
      if (source) subject.title = t(source);
    } else if (Number(cell('ExchangeGoodsID')) > 0) {
      subject.title = t('采购换货主题') + BLANKS;
    } else {
      subject.title = t('采购主题') + BLANKS;
      const jumpurl = String(cell('cgUrl'));
      if (jumpurl) Object.assign(subject, { canjump: true, jumpurl });
    }
  }
}

export const payables = (): EditorScript => deductions({ geXingHua: nameSources });
