/**
 * The products of an inspection: their rows, and the cards that show them. The rows come anew with nearly every answer.
 * What was entered on a card is entered again on the one that takes its place, unless the server has learnt it.
 */
import { toRaw } from 'vue';
import { postsAs } from '@/document/cells';
import type { DetailList } from '@/document/detail-list';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { beginAct, heldIn, isEnteredOn, lastAct } from '@/document/entries';
import { eventName } from '@/document/field-callback';
import { fieldNamed } from '@/document/form-fields';
import { setRowKey } from '@/document/row-key';
import { distinctStamps } from '@/editor/card-stamps';
import { keepState } from '@/editor/kept-fields';
import { NumberInput } from '@/fields/number-input';
import { focusedField } from '@/fields/present-fields';
import { readCall } from '@/shell/literals';
import type { Cell, ListView } from '@/shell/page-document';
import { batchCard } from './batch-cards';
import { isInspectionNumber, workOutInspection } from './inspection-sums';

/** Columns whose number says the same as one that is typed: how many have failed, and how many are in the sample. */
const typedAs: Record<string, string | undefined> = { FailNum: 'OkNum', NumQC: 'QTRate', NumQc: 'QTRate' };

const textOf = ({ details }: DetailCard) => JSON.stringify(details.map(heldIn));

/** The kind of inspection and the decimals with which the numbers of a card follow each other. */
function formulaKind({ details }: DetailCard): [mode: number, places: number] | undefined {
  const calls = details.map((field) => readCall((eventName(field) ?? '').replace('client:', '')));
  const call = calls.find((one) => one?.name === 'HandleFieldFormul');
  return call && [Number(call.args[1]), Number(call.args[2])];
}

/** A number that is being typed counts as what else was entered, and its input goes on with the digits. */
function keepDigits(): void {
  const field = focusedField();
  if (field instanceof NumberInput && field.isTyped) field.draft = field.typed;
}

export class BatchLines {
  /** When the server was told of products, by their rows. What differs on them since was entered elsewhere. */
  private told: ReadonlyMap<string, number> = new Map();
  /** The same before it was told last. */
  private before = this.told;
  /** When that was, also where there were no products. */
  private last = 0;
  /** What was edited over the camera, or on pages of their own, by row and column. */
  private readonly edited = new Set<string>();
  /** What the server says of the columns: their names, limits and options, and which are shown. */
  private columns = '';

  /** The server may have learnt more of the products than this page. */
  get areTold(): boolean {
    return this.told.size > 0;
  }

  /** The server learns what stands on these cards now. */
  tell(cards: DetailCard[]): void {
    const act = (this.last = beginAct());
    this.before = this.told;
    this.told = new Map([...this.told, ...cards.map(({ rowKey = '' }) => [rowKey, act] as const)]);
  }

  /** Whether nothing was chosen since, nor entered on these cards. */
  haveTold(cards: DetailCard[]): boolean {
    const act = lastAct();
    const isTold = ({ rowKey = '', details }: DetailCard) =>
      this.told.get(rowKey) === act && !details.some(({ dbname = '' }) => isEnteredOn(rowKey, dbname, act));
    return this.last === act && cards.every(isTold);
  }

  /** It hasn't learnt it after all. */
  untell(): void {
    this.told = this.before;
  }

  /** It begins anew with the products. */
  restart(): void {
    this.told = this.before = new Map();
  }

  /** Shows the rows of an order. */
  show(details: DetailList, order: unknown): void {
    const list = toRaw(details.list) as ListView;
    const columns = JSON.stringify([list.headers, list.showmaps]);
    const hasSameColumns = columns === this.columns;
    this.columns = columns;
    const rows = (toRaw(list.rows) ?? []).filter(Boolean).map((row) => toRaw(row));
    const made = rows.map((row) => batchCard(list, row, order));
    distinctStamps(made).forEach((stamp, place) => (made[place]!.timeStamp = stamp));
    const before = details.rawCards();
    const known = new Map(
      before.flatMap((card) => [card.rowKey, card.timeStamp].map((name) => [name, card])),
    );
    const cards = made.map((card, place) => {
      const old = known.get(card.rowKey) ?? known.get(card.timeStamp);
      return old ? this.renew(old, card, rows[place]!, hasSameColumns) : card;
    });
    keepDigits();
    keepState(before, cards);
    details.show(cards);
  }

  /** Gives the card of a product that had one before, which stays unless something changes on it. */
  private renew(old: DetailCard, card: DetailCard, row: Cell[], hasSameColumns: boolean): DetailCard {
    const { rowKey = '' } = old;
    // Of those that look alike, one before it may have left.
    old.timeStamp = card.timeStamp;
    if (card.rowKey === rowKey) return old;
    card.rowKey = rowKey;
    setRowKey(row, rowKey);
    this.enterAgain(old, card);
    if (hasSameColumns && textOf(card) === textOf(old)) return old;
    if (this.told.has(rowKey))
      for (const field of card.details)
        if (heldIn(field) !== heldIn(fieldNamed(old.details, field.dbname)))
          this.edited.add(`${rowKey} ${field.dbname}`);
    return card;
  }

  /** Enters on a card what the server doesn't know of the one before it. What failed stays, and what passed follows. */
  private enterAgain(old: DetailCard, card: DetailCard): void {
    const { rowKey = '' } = old;
    const act = this.told.get(rowKey);
    const isEntered = (name?: string) =>
      name !== undefined &&
      (isEnteredOn(rowKey, name, act) || (act === undefined && this.edited.has(`${rowKey} ${name}`)));
    const entered = old.details.filter(({ dbname = '' }) => [dbname, typedAs[dbname]].some(isEntered));
    const enter = (fields: CardField[]) => {
      for (const { dbname = '', value, text } of fields) {
        const field = fieldNamed(card.details, dbname);
        if (field) Object.assign(field, { value, text });
      }
    };
    enter(entered);
    const kind = entered.some(({ dbname }) => isInspectionNumber(dbname)) && formulaKind(card);
    if (!kind) return;
    workOutInspection(card.details, 'Recnum', ...kind);
    // The share of the sample that was typed isn't rounded to whole pieces.
    enter(entered.filter(({ dbname }) => dbname === 'QTRate'));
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
}
