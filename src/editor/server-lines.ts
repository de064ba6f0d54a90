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
  /** A code has brought at least one piece. */
  hasPiece?: boolean;
}

/** A line of an answer, as the server has sent it before, and as the form had it when the server was asked. */
interface KnownLine {
  row: Cell[];
  old: Cell[];
  own: Cell[];
  /** As the server was told of it last; nothing if it never was. */
  told: Cell[] | undefined;
}

export function linesOf({ list, rows }: DetailList): Lines {
  return { headers: list?.headers ?? [], ui: list?.ui, rows: toRaw(rows).filter(Boolean).map(toRaw) };
}

/** The lines of each list as the server has sent them last. */
const sentLines = new WeakMap<DetailList, Lines>();

/** Notes what the document of the form holds, before anything is entered. */
export function noteSent(page: PageRoot): void {
  for (const details of listsOf(page)) sentLines.set(details, copyOf(linesOf(details)));
}

export class ServerLines {
  /** The server may lack what was entered: it isn't told all lines, or what it was told may be lost. */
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
    this.isDoubtful = form().tellsOnlyTicked || isSet(details.list?.ui?.mobileonlysavechecked);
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
   * What an answer still has as the server had sent it before becomes what the form had. Pieces that the server has counted
   * come on top, and lines that had been deleted by then leave the answer.
   */
  complete(list: ListView, { edited, hasPiece = false }: Brought = {}): void {
    const made = list.rows.filter(Boolean);
    // Whoever asks how much an answer has more shows it next.
    if (made.some((row) => this.answered.has(row))) return;
    this.answered = new Map(made.map((row) => [row, [...row]]));
    this.recounted.clear();
    const { sent } = this;
    if (!this.isDoubtful || !sent) return;

    const held = new Map([...findKnown(sent, this.before)].map(([row, old]) => [old, row]));
    const known = [...findSameLines(sent, { ...list, rows: made })];
    const columns = sharedColumns(sent.headers, list.headers);
    const isAsSent = (row: Cell[], old: Cell[]) =>
      columns.every(({ from, to }) => isSame(row[to], old[from]));
    const deleted = known.filter(([row, old]) => !held.has(old) && isAsSent(row, old)).map(([row]) => row);
    const lines = known.flatMap(([row, old]): KnownLine | [] => {
      const own = held.get(old);
      if (!own || rowKey(own) === edited) return [];
      return { row, old, own, told: this.told.get(rowKey(own)) };
    });
    // Where a code has brought no new line, its piece is on one of these.
    this.countOn(lines, columns, hasPiece && known.length === made.length);
    list.rows = made.filter((row) => !deleted.includes(row));
  }

  private countOn(lines: KnownLine[], columns: SharedColumn[], hasPiece: boolean): void {
    const quantity = columns.find(({ name }) => holdsGoods(name));
    const pieces = quantity ? countPieces(lines, quantity, hasPiece) : [];
    lines.forEach(({ row, old, own }, place) => {
      for (const { from, to } of columns) if (isSame(row[to], old[from])) row[to] = own[from];
      const more = pieces[place] ?? 0;
      if (!quantity || more <= 0) return;
      const { name, from, to } = quantity;
      row[to] = withPieces(own[from], more);
      if (!isSame(row[to], this.answered.get(row)![to])) this.recounted.set(row, name);
    });
  }

  /** The form takes the answer: its rows have the keys of their cards by now. */
  noteAnswer({ headers, ui }: ListView): void {
    for (const [row, cells] of this.answered) setRowKey(cells, rowKey(row));
    sentLines.set(this.details, { headers, ui, rows: [...this.answered.values()] });
  }
}

/**
 * How many pieces the server has counted on each line. Some servers start from what they were told, others from what they
 * have sent before: the way counts by which there are fewer pieces.
 */
function countPieces(lines: KnownLine[], { from, to }: SharedColumn, hasPiece: boolean): number[] {
  const countFrom = (start: (line: KnownLine) => Cell[]) =>
    lines.map((line) => piecesBeyond(line.row[to], start(line)[from]));
  const ways = [countFrom(({ old }) => old), countFrom(({ old, told = old }) => told)];
  // A piece that the user had also added by hand looks like none.
  const possible = ways.filter((pieces) => !hasPiece || pieces.some((more) => more > 0));
  const [first = [], other = first] = possible;
  return sizeOf(other) < sizeOf(first) ? other : first;
}

const sizeOf = (pieces: number[]) => pieces.reduce((sum, more) => sum + Math.abs(more), 0);
