/**
 * The lines of an inspection of a process or a work order, on a page of their own. The server's answer to their save
 * sends the sums to the form.
 */
import type { RowSet } from '@/document/default-hooks';
import { cellContent, plainCell } from '@/document/cells';
import { type DetailCard, DetailLine } from '@/document/detail-rows';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { type Cells, showValue, writeCells } from '@/document/line-formulas';
import { fixedDecimals, readNumber } from '@/document/numbers';
import { fillTemplate } from '@/document/templates';
import { titleHolds } from '@/document/titles';
import { isEmpty } from '@/document/values';
import { addCards } from '@/editor/detail-cards';
import { type EditorScript, form } from '@/editor/editor-script';
import { addEmptyRow } from '@/editor/empty-row';
import { rowSetCommand, takeRowSet } from '@/editor/row-sets';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { Cell, Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { inspectionLines } from './lines-page';
import { showButtons, showSaving, withPlaces, workOrderLines } from './production-form';

function loadScript(): void {
  const { url = '', body } = windowDocument() ?? {};
  if (!titleHolds(body?.bill?.ui?.title, '明细')) return showSaving(workOrderLines);
  return showButtons([
    { text: t('返回'), type: 'back' },
    { text: t('保存'), type: 'mingxi', url, cmdkey: 'SysBillSave' },
  ]);
}

const label = (number: number) => `${t('明细')}${number}`;

// Columns that the company has added itself

type Entry = [name: string, value: Cell] | { DBName: string; Value?: Cell };

function entriesIn(text: Cell): (readonly [name: string, value: Cell])[] {
  const entries = parseJson<Entry[]>(plainCell(text));
  if (!Array.isArray(entries)) return [];
  return entries
    .filter(Boolean)
    .map((entry) => (Array.isArray(entry) ? entry : [entry.DBName, entry.Value ?? '']));
}

/** Their values come together in one cell. */
function LoadZdyInfo(): void {
  for (const position of form().details.cards.keys()) {
    const { card, line } = form().details.lineAt(position)!;
    for (const [name, value] of entriesIn(line.get('CustomFields'))) {
      line.set(name, value);
      const field = fieldNamed(card.details, name);
      if (!field) continue;
      showValue(field, value);
      // Some fields would start with the default of their column.
      field.defaultVal = field.defvalue = field.value;
    }
  }
}

/** Sets cells of a line and what its card shows of them, except where the user is typing. */
const write = ({ card, line }: { card: DetailCard; line: DetailLine }, cells: Cells, typed: string) =>
  writeCells(line, card, cells, fieldNamed(card.details, typed) ?? {});

// The lines of a process

/** Rows of the server may say by their places alone what they are of, and how many. */
function completeRow(line: DetailLine, cells: Cell[]): void {
  const places = { title: 0, unitname: 5, num1: 6 };
  for (const name of Object.keys(places) as (keyof typeof places)[]) {
    if (isEmpty(line.get(name))) line.set(name, cells[places[name]] ?? '');
  }
}

/** New lines are numbered on, and have their serial numbers at the top. */
function takeLines(set: RowSet | null): void {
  if (!set) return;
  const { details } = form();
  const count = details.cards.length;
  const isNumbered = fieldNamed(details.list?.headers, 'ctrlCol')?.display !== 'readonly';
  let number = count;
  takeRowSet(set, (line, cells) => {
    completeRow(line, cells);
    number += 1;
    if (isNumbered || isEmpty(line.get('ctrlCol'))) line.set('ctrlCol', label(number));
  });
  for (const card of details.cards.slice(count)) {
    const serial = card.details.findIndex(({ dbname }) => dbname === 'OriSeralNumber');
    if (serial > 1) card.details.splice(1, 0, ...card.details.splice(serial, 1));
  }
}

export function processLinesPage(): EditorScript {
  app.addMessageEvent('listViewAddRows', takeLines);
  return {
    form: inspectionLines,
    hooks: {
      loadScript,
      LoadZdyInfo,
      listAdd: () => addEmptyRow('callctrl'),
      /** The address may name what the form, the card or its row holds. */
      replaceZhijianData(url, position) {
        const { card, line } = form().details.lineAt(position) ?? {};
        const fields = fieldsOf(form().bill.groups).filter(({ listview }) => !listview);
        const valueOf = (name: string) => {
          const field = (name === 'ph' && fieldNamed(card?.details, name)) || fieldNamed(fields, name);
          if (field) return field.value ?? '';
          return line && cellContent(line.get(name)).value;
        };
        return fillTemplate(url, valueOf, { placeholders: ['@name'], url: true, once: true });
      },
      /** All that was sent is taken to be looked at, and to be good. */
      serialNumberchange(sent, position) {
        const at = form().details.lineAt(position);
        const none = withPlaces(0);
        if (!at) return;
        write(
          at,
          { SerialNumber: sent, NumTesting: sent, QTConform: sent, NumScrap: none, NumBF: none },
          'SerialNumber',
        );
      },
    },
    commands: rowSetCommand(takeLines),
  };
}

// The lines of a work order

const sentOf = (sent: Field['value']): Cells => ({
  SerialNumber: sent,
  NumTesting: sent,
  QTConform: sent,
  OldSerialNumber: sent,
});

/** What is taken off a line becomes a line of its own. */
function splitLine(at: { card: DetailCard; line: DetailLine }, sent: Field['value']): void {
  const { details } = form();
  const before = plainCell(at.line.get('OldSerialNumber')) as Field['value'];
  // A difference has no more decimals than its numbers.
  const places = Math.max(Bill.getDotNum(before), Bill.getDotNum(sent));
  const rest = Number(fixedDecimals(readNumber(before) - readNumber(sent), places));
  details.writeCards();
  const copy = Array.from(details.rows[details.place(at.card)]!);
  write(at, sentOf(sent), 'SerialNumber');
  if (!(rest > 0)) return;
  const part = new DetailLine(details.list!.headers, copy);
  const cells = sentOf(rest);
  for (const name of Object.keys(cells)) part.set(name, cells[name]);
  part.set('LineTag', label(details.cards.length + 1));
  addCards(form(), details, [copy]);
}

export const workOrderLinesPage: EditorScript = {
  form: inspectionLines,
  hooks: {
    loadScript,
    LoadZdyInfo,
    NumberCellChange({ dbname, value }, position) {
      const at = form().details.lineAt(position);
      if (at && dbname === 'SerialNumber') splitLine(at, value);
      if (!at || dbname !== 'NumTesting') return;
      const sent = plainCell(at.line.get('SerialNumber')) as Field['value'];
      const tested = readNumber(value) > readNumber(sent) ? sent : value;
      write(at, { NumTesting: tested, QTConform: tested }, '');
    },
  },
};
