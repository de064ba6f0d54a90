/**
 * The batch of a counted line. The books have one of each product that they know; a surplus of it may be booked as
 * another, which leaves and comes back with the surplus.
 */
import type { Field } from '@/shell/page-document';

interface Batches {
  books: Field['value'];
  /** What the line last had for a surplus. */
  surplus?: Field['value'];
}

/** By the keys of the rows; on the page of a line, by its field. */
const batches = new Map<unknown, Batches>();

/** Notes what the books have, once. */
export function noteBatch(line: unknown, books: Field['value']): void {
  if (!batches.has(line)) batches.set(line, { books: books ?? '' });
}

/** The batch that the books have, whatever the line shows; nothing for a product that they don't know. */
export const batchInBooks = (line: unknown): Field['value'] => batches.get(line)?.books;

/** Shows whether a batch can be entered. With that, the line has the one of its surplus, or else that of the books. */
export function switchBatch(line: unknown, field: Field, display: string): void {
  const known = batches.get(line);
  if (known && field.display !== display) {
    const { value } = field;
    const isSurplus = display === 'editable';
    if (!isSurplus) known.surplus = value;
    field.value = field.text = isSurplus ? (known.surplus ?? value) : known.books;
  }
  field.display = display;
}
