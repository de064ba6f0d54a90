/**
 * Columns whose texts follow from other columns of their row. The server describes each with a small expression, as in
 * `script:'@NeedQC'=='0'?'---':'@NumQCBF'`: what was checked, or a dash where nothing needs to be.
 */
import { evaluate } from '@/document/expressions';
import { clone } from '@/shell/clone';
import { parseJson } from '@/shell/json';
import type { Cell, ColumnHeader, ListView } from '@/shell/page-document';

interface Column extends ColumnHeader {
  feildType?: string;
}

const MARK = 'script:';
const TRACE = 'sorttype';

/**
 * The columns that expressions are about. The first one that an expression names says what else it may name; "sort1"
 * counts in the column for traces alone.
 */
const subjects = ['NeedQC', 'CanOutStore', 'IsDiffProduct', 'sort1', 'djzt'];
/** Columns whose expressions name themselves, too. Any other one is empty there. */
const quantities = 'NumQCBF NumKrk numBh Num2 Num3 NumSH NumSJ NumQC EcgInNum ztbilltype'.split(' ');

/** Two operands that are compared. "===" and "!==" say no more than "==" and "!=". */
const COMPARISON = /(@q\d+|\d+(?:\.\d+)?)\s*([=!]=)=?\s*(@q\d+|\d+(?:\.\d+)?)/g;
/** All that may stand around comparisons and quoted texts. */
const FORM = /^(?:@q\d+|\d+(?:\.\d+)?|true|false|&&|\|\||[?:\s])+$/;

const numberIn = (text: string) => (text.trim() ? Number(text) : NaN);

/**
 * The text of an expression; nothing for one that isn't understood. Its form is read before the values are put into
 * the quoted texts, so that none can change it.
 */
function textOf(expression: string, fill: (text: string) => string): string | undefined {
  const quoted: string[] = [];
  const valueOf = (operand: string) =>
    operand[0] === '@' ? fill(quoted[Number(operand.slice(2))] ?? '') : operand;
  const form = expression
    .replace(/'([^']*)'|"([^"]*)"/g, (_, single?: string, double?: string) => {
      return `@q${quoted.push(single ?? double ?? '') - 1}`;
    })
    .replace(COMPARISON, (_, left: string, operator: string, right: string) => {
      const areTexts = left[0] === '@' && right[0] === '@';
      const [a, b] = [valueOf(left), valueOf(right)];
      // Beside a number both count as numbers, and a text that is none equals no number.
      const areEqual = areTexts ? a === b : numberIn(a) === numberIn(b);
      return String(areEqual === (operator === '=='));
    });
  if (!FORM.test(form)) return undefined;
  const value = evaluate(form, (name) => valueOf(`@${name}`), undefined);
  return typeof value === 'string' || typeof value === 'number' ? String(value) : undefined;
}

/** The names that the expression of a column may hold. */
function namesIn(template: string, column = ''): string[] {
  const subject = subjects.find(
    (name) => template.includes(`@${name}`) && (name !== 'sort1' || column === TRACE),
  );
  return subject ? [subject, subject === 'djzt' ? 'ztbilltype' : column] : [];
}

/** A copy of a list, with the texts that its cards are to show. */
export function showDisplays(given: ListView): ListView {
  const list = clone(given);
  const headers = list.headers as Column[];
  const places = new Map(headers.map(({ dbname }, place) => [dbname, place]));

  /** What an expression says of a row. */
  function display(row: Cell[], { formathtml = '', dbname }: Column): Cell {
    const names = namesIn(formathtml, dbname);
    if (!names.length) return undefined;
    const [subject] = names;
    const valueOf = (name: string) => {
      const value = row[places.get(name) ?? -1];
      if (name === subject) return value ?? '';
      return quantities.includes(name) ? value || '' : '';
    };
    const fill = (text: string) =>
      text.replace(/@(\w+)/g, (mark, name: string) => (names.includes(name) ? String(valueOf(name)) : mark));
    return textOf(formathtml.slice(formathtml.indexOf(MARK) + MARK.length), fill);
  }

  list.rows = (list.rows ?? []).map((row) =>
    headers.map((column, place) => {
      const cell = row[place];
      if (column.formathtml?.includes(MARK)) return display(row, column) ?? cell;
      return column.dbname === 'pyxlh' ? serialNumbers(cell) : cell;
    }),
  );
  markTraces(list, headers, places.get(TRACE));
  return list;
}

/** Rows that can be traced on have a button for it; a row that can't takes the caption away. */
function markTraces({ rows, vheaders }: ListView, headers: Column[], place = -1): void {
  const column = headers[place];
  if (!column?.formathtml?.includes(MARK) || !namesIn(column.formathtml, TRACE).length) return;
  if (rows.some((row) => row[place])) column.feildType = 'button';
  if (rows.every((row) => row[place])) return;
  const shown = vheaders?.[0] ?? [];
  for (const caption of shown) if (caption.colindex === place) caption.text = '';
}

/** A cell may hold the whole record of the numbers that were given. */
function serialNumbers(cell: Cell): Cell {
  const set = parseJson<{ SerialNumbers?: string } | null>(cell);
  return set && typeof set === 'object' ? (set.SerialNumbers ?? '') : cell;
}
