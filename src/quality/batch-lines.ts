/**
 * The products of an inspection: their rows and cards, as the server knows them and as they stand here. The rows come
 * anew with nearly every answer, and mostly as they were.
 */
import { toRaw } from 'vue';
import { postsAs } from '@/document/cells';
import type { DetailList } from '@/document/detail-list';
import type { DetailCard } from '@/document/detail-rows';
import { eventName } from '@/document/field-callback';
import { fieldNamed } from '@/document/form-fields';
import { keepState } from '@/editor/kept-fields';
import { readCall } from '@/shell/literals';
import type { ListView } from '@/shell/page-document';
import { asWritten, batchCard } from './batch-cards';
import { isInspectionNumber, workOutInspection } from './inspection-sums';

/** What a card holds, by the names of its columns. */
type Held = ReadonlyMap<string | undefined, string | number>;

/** Servers write numbers with decimals or without, and shares with more than the page has. */
const heldOn = ({ details }: DetailCard): Held =>
  new Map(details.map((field) => [field.dbname, plain(asWritten(field, field.value))]));
const plain = (value: unknown) => {
  const text = String(value ?? '');
  return text && !Number.isNaN(Number(text)) ? Number(text) : text;
};

const textOf = (held: Held) => JSON.stringify([...held]);

/** What tells a product from the others, whatever columns its row has. */
const subjectOf = ({ details, infos: { pName, pInfos } }: DetailCard) =>
  JSON.stringify([fieldNamed(details, 'Id')?.value, pName.value, pInfos.map(({ value }) => value)]);

/** The kind of inspection and the decimals with which the numbers of a card follow each other. */
function formulaKind({ details }: DetailCard): [mode: number, places: number] | undefined {
  const calls = details.map((field) => readCall((eventName(field) ?? '').replace('client:', '')));
  const call = calls.find((one) => one?.name === 'HandleFieldFormul');
  return call && [Number(call.args[1]), Number(call.args[2])];
}

export class BatchLines {
  /** What the server knows of each product, as far as this page can tell. */
  private known = new Map<DetailCard, Held>();
  /** The same before it was told last. */
  private before = this.known;
  /** What each product began with: all else was entered, whether the server has learnt it or not. */
  private readonly first = new WeakMap<DetailCard, Held>();
  /** Cards on which it was entered how much has passed: how much has failed follows from that. */
  private readonly byPassed = new WeakSet<DetailCard>();
  private columns = '';

  /** Takes note of a field that is typed into. */
  enter(card: DetailCard, name: string): void {
    if (name === 'OkNum') this.byPassed.add(toRaw(card));
    else if (name === 'FailNum') this.byPassed.delete(toRaw(card));
  }

  /** The server has begun anew with the products, and forgotten what was entered. */
  restart(): void {
    for (const [card, known] of this.known) {
      const [now, first] = [heldOn(card), this.first.get(card)!];
      const left = [...known].map(
        ([name, value]) => [name, now.get(name) === value ? (first.get(name) ?? value) : value] as const,
      );
      this.known.set(card, new Map(left));
    }
  }

  /** Shows the rows. What was entered and the server doesn't know stands, and the numbers that follow are worked out. */
  show(details: DetailList): void {
    const list = toRaw(details.list) as ListView;
    const columns = JSON.stringify([list.headers, list.showmaps]);
    const hasSameColumns = columns === this.columns;
    this.columns = columns;
    // There are others for a sample.
    if (!hasSameColumns) this.restart();
    const before = details.rawCards();
    const made = (toRaw(list.rows) ?? []).flatMap((row, place) =>
      row ? batchCard(list, toRaw(row), place) : [],
    );
    const same = this.findSame(before, made, hasSameColumns);
    const known: typeof this.known = new Map();
    for (const card of made) {
      const old = same.get(card);
      const told = old && this.known.get(old)!;
      const isOwnRow = old?.rowKey === card.rowKey;
      const news = told && isOwnRow ? told : heldOn(card);
      if (old && hasSameColumns && (isOwnRow || textOf(news) === textOf(told!))) {
        old.rowKey = card.rowKey;
        known.set(old, told!);
      } else {
        known.set(card, news);
        this.first.set(card, news);
        if (old) this.carry(old, card, hasSameColumns);
      }
    }
    const renewed = made.filter((card) => known.has(card));
    keepState(before, renewed);
    this.known = known;
    details.show([...known.keys()]);
  }

  /** Finds the card that each product had before. Of those that look alike, each keeps its own. */
  private findSame(
    before: DetailCard[],
    made: DetailCard[],
    hasSameColumns: boolean,
  ): Map<DetailCard, DetailCard> {
    const same = new Map<DetailCard, DetailCard>();
    const left = new Set(before.filter((card) => this.known.has(card)));
    const join = (nameOf: (card: DetailCard) => string | undefined) => {
      const named = new Map<string | undefined, DetailCard[]>();
      for (const old of left) named.set(nameOf(old), [...(named.get(nameOf(old)) ?? []), old]);
      for (const card of made) {
        const name = same.has(card) ? undefined : nameOf(card);
        const old = name && named.get(name)?.shift();
        if (old) same.set(card, old);
        if (old) left.delete(old);
      }
    };
    join(({ rowKey }) => rowKey);
    join((card) => textOf(this.known.get(card) ?? heldOn(card)));
    // Without a number, it may be that of another task.
    join((card) => (hasSameColumns && !fieldNamed(card.details, 'Id')?.value ? undefined : subjectOf(card)));
    return same;
  }

  /** Gives a card what was entered on the one before it. */
  private carry(old: DetailCard, card: DetailCard, hasSameColumns: boolean): void {
    const [now, known, first] = [heldOn(old), this.known.get(old)!, this.first.get(old)!];
    const isByPassed = this.byPassed.has(old);
    const follows = ['OKRate', 'FailRate', isByPassed ? 'FailNum' : 'OkNum'];
    const entered = old.details.filter(
      ({ dbname = '' }) => now.get(dbname) !== known.get(dbname) && !follows.includes(dbname),
    );
    // It stays an entry when the server has learnt it.
    const since = hasSameColumns ? first : entered.map(({ dbname }) => [dbname, first.get(dbname)!] as const);
    this.first.set(card, new Map([...heldOn(card), ...since]));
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

  /** The server learns what stands on these cards now. */
  tell(cards: DetailCard[]): void {
    this.before = new Map(this.known);
    for (const card of cards) this.known.set(toRaw(card), heldOn(toRaw(card)));
  }

  /** It hasn't learnt it after all. */
  untell(): void {
    for (const [card, held] of this.before) if (this.known.has(card)) this.known.set(card, held);
  }
}
