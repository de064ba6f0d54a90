/** The cards of three older lists, whose columns are laid out in other ways. */
import { toRaw } from 'vue';
import { plainCell } from '@/document/cells';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { rowKeys } from '@/document/row-key';
import { fillTemplate } from '@/document/templates';
import { createCard } from '@/editor/card';
import { cardStamp } from '@/editor/card-stamps';
import { editorKinds } from '@/editor/field-kinds';
import { t } from '@/shell/language';
import type { Cell, Field, ListView, SourceTable } from '@/shell/page-document';
import { CardColumns } from '@/editor/card-columns';

/** The table of an expense approval: its texts are templates over the columns. */
interface ExpenseTable extends SourceTable {
  cols?: { id?: string }[];
  rows?: Cell[][];
  layout?: { fields?: CardField[] };
}

/** The amounts are what approvers may change. */
export const isAmount = (title = '') => title === t('审批金额') || title === t('使用金额');

/** The type of its column says which input an amount has; where it names none, its kind does. */
const withInput = (amount: CardField): CardField => {
  const { dbtype = '' } = amount;
  return editorKinds[dbtype] ? { ...amount, uitype: dbtype } : amount;
};

/** Titles for columns that come without one. */
const titles: Record<string, string | undefined> = {
  '{@paytype}': '分类',
  '{@datepay}': '日期',
};

/** The cards of such a list; nothing when the field holds any other. */
export function buildExpenseCards(
  field: Field,
  pageTitle: string,
  cardCount: number,
): DetailCard[] | undefined {
  if (pageTitle === t('费用报销审批') || pageTitle === t('报销出账')) {
    return tableCards((field.source?.table ?? {}) as ExpenseTable, cardCount);
  }
  if (field.uitype !== 'listview' || !field.listview) return undefined;
  if (field.dbname === 'bxlist') return expenseCards(field.listview, cardCount);
  if (field.dbname === 'ghlistlvw') return partCards(field.listview, cardCount);
  return undefined;
}

/** One card for each row, its number in the column "id" or "ord". */
function cardsOf(
  rows: readonly Cell[][],
  cardCount: number,
  cell: (row: Cell[], name: string) => Cell,
  fill: (card: DetailCard, row: Cell[]) => void,
): DetailCard[] {
  const keys = rowKeys(rows);
  return rows.flatMap((reactiveRow, place) => {
    const row = toRaw(reactiveRow);
    if (!row?.length) return [];
    const stamp = cardStamp([cell(row, 'id'), cell(row, 'ord'), row[0]], place);
    const card = createCard(keys[place]!, cardCount, stamp);
    fill(card, row);
    return [card];
  });
}

function tableCards({ cols = [], rows, layout }: ExpenseTable, cardCount: number): DetailCard[] {
  const places = new Map(cols.map(({ id }, place) => [id, place]));
  const cell = (row: Cell[], name: string) => row[places.get(name) ?? -1];
  return cardsOf(rows ?? [], cardCount, cell, (card, row) => {
    const fill = (template: unknown) =>
      fillTemplate(String(template ?? ''), (name) => plainCell(cell(row, name)) ?? '');
    for (const entry of layout?.fields ?? []) {
      const { caption, text } = entry;
      const field: CardField = { ...entry, value: fill(text), title: caption };
      if (isAmount(caption)) {
        field.max = fill(entry.maxv);
        field.min = fill((entry as { minv?: unknown }).minv);
        card.details.push(withInput(field));
        continue;
      }
      if (text === '{@title}') field.title = caption || t('主题');
      else if (titles[String(text)]) field.title = t(titles[String(text)]!);
      card.infos.pInfos.push(field);
    }
  });
}

const plainField = (header: CardField, cell: Cell): CardField => {
  const value = (plainCell(cell) ?? '') as CardField['value'];
  return { ...header, value, text: value, title: header.exectitle };
};

function expenseCards(list: ListView, cardCount: number): DetailCard[] {
  const columns = new CardColumns(list);
  const cell = (row: Cell[], name: string) => columns.cell(row, name);
  return cardsOf(list.rows ?? [], cardCount, cell, (card, row) => {
    columns.headers.forEach((header: CardField, place) => {
      const field = plainField(header, row[place]);
      if (isAmount(header.exectitle)) card.details.push(withInput(field));
      else card.infos.pInfos.push(field);
    });
  });
}

function partCards(list: ListView, cardCount: number): DetailCard[] {
  const columns = new CardColumns(list);
  const cell = (row: Cell[], name: string) => columns.cell(row, name);
  return cardsOf(list.rows ?? [], cardCount, cell, (card, row) => {
    for (const { header, place } of columns.shown) {
      const field = plainField(header, row[place]);
      if (field.title === t('部件编号')) card.infos.pName = field;
      else if (field.display === 'editable') card.details.push(field);
      else card.infos.pInfos.push(field);
    }
  });
}
