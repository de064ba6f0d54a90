/** Rows that a scan brings to a stock-in: known products count up, others become lines of their own. */
import { toRaw } from 'vue';
import { cellContent, isEncoded } from '@/document/cells';
import type { RowSet } from '@/document/default-hooks';
import { type CardField, type DetailCard, findDetailList } from '@/document/detail-rows';
import { fixedDecimals } from '@/document/numbers';
import { entrySince, noteChanges } from '@/document/quantity-steps';
import { isEmpty } from '@/document/values';
import { createCard } from '@/editor/card';
import { form } from '@/editor/editor-script';
import { keepInput } from '@/editor/kept-fields';
import { focusedField } from '@/fields/present-fields';
import { t } from '@/shell/language';
import type { Cell, ColumnHeader, Field } from '@/shell/page-document';

/** The places of what each row set brings, whatever its columns are called. */
const places = { title: 0, order1: 2, type1: 3, unit: 5, num1: 6 };

/** A row of the set, by the names of its columns. */
class NewRow {
  private readonly cells: Map<string, unknown>;

  constructor(
    headers: RowSet['headers'],
    private readonly row: unknown[],
  ) {
    this.cells = new Map(headers.map(({ name }, place) => [name, row[place]]));
  }

  get(column: string): Cell {
    return this.cells.get(column) as Cell;
  }

  at(part: keyof typeof places): Field['value'] {
    return this.row[places[part]] as Field['value'];
  }

  get title(): Cell {
    return this.cells.has('title') ? this.get('title') : this.at('title');
  }
}

export function mergeRows({ headers = [], rows }: RowSet): void {
  const page = form();
  const { details } = page;
  const found = (rows ?? []).filter(Boolean).map((row) => new NewRow(headers, row));
  if (!found.length) return;
  const field = findDetailList(page.bill.groups, 'shown');
  if (!field?.listview) return void (details.cards = []);
  details.field = field;
  // Two rows of a new product are two lines.
  const known = details.rawCards();
  const added = found.filter((row) => {
    const card = known.filter((card) => isSame(card, row)).pop();
    if (card) countUp(details.cards[known.indexOf(card)]!, row);
    return !card;
  });
  const columns = field.listview.headers;
  const keys = details.append(added.map((row) => columns.map(({ dbname = '' }) => row.get(dbname) ?? '')));
  const cards = added.map((row, place) => newCard(columns, row, keys[place]!, known.length + place));
  details.show([...details.cards, ...cards]);
  page.sumvUpdate();
}

const sameText = (one: unknown, other: unknown) => String(one ?? '') === String(other ?? '');

function isSame({ infos: { pName, pInfos }, details }: DetailCard, row: NewRow): boolean {
  if (!sameText(pName.value, row.title)) return false;
  const number = [...pInfos, ...details].find(({ dbname }) => dbname === 'order1')?.value;
  const other = row.at('order1');
  return isEmpty(number) || isEmpty(other) || sameText(number, other);
}

function countUp(card: DetailCard, row: NewRow): void {
  // A number that was typed since the code was read stands, and so does its amount.
  if (entrySince(noteChanges(), card.rowKey ?? '')) return;
  const { number, money } = Bill.dot;
  const { details } = form();
  const { pNum } = card.infos;
  const input = focusedField();
  const add = (field: CardField, places: number | undefined) => {
    const { dbname = '' } = field;
    // An input that was emptied holds what its row does.
    const before = Number(field.value) || Number(details.line(card)?.get(dbname)) || 0;
    const value = fixedDecimals(before + (Number(row.get(dbname)) || 0), places);
    details.set(card, dbname, value);
    if (input && toRaw(input.datas) === toRaw(field)) keepInput(input, { value, text: value });
    else field.value = field.text = value;
  };
  add(pNum, number);
  for (const field of card.details) if (field.dbname === 'money1') add(field, money);
}

function newCard(columns: ColumnHeader[], row: NewRow, key: string, position: number): DetailCard {
  const card = createCard(key, position, key);
  for (const column of columns) {
    const { dbname = '', source, uitype } = column;
    const value = row.get(dbname) as Field['value'];
    const option = uitype === 'selectbox' && source?.options?.find(({ v }) => sameText(v, value));
    const field: CardField = { ...column, value, text: option ? option.n : value };
    if (dbname === 'title') {
      card.infos.pName = Object.assign(field, { title: row.at('title'), value: row.at('title') });
    } else if (dbname === 'num1') {
      card.infos.pNum = Object.assign(field, { value: row.at('num1'), unitname: row.at('unit') });
    } else {
      if (dbname === 'order1' || dbname === 'type1') {
        field.title ||= t(dbname === 'order1' ? '编号' : '型号');
        Object.assign(field, { value: row.at(dbname), text: row.at(dbname), display: 'readonly' });
      }
      if (dbname === 'AssistUnit' && isEncoded(value)) {
        const { value: chosen, text, source } = cellContent(value);
        Object.assign(field, { value: chosen, text, source });
      }
      if (field.display === 'readonly') card.infos.pInfos.push(field);
      else if (field.display === 'editable') card.details.push(field);
    }
  }
  return card;
}
