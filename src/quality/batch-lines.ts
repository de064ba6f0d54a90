/**
 * The products of an inspection: their rows and cards, as the server knows them and as they stand here. The rows come
 * anew with nearly every answer, and mostly as they were.
 */
import { toRaw } from 'vue';
import { plainCell, postsAs } from '@/document/cells';
import type { DetailList } from '@/document/detail-list';
import type { DetailCard } from '@/document/detail-rows';
import { rowKey } from '@/document/row-key';
import { keepState } from '@/editor/kept-fields';
import type { Cell, ListView } from '@/shell/page-document';
import { asWritten, batchCard } from './batch-cards';

/** What a row says. Servers write numbers with decimals or without, and shares with more than the page has. */
const textOf = ({ headers }: ListView, row: readonly Cell[]) =>
  JSON.stringify(row.map((cell, at) => plain(asWritten(headers[at] ?? {}, plainCell(cell)))));
const plain = (value: unknown) => {
  const text = String(value ?? '');
  return text && !Number.isNaN(Number(text)) ? Number(text) : text;
};

export class BatchLines {
  /** What the server knows of each row, as far as this page can tell. */
  private known = new Map<DetailCard, string>();
  /** The same before it was told last. */
  private before = this.known;
  private columns = '';

  /** Shows the rows. A card whose row says nothing new holds what was entered since. */
  show(details: DetailList): void {
    const list = toRaw(details.list) as ListView;
    // With other columns, the numbers mean something else.
    const columns = JSON.stringify([list.headers, list.showmaps]);
    const before = columns === this.columns ? details.rawCards() : [];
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
        known.set(card, text);
        made.push(card);
      }
    });
    keepState(before, made);
    this.known = known;
    details.show([...known.keys()]);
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
