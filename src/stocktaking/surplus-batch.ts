/**
 * The batch of a counted line. The books have one of each product that they know; a surplus of it may be booked as
 * another, which leaves and comes back with the surplus.
 */
import type { Field } from '@/shell/page-document';

interface Batches {
  isSurplus: boolean;
  /** What the books have, as it was when the surplus began. */
  books: Field['value'];
  /** What the line last had for a surplus. */
  surplus?: Field['value'];
}

/** By the keys of the rows; on the page of a line, by its field. */
const batches = new Map<unknown, Batches>();

const isOpen = (display: string) => display === 'editable';

/** Notes a line that is seen for the first time, with what the books have. */
export function noteBatch(line: unknown, books: Field['value'], display: string): void {
  if (!batches.has(line)) batches.set(line, { isSurplus: isOpen(display), books: books ?? '' });
}

/** The batch that the books have for a surplus, whatever the line shows; nothing for any other line. */
export function batchInBooks(line: unknown): Field['value'] {
  const known = batches.get(line);
  return known?.isSurplus ? known.books : undefined;
}

/** Shows whether a batch can be entered. With that, the line has the one of its surplus, or else that of the books. */
export function switchBatch(line: unknown, field: Field, display: string): void {
  field.display = display;
  const known = batches.get(line);
  const isSurplus = isOpen(display);
  if (!known || known.isSurplus === isSurplus) return;
  known.isSurplus = isSurplus;
  const value = field.value ?? '';
  if (isSurplus) known.books = value;
  else known.surplus = value;
  field.value = field.text = isSurplus ? (known.surplus ?? value) : known.books;
}
