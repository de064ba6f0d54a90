/**
 * The products of an inspection: their rows and cards, as the server knows them and as they stand here. The rows come
 * anew with nearly every answer, and mostly as they were.
 */
import { toRaw } from 'vue';
import { plainCell, postsAs } from '@/document/cells';
import type { DetailList } from '@/document/detail-list';
import type { DetailCard } from '@/document/detail-rows';
import { eventName } from '@/document/field-callback';
import { fieldNamed } from '@/document/form-fields';
import { rowKey } from '@/document/row-key';
import { keepState } from '@/editor/kept-fields';
import { readCall } from '@/shell/literals';
import type { Cell, Field, ListView } from '@/shell/page-document';
import { asWritten, batchCard } from './batch-cards';
import { isInspectionNumber, workOutInspection } from './inspection-sums';

/** What a row says. Servers write numbers with decimals or without, and shares with more than the page has. */
const textOf = ({ headers }: ListView, row: readonly Cell[]) =>
  JSON.stringify(row.map((cell, at) => plain(asWritten(headers[at] ?? {}, plainCell(cell)))));
const plain = (value: unknown) => {
  const text = String(value ?? '');
  return text && !Number.isNaN(Number(text)) ? Number(text) : text;
};

/** What tells a product from the others, whatever columns its row has. */
const subjectOf = ({ details, infos: { pName, pInfos } }: DetailCard) =>
  JSON.stringify([fieldNamed(details, 'Id')?.value, pName.value, pInfos.map(({ value }) => value)]);

const valuesOf = ({ details }: DetailCard) => new Map(details.map(({ dbname, value }) => [dbname, value]));

/** The kind of inspection and the decimals with which the numbers of a card follow each other. */
function formulaKind({ details }: DetailCard): [mode: number, places: number] | undefined {
  const calls = details.map((field) => readCall((eventName(field) ?? '').replace('client:', '')));
  const call = calls.find((one) => one?.name === 'HandleFieldFormul');
  return call && [Number(call.args[1]), Number(call.args[2])];
}

export class BatchLines {
  /** What each card held when it was made. */
  private readonly made = new WeakMap<DetailCard, ReturnType<typeof valuesOf>>();
  /** Cards on which it was entered how much has passed: how much has failed follows from that. */
  private readonly byPassed = new WeakSet<DetailCard>();
  /** What the server knows of each row, as far as this page can tell. */
  private known = new Map<DetailCard, string>();
  /** The same before it was told last. */
  private before = this.known;
  private columns = '';

  /** Takes note of a field that is typed into. */
  enter(card: DetailCard, name: string): void {
    if (name === 'OkNum') this.byPassed.add(toRaw(card));
    else if (name === 'FailNum') this.byPassed.delete(toRaw(card));
  }

  /**
   * Shows the rows. A card whose row says nothing new holds what was entered since. In another mode, for which there may
   * be other columns, what was entered goes to the new card, and the numbers that follow from it are worked out anew.
   */
  show(details: DetailList, mode?: Field['value']): void {
    const list = toRaw(details.list) as ListView;
    const columns = JSON.stringify([list.headers, list.showmaps, String(mode ?? '')]);
    const isSame = columns === this.columns;
    const before = isSame ? details.rawCards() : [];
    const others = isSame ? [] : details.rawCards().filter((card) => this.known.has(card));
    this.columns = columns;
    const kept = before.filter((card) => this.known.has(card));
    const byKey = new Map(kept.map((card) => [card.rowKey, card]));
    const known: typeof this.known = new Map();
    const made: DetailCard[] = [];
    toRaw(list.rows ?? []).forEach((reactiveRow, place) => {
      const row = toRaw(reactiveRow);
      if (!row) return;
      const text = textOf(list, row);
      // Of products that look alike, each keeps its own card.
      const alike = () => kept.find((card) => !known.has(card) && this.known.get(card) === text);
      const old = byKey.get(rowKey(row)) ?? alike();
      if (old && !known.has(old)) {
        old.rowKey = rowKey(row);
        known.set(old, this.known.get(old)!);
      } else {
        const card = batchCard(list, row, place);
        this.made.set(card, valuesOf(card));
        known.set(card, text);
        made.push(card);
        const other = others.findIndex((one) => subjectOf(one) === subjectOf(card));
        if (other >= 0) this.carry(others.splice(other, 1)[0]!, card);
      }
    });
    keepState(before, made);
    this.known = known;
    details.show([...known.keys()]);
  }

  /** Gives a card what was entered on the one before it. */
  private carry(old: DetailCard, card: DetailCard): void {
    const before = this.made.get(old);
    const isChanged = ({ dbname = '', value }: Field) => {
      const read = isInspectionNumber(dbname) ? Number : String;
      return read(before?.get(dbname) ?? '') !== read(value ?? '');
    };
    const isByPassed = this.byPassed.has(old);
    const follows = ['OKRate', 'FailRate', isByPassed ? 'FailNum' : 'OkNum'];
    const entered = old.details.filter((field) => isChanged(field) && !follows.includes(field.dbname ?? ''));
    const enter = () => {
      for (const { dbname, value, text } of entered) {
        const field = fieldNamed(card.details, dbname);
        if (field) Object.assign(field, { value, text });
      }
    };
    enter();
    const kind = entered.some(({ dbname }) => isInspectionNumber(dbname)) && formulaKind(card);
    if (!kind) return;
    workOutInspection(card.details, 'Recnum', ...kind);
    // The share of the sample that was typed isn't rounded to whole pieces.
    enter();
    if (!isByPassed) return;
    workOutInspection(card.details, 'OkNum', ...kind);
    const [failed, failedBefore] = [card, old].map(({ details }) => fieldNamed(details, 'FailNum'));
    if (!failed || Number(failed.value) >= 0) return void this.byPassed.add(card);
    // More can have passed of all than are in a sample: what failed stays then.
    failed.value = failed.text = failedBefore?.value;
    workOutInspection(card.details, 'FailNum', ...kind);
  }

  /** What was entered on the cards goes into their rows. */
  write(details: DetailList): void {
    const rows = toRaw(details.rows);
    for (const [card, place] of details.places()) {
      const row = toRaw(rows[place]!);
      card.details.forEach(({ value }, column) => {
        if (!postsAs(row[column], value)) row[column] = value;
      });
    }
  }

  /** The server learns the rows as they are now. */
  tell(details: DetailList): void {
    const list = toRaw(details.list);
    this.before = new Map(this.known);
    if (!list) return;
    for (const [card, place] of details.places())
      this.known.set(card, textOf(list, toRaw(list.rows)[place]!));
  }

  /** It hasn't learnt them after all. */
  untell(): void {
    for (const [card, text] of this.before) if (this.known.has(card)) this.known.set(card, text);
  }

  /** The server is about to know better than this card. */
  forget(card: DetailCard): void {
    this.known.delete(toRaw(card));
  }
}
