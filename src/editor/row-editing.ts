/** Opens a row of the detail list on a page of its own. The server makes the page; it learns of the row from here. */
import { toRaw } from 'vue';
import type { BillValues } from '@/document/bill-values';
import type { DetailList } from '@/document/detail-list';
import type { DetailCard } from '@/document/detail-rows';
import { fieldsOf, lastNamed } from '@/document/form-fields';
import { cellText, rowToEdit } from '@/document/row-requests';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame, opensPage, runsScript } from '@/frame/reply-steps';
import type { ListView } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import type { EditorPage } from './editor-page';

declare global {
  interface FormHooks {
    /** The warehouse that goods are moved from; nothing where the form doesn't say so. */
    getCk1?(): string | undefined;
  }
}

export function editRow(page: EditorPage, details: DetailList, card: DetailCard): Promise<void> | void {
  const { list } = details;
  const live = details.current(card);
  const place = live ? details.place(live) : -1;
  if (!list || !live || place < 0 || isBusy()) return undefined;
  details.writeCards();
  if (details === page.details) page.noteOpened(place);
  const envelope = window.getParams(rowValues(page, toRaw(list), live, place), 'bill', 'init');
  return runCommand({ url: page.lineAddress(currentWindow()?.url ?? ''), envelope, button: {} }, [
    nothingCame,
    () => page.hideDetailInfoBox(),
    runsScript,
    ({ document }) => void Object.assign(document, { rowIndex: place }),
    opensPage,
  ]);
}

function rowValues(page: EditorPage, list: ListView, { details }: DetailCard, place: number): BillValues {
  const values = rowToEdit(list, place, (header, cell) => {
    const edited = page.takesFromCard(header) ? lastNamed(details, header.dbname) : undefined;
    return edited ? edited.value : cell;
  });

  const store = lastNamed(fieldsOf(page.bill.groups), 'ck');
  if (store) values.set('ck', cellText(store.value));
  const source = window.getCk1?.();
  if (source !== undefined) values.set('Ck1', source);
  page.valuesWithRow(place).forEach((value, name) => values.set(name, value));
  return values;
}
