/**
 * The lines of a form as they were when the server was asked for them. What the user has entered since then stands in
 * the lines that the answer brings.
 */
import { cellContent } from '@/document/cells';
import { shownList } from '@/document/detail-list';
import { placeOf } from '@/document/detail-rows';
import { rowKey } from '@/document/row-key';
import type { CallbackRecord, Cell, Group, ListView } from '@/shell/page-document';
import { isNotSupportEditState } from './card-columns';
import { distinctStamps } from './card-stamps';
import { form } from './editor-script';

/** A line that holds something of both, so that its sums have to be worked out again. */
interface MixedLine {
  row: string;
  /** The columns that the user has changed. */
  entered: string[];
}

export class LinesBefore {
  private readonly page = form();
  private readonly details = shownList(this.page);
  private readonly lines = this.linesNow((row) => [...row]);

  /** Shows the lines of an answer. */
  update(groups: Group[], answer?: CallbackRecord): void {
    const list = this.page.linesIn(groups, this.details, 'shown')?.listview;
    const mixed = list?.rows && this.details.list ? this.keepEntries(list) : [];
    window.dealListview?.(this.page, groups, answer);
    for (const line of mixed) this.workOut(line);
  }

  private linesNow(take = (row: Cell[]) => row): Map<string, Cell[]> {
    const { details } = this;
    details.writeCards();
    return details.list ? linesOf(details.list, take) : new Map();
  }

  private keepEntries(list: ListView): MixedLine[] {
    const { headers } = this.details.list!;
    const columns = list.headers.map(({ dbname = '', index }, place) => ({
      name: dbname,
      from: placeOf(headers, dbname),
      to: index ?? place,
    }));
    const mixed: MixedLine[] = [];
    const lines = linesOf(list);
    const now = this.linesNow();
    for (const [name, line] of lines) {
      const before = this.lines.get(name);
      const own = now.get(name);
      if (!before) continue;
      if (!own) {
        lines.delete(name);
        continue;
      }
      const changed = columns.filter(({ from }) => from >= 0 && !isSame(own[from], before[from]));
      if (!changed.length) continue;
      for (const { from, to } of changed) line[to] = own[from];
      const isMixed = columns.some(({ from, to }) => from >= 0 && !isSame(line[to], own[from]));
      if (isMixed) mixed.push({ row: rowKey(line), entered: changed.map(({ name }) => name) });
    }
    for (const [name, own] of now) if (!this.lines.has(name) && !lines.has(name)) lines.set(name, own);
    list.rows = [...lines.values()];
    return mixed;
  }

  /** As if the user had typed it now. */
  private workOut({ row, entered }: MixedLine): void {
    const { details } = this;
    const position = details.position(row);
    const { infos, details: fields } = details.cards[position] ?? {};
    const typed = [infos?.pNum, ...(fields ?? [])].filter(
      (field) => field && entered.includes(field.dbname ?? '') && !isNotSupportEditState(field),
    );
    if (typed.length) this.page.sumvUpdate(typed[typed.length - 1], position);
  }
}

/** Lines by the numbers that the server gave them; those without one of their own by their order too. */
function linesOf({ headers, rows }: ListView, take = (row: Cell[]) => row): Map<string, Cell[]> {
  const places = ['id', 'ord'].map((name) => placeOf(headers, name));
  const present = (rows ?? []).filter(Boolean);
  const numbers = present.map((row) => ({
    timeStamp: places.map((place) => cellContent(row[place]).value ?? '').join(),
  }));
  return new Map(distinctStamps(numbers).map((name, place) => [name, take(present[place]!)]));
}

function isSame(one: Cell, other: Cell): boolean {
  if (one === other) return true;
  const [a, b] = [one, other].map((cell) => String(cellContent(cell).value ?? ''));
  return a === b || (a !== '' && b !== '' && Number(a) === Number(b));
}
