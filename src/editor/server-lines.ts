/**
 * What the server knows of the lines of a form. Where it isn't told all that was entered, or that got lost, its answers lack
 * some of it: here they get it back.
 */
import { toRaw } from 'vue';
import { type DetailList, listsOf } from '@/document/detail-list';
import { rowKey, setRowKey } from '@/document/row-key';
import { isSet } from '@/document/values';
import type { Cell, ListView } from '@/shell/page-document';
import { form } from './editor-script';
import { holdsGoods, piecesBeyond, withPieces } from './goods-count';
import {
  copyOf,
  findKnown,
  findSameLines,
  isSame,
  type Lines,
  type SharedColumn,
  sharedColumns,
} from './same-lines';

/** What an answer is known to bring. */
export interface Brought {
  /** The row that was edited on a page of its own, which has told the server. */
  edited?: string;
  /** A code may have brought a piece. */
  hasPiece?: boolean;
}

/** A line of an answer that the server has sent before. */
interface KnownLine {
  row: Cell[];
  /** As the form had it when the server was asked; nothing if the user has deleted it. */
  own: Cell[] | undefined;
  /** As the server may have had it before the answer: as it has sent it, or as it was told of it. */
  states: Cell[][];
}

export function linesOf({ list, rows }: DetailList): Lines {
  return { headers: list?.headers ?? [], ui: list?.ui, rows: toRaw(rows).filter(Boolean).map(toRaw) };
}

/** The lines of each list as the server has sent them last. */
const sentLines = new WeakMap<DetailList, Lines>();

/** Such lines without what the server had only been told. Some servers forget that as soon as they aren't told any more. */
const untold = new WeakMap<Cell[], Cell[]>();

/** Notes what the document of the form holds, before anything is entered. */
export function noteSent(page: PageRoot): void {
  for (const details of listsOf(page)) sentLines.set(details, copyOf(linesOf(details)));
}

/** The server has deleted lines, too: if they come again, they are new. Without their keys, it has deleted all. */
export function noteDeleted(details: DetailList, isDeleted = (_row?: string) => true): void {
  const sent = sentLines.get(details);
  if (sent) sent.rows = sent.rows.filter((row) => !isDeleted(rowKey(row)));
}

/** Whether the server isn't told of all lines of a list. */
export const isToldInPart = ({ list }: DetailList): boolean =>
  form().tellsOnlyTicked || isSet(list?.ui?.mobileonlysavechecked);

export class ServerLines {
  /** The server may lack what was entered: it isn't told of all lines, or what it was told may be lost. */
  isDoubtful: boolean;
  /** What the server had sent by then: the answer to something else may come first. */
  private readonly sent: Lines | undefined;
  /** The lines as it was told of them last, by their keys. It may not be told of all. */
  private readonly told = new Map<string, Cell[]>();
  /** The lines of the last answer, each with its cells as the server has sent them. */
  private answered = new Map<Cell[], Cell[]>();
  /** Those that have another quantity than the server has counted, with its column. */
  readonly recounted = new Map<Cell[], string>();

  constructor(
    private readonly details: DetailList,
    /** What the form held when the server was asked. */
    private readonly before: Lines,
  ) {
    this.sent = sentLines.get(details);
    this.isDoubtful = isToldInPart(details);
    this.tell(before);
  }

  /** The server is told of these lines, which are those of the form. */
  tell({ rows }: Lines): void {
    const { ticks, cards } = this.details;
    const ticked = form().tellsOnlyTicked && new Set(ticks.map((position) => cards[position]?.rowKey));
    for (const row of rows) {
      const key = rowKey(row);
      if (!ticked || ticked.has(key)) this.told.set(key, row);
    }
  }

  /**
   * What an answer has as the server had it before becomes what the form had. Pieces that the server has counted come on top,
   * and lines that the user had deleted by then leave the answer.
   */
  complete(list: ListView, { edited, hasPiece = !edited }: Brought = {}): void {
    const made = list.rows.filter(Boolean);
    // Whoever asks how much an answer has more shows it next.
    if (made.some((row) => this.answered.has(row))) return;
    this.answered = new Map(made.map((row) => [row, [...row]]));
    this.recounted.clear();
    const { sent } = this;
    if (!this.isDoubtful || !sent) return;

    const columns = sharedColumns(sent.headers, list.headers);
    const quantity = columns.find(({ name }) => holdsGoods(name));
    const known = this.findKnown(sent, { ...list, rows: made });
    const pieces = new Map(known.map((line) => [line, quantity ? countPieces(line, quantity) : 0]));
    const kept = known.filter(({ own }) => own);
    let deleted = known.filter((line) => !line.own && !pieces.get(line));

    const isFound = known.length < made.length || [...pieces.values()].some((more) => more > 0);
    if (hasPiece && !isFound && isToldInPart(this.details)) {
      // The user has typed the very number that the server has come to, or has deleted the line and scanned it again: a line
      // that comes back does less harm than one that is missing.
      const grown = quantity && kept.find((line) => mayHaveOneMore(line, quantity));
      if (grown) pieces.set(grown, 1);
      // Where he ticks the lines himself, the server has the others in any case.
      if (!form().tellsOnlyTicked) deleted = [];
    }
    for (const line of kept)
      if (rowKey(line.own!) !== edited) this.giveBack(line, columns, quantity, pieces.get(line)!);
    const gone = new Set(deleted.map(({ row }) => row));
    list.rows = made.filter((row) => !gone.has(row));
  }

  private findKnown(sent: Lines, made: Lines): KnownLine[] {
    const held = new Map([...findKnown(sent, this.before)].map(([row, old]) => [old, row]));
    let known = findSameLines(sent, made);
    const found = new Set(known.values());
    if ([...held.keys()].some((old) => !found.has(old))) {
      // Of lines that look the same, the server has deleted those that the user has.
      const others = sent.rows.filter((old) => !held.has(old));
      known = findSameLines({ ...sent, rows: [...held.keys(), ...others] }, made);
    }
    return [...known].map(([row, old]) => {
      const own = held.get(old);
      // What it is told again, it hasn't forgotten.
      const states = [old, (own && this.told.get(rowKey(own))) ?? untold.get(old)];
      return { row, own, states: states.flatMap((state) => (state ? [state] : [])) };
    });
  }

  private giveBack(
    { row, own = [], states }: KnownLine,
    columns: SharedColumn[],
    quantity: SharedColumn | undefined,
    pieces: number,
  ): void {
    const cells = this.answered.get(row)!;
    const [old = []] = states;
    const before = untold.get(old) ?? old;
    const now = [...cells];
    for (const column of columns) {
      const { name, from, to } = column;
      const more = column === quantity ? pieces : 0;
      const withMore = (cell: Cell) => (more ? withPieces(cell, more) : cell);
      const entered = withMore(own[from]);
      if (isSame(cells[to], entered)) now[to] = withMore(before[from]);
      else if (more) this.recounted.set(row, name);
      if (more || states.some((state) => isSame(cells[to], state[from]))) row[to] = entered;
    }
    untold.set(cells, now);
  }

  /** The form takes the answer: its rows have the keys of their cards by now. */
  noteAnswer({ headers, ui }: ListView): void {
    for (const [row, cells] of this.answered) setRowKey(cells, rowKey(row));
    sentLines.set(this.details, { headers, ui, rows: [...this.answered.values()] });
  }
}

/**
 * How many pieces the server has counted on a line. Some servers start from what they were told, others from what they have
 * themselves: it is the state from which there are the fewest.
 */
function countPieces({ row, own, states }: KnownLine, { from, to }: SharedColumn): number {
  const pieces = (own ? [own, ...states] : states).map((state) => piecesBeyond(row[to], state[from]));
  const possible = pieces.filter((more) => more >= 0);
  return possible.length ? Math.min(...possible) : 0;
}

const mayHaveOneMore = ({ row, states }: KnownLine, { from, to }: SharedColumn) =>
  states.some((state) => piecesBeyond(row[to], state[from]) === 1);
