/**
 * Cells of a list view. A cell is plain, a record with a `val`, or an encoded cell: a text that begins
 * "__json:", followed by a record of the value to post and what to show for it.
 */
import { readLiteral } from '@/shell/literals';
import type { Carried, Cell, FieldLink, FieldSource } from '@/shell/page-document';
import type { Value } from './expressions';
import { optionOf } from './form-fields';
import { decimalText } from './numbers';

const ENCODED = '__json:';

/** The record in an encoded cell. */
export interface EncodedCell {
  fieldvalue?: string | number | null;
  text?: string;
  links?: FieldLink[];
  /** The options that this row offers. */
  source?: FieldSource;
  files?: Carried[];
}

/** What a cell holds, whatever its form. */
export interface CellContent extends Pick<EncodedCell, 'links' | 'source' | 'files'> {
  /** What is posted. */
  value: string | number | boolean | null | undefined;
  /** What is shown. */
  text: CellContent['value'];
}

export const isEncoded = (cell: unknown): cell is string =>
  typeof cell === 'string' && cell.startsWith(ENCODED);

/** What encoded cells post. Most changes of a form post its whole list again, and few of its cells change. */
const postedValues = new Map<string, string>();
const REMEMBERED = 20000;

/** Reads an encoded cell; fails when it doesn't hold a record. */
export function decodeCell(cell: string): EncodedCell {
  const record = readLiteral(cell.slice(ENCODED.length)) as EncodedCell | null;
  if (record === null || typeof record !== 'object' || Array.isArray(record)) {
    throw new SyntaxError('An encoded cell holds no record');
  }
  if (postedValues.size >= REMEMBERED) postedValues.clear();
  postedValues.set(cell, String(record.fieldvalue || ''));
  return record;
}

/** Records hold their value under either name. */
function recordValue(cell: { val?: unknown; fieldvalue?: unknown }): unknown {
  return cell.val ?? cell.fieldvalue;
}

/** The text in which a cell is posted; fails when an encoded cell can't be read. */
export function postedText(cell: unknown): string {
  if (cell === undefined || cell === null) return '';
  if (typeof cell === 'string') {
    if (!isEncoded(cell)) return cell;
    return postedValues.get(cell) ?? String(decodeCell(cell).fieldvalue || '');
  }
  if (typeof cell === 'number') return decimalText(cell);
  if (typeof cell === 'object') return postedText(recordValue(cell));
  return String(cell);
}

/** Whether a cell is posted as this value would be. */
export function postsAs(cell: unknown, value: unknown): boolean {
  try {
    return postedText(cell) === postedText(value);
  } catch {
    return false;
  }
}

/** Links show their text, or else the first one's title; a choice shows the name of the chosen option. */
function shownText({ fieldvalue, text = '', links, source }: EncodedCell): string {
  if (links?.length) return text || links[0]!.title || '';
  return optionOf(source, fieldvalue)?.n || text;
}

/** Reads a cell to show or edit it. An encoded cell that can't be read counts as plain. */
export function cellContent(cell: unknown): CellContent {
  if (isEncoded(cell)) {
    try {
      const encoded = decodeCell(cell);
      const { links, source, files, fieldvalue } = encoded;
      return { value: fieldvalue || '', text: shownText(encoded), links, source, files };
    } catch {
      return { value: cell, text: cell };
    }
  }
  const value = plainCell(cell as Cell);
  return { value, text: value } as CellContent;
}

/**
 * A cell with another choice, and with its name or new options where they are known. An encoded one keeps what else it
 * carries, such as the options of its row.
 */
export function withChoice(cell: Cell, value: Cell, known: Pick<EncodedCell, 'text' | 'source'> = {}): Cell {
  if (!isEncoded(cell) || isEncoded(value) || (value && typeof value === 'object')) return value;
  const isNamed = known.text !== undefined;
  if (!isNamed && !known.source && postsAs(cell, value)) return cell;
  const { links, source, files } = { ...cellContent(cell), ...known };
  // Only options have their names with them.
  if (!isNamed && !source?.options) return value;
  const text = isNamed ? known.text : postedText(value);
  const link = links?.[0] && { ...links[0], title: text };
  // A plain 0 would count as nothing.
  const fieldvalue = value === 0 ? '0' : value;
  return ENCODED + JSON.stringify({ fieldvalue, text, links: link && [link], source, files });
}

/** What a cell means in an expression or a text: its value, whatever its form. */
export function plainCell(cell: Cell): Value | null {
  return cell === null || typeof cell !== 'object' ? cell : ((recordValue(cell) ?? null) as Value | null);
}
