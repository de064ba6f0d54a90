/** The rows behind cards. */
import type { ListCard } from './card';

/** The cell of a card's row in a column, which is named by its `id` or its `dbname`. */
export function cardCell({ sourceData: { cols, row } }: ListCard, column: string): unknown {
  return row[cols.findIndex(({ id, dbname }) => id === column || dbname === column)];
}

type Column = { dbname?: unknown };

/** A row as a record from the names of its columns to its cells. */
export function rowRecord(columns: readonly Column[], row: readonly unknown[]): Record<string, unknown> {
  const record: Record<string, unknown> = {};
  columns.forEach(({ dbname }, place) => (record[String(dbname)] = row[place]));
  return record;
}

/** All cards of a list, those inside other cards too. */
export const allCards = (cards: readonly ListCard[]): ListCard[] =>
  cards.flatMap((card) => [card, ...allCards(card.childs ?? [])]);
