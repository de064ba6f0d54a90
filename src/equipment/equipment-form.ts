/** Forms of the equipment server, whose lines change on the phone alone until the form is saved. */
import { listOfField, shownList } from '@/document/detail-list';
import { form } from '@/editor/editor-script';
import type { Field } from '@/shell/page-document';

/** Takes a line away, without a question. */
export function removeLine(_card: unknown, position: number): void {
  const list = shownList(form());
  const card = list.rawCards()[position];
  if (card) list.remove([card]);
}

/** What is entered on a card stands in its row at once, in each column of that name. */
export function keepEntry(field?: Field, position = -1): void {
  if (!field?.dbname) return;
  const list = listOfField(form(), field, position);
  const card = list.cards[position];
  if (!card) return;
  for (const cell of [card.infos.pNum, ...card.details]) {
    if (cell.dbname === field.dbname) cell.value = field.value;
  }
  list.list?.headers.forEach(({ dbname, index }, place) => {
    if (dbname === field.dbname) list.set(card, index ?? place, field.value);
  });
}
