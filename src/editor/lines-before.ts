/**
 * The lines of a form as they were when the server was asked for them. What the user has entered since then stands in
 * the lines that the answer brings.
 */
import { toRaw } from 'vue';
import { cellContent } from '@/document/cells';
import { type DetailList, listsOf } from '@/document/detail-list';
import { placeOf } from '@/document/detail-rows';
import { holdsEntry, takeEditedLine } from '@/document/entries';
import { entrySince, noteChanges } from '@/document/quantity-steps';
import { rowKey, setRowKey } from '@/document/row-key';
import { takeScannedLines } from '@/document/seen-choices';
import type { NumberInput } from '@/fields/number-input';
import { focusedField } from '@/fields/present-fields';
import type { CallbackRecord, Cell, Field, Group, ListView } from '@/shell/page-document';
import { isNotSupportEditState, withDecimals } from './card-columns';
import { form } from './editor-script';
import { quantityIn, withPieces } from './goods-count';
import { isBeingTyped } from './kept-fields';
import { copyOf, findKnown, findSameLines, isSame, type Lines, sharedColumns } from './same-lines';
import { type Brought, linesOf, ServerLines } from './server-lines';
import { Sum } from './sum';

/** A line that holds something of both, so that its sums have to be worked out again. */
interface MixedLine {
  row: string;
  /** The columns that the user has changed. */
  entered: string[];
}

export class LinesBefore {
  private readonly page = form();
  private readonly lists = listsOf(this.page).map((details) => new ListBefore(details));

  /** Shows the lines of an answer. */
  update(groups: Group[], answer?: CallbackRecord, brought: Brought = {}): void {
    const { edited = '' } = brought;
    const kept = this.lists.map((list) => {
      const made = this.linesIn(groups, list.details, brought);
      return { list, mixed: made && list.details.list ? list.keepEntries(made) : [] };
    });
    const show = () => {
      window.dealListview?.(this.page, groups, answer);
      for (const { list, mixed } of kept) for (const line of mixed) this.workOut(list.details, line);
    };
    takeScannedLines(() => takeEditedLine(this.page.details, edited, show));
  }

  /** Gives the values to ask with, which tell the server the lines as they are now. The steps since then come on top. */
  withoutSteps<Values>(valuesNow: () => Values): Values {
    const restore = this.lists.map((list) => list.takeBackSteps());
    try {
      for (const list of this.lists) list.tell();
      return valuesNow();
    } finally {
      for (const list of restore) list();
    }
  }

  /** What the server was told of the lines may not have reached it. */
  doubt(): void {
    for (const { server } of this.lists) server.isDoubtful = true;
  }

  /** How many pieces more an answer has in a list, apart from those that the user has entered or taken away. */
  growth(groups: Group[], details: DetailList): number {
    const made = this.linesIn(groups, details, { hasPiece: false });
    const list = this.lists.find((list) => list.details === details);
    return made && list ? list.growth(made) : 0;
  }

  private linesIn(groups: Group[], details: DetailList, brought?: Brought): ListView | undefined {
    const made = this.page.linesIn(groups, details, 'shown')?.listview;
    if (!made?.rows) return undefined;
    this.lists.find((list) => list.details === details)?.server.complete(made, brought);
    return made;
  }

  /** As if the user had typed it now. */
  private workOut(details: DetailList, { row, entered }: MixedLine): void {
    const position = details.position(row);
    const { infos, details: fields } = details.cards[position] ?? {};
    const typed = [infos?.pNum, ...(fields ?? [])].filter(
      (field) => field && entered.includes(field.dbname ?? '') && !isNotSupportEditState(field),
    );
    // What only followed from the quantity gives way to it.
    const isEntry = (field?: Field) => field && (field === infos?.pNum || holdsEntry(row, field));
    const last = typed.filter(isEntry).pop() ?? typed.pop();
    // The page knows the quantity, but not the line.
    if (last) this.page.sumvUpdate(Object.assign(last, { isKnown: false }), position);
  }
}

/** A line of an answer, as it was before, and as the form has it. */
interface JoinedLine {
  row: Cell[];
  old?: Cell[];
  own?: Cell[];
}

/** The lines with what stands on their cards. */
function linesNow(details: DetailList): Lines {
  details.writeCards();
  return linesOf(details);
}

/** One of the form's lists. */
class ListBefore {
  private readonly before: Lines;
  /** What the server was told last. */
  private told: Lines;
  private readonly changes = noteChanges();
  readonly server: ServerLines;

  constructor(readonly details: DetailList) {
    this.before = this.told = copyOf(linesNow(details));
    this.server = new ServerLines(details, this.before);
  }

  tell(): void {
    this.told = copyOf(linesNow(this.details));
    this.server.tell(this.told);
  }

  /** Puts quantities back that were only counted up or down, and gives what undoes that. */
  takeBackSteps(): () => void {
    const { list, rows } = this.details;
    const before = new Map(this.before.rows.map((row) => [rowKey(row), row]));
    const cells = toRaw(rows).flatMap((reactiveRow) => {
      const row = toRaw(reactiveRow);
      const old = row && before.get(rowKey(row));
      const entry = entrySince(this.changes, rowKey(row));
      if (!old || !entry?.steps) return [];
      const place = placeOf(list!.headers, entry.column);
      const cell = row[place];
      row[place] = old[place];
      return [{ row, place, cell }];
    });
    return () => {
      for (const { row, place, cell } of cells) row[place] = cell;
    };
  }

  /** Joins the lines of an answer with those of the form, and gives those that the form has beside them. */
  private join(list: ListView, own: Lines): { lines: JoinedLine[]; others: Cell[][] } {
    const known = findKnown(this.before, own);
    const ownOf = new Map([...known].map(([row, old]) => [old, row]));
    const added = { ...own, rows: own.rows.filter((row) => !known.has(row)) };

    const made = { ...list, rows: list.rows.filter(Boolean) };
    const before = findSameLines(this.before, made);
    const isNew = (row: Cell[]) => !before.has(row);
    const found = findSameLines(added, { ...made, rows: made.rows.filter(isNew) });
    const lines = made.rows.map((row) => {
      const old = before.get(row);
      return { row, old, own: old ? ownOf.get(old) : found.get(row) };
    });
    const shown = new Set(found.values());
    return { lines, others: added.rows.filter((row) => !shown.has(row)) };
  }

  /** Writes into an answer what the user has entered since, and tells which lines are mixed then. */
  keepEntries(list: ListView): MixedLine[] {
    const { headers } = this.details.list!;
    const shared = sharedColumns(headers, list.headers);
    this.writeTyped();
    const { input, line } = this.typedInto();
    const told = line && this.told.rows.find((row) => rowKey(row) === line);
    const { lines, others } = this.join(list, linesNow(this.details));
    const mixed: MixedLine[] = [];
    for (const { row, own } of lines) if (own) setRowKey(row, rowKey(own));
    this.server.noteAnswer(list);
    // What the user has deleted since doesn't come back.
    const present = lines.filter(({ old, own }) => own || !old);
    for (const { row, old, own } of present) {
      if (!own || !old) continue;
      const { column, steps } = entrySince(this.changes, rowKey(own)) ?? {};
      const inInput = rowKey(own) === line ? input?.datas.dbname : undefined;
      // The number that was there may have been typed once more.
      const isEntered = (name: string) => name === column || name === inInput;
      const changed = shared.filter(({ name, from }) => isEntered(name) || !isSame(own[from], old[from]));
      const entered = [this.server.recounted.get(row) ?? [], changed.map(({ name }) => name)].flat();
      if (!entered.length) continue;
      for (const { name, from, to } of changed) {
        // An input that is emptied again holds the server's new number, but not one that the server was only told.
        if (name === inInput && [old, told].every((known) => !known || !isSame(row[to], known[from])))
          input!.beforeValue = cellContent(row[to]).value as Field['value'];
        row[to] = steps && name === column ? withPieces(row[to], steps) : own[from];
      }
      const isMixed = shared.some(({ from, to }) => !isSame(row[to], own[from]));
      if (isMixed) mixed.push({ row: rowKey(row), entered });
    }
    list.rows = [...present.map(({ row }) => row), ...others];
    return mixed;
  }

  /** Quantities that are still being typed come into their rows before the input is left. */
  private writeTyped(): void {
    const { list, rows } = this.details;
    this.details.places().forEach((place, { infos: { pNum } }) => {
      // A line isn't typed to 0: that may be the beginning of a number.
      if (!pNum || !Number(pNum.value)) return;
      const row = toRaw(rows[place]!);
      const column = placeOf(list!.headers, pNum.dbname ?? '');
      const { value } = cellContent(row[column]);
      // Cards may show fewer decimals than there are.
      const [, decimals = ''] = String(pNum.value).split('.');
      if (!isSame(pNum.value, withDecimals(value, decimals.length))) row[column] = pNum.value;
    });
  }

  /** The input in which another number is being typed, and the key of its row. */
  private typedInto(): { input?: NumberInput; line?: string } {
    const input = focusedField();
    if (!isBeingTyped(input)) return {};
    const isItsOwn = (field: Field) => toRaw(field) === toRaw(input.datas);
    const position = this.details.rawCards().findIndex(({ details }) => details.some(isItsOwn));
    return { input, line: this.details.keyAt(position) };
  }

  growth(list: ListView): number {
    const quantity = quantityIn(list.headers);
    const quantityBefore = quantityIn(this.before.headers);
    const sum = new Sum();
    for (const { row, old, own } of this.join(list, this.told).lines) {
      const count = quantity(row);
      const [before = 0, now = before] = [old, own].map((line) => line && quantityBefore(line));
      if (old ? own && before === now : !own) sum.add(count - before);
      // The server may have what was entered, or not yet.
      else if (count !== before && count !== now) sum.add(Math.max(count - before, count - now, 0));
    }
    return sum.value;
  }
}
