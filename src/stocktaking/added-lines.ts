/**
 * Products that join a count: scanned ones, and those that were picked from the list of the warehouse. One that is
 * scanned again is counted on; one that is picked again is refused.
 */
import { toRaw } from 'vue';
import { isEncoded, postedText } from '@/document/cells';
import { entrySince, noteChanges } from '@/document/quantity-steps';
import { rowKey } from '@/document/row-key';
import { addCards, createBuilder } from '@/editor/detail-cards';
import { t } from '@/shell/language';
import { isTerminal } from '@/shell/native';
import type { Cell, ColumnHeader } from '@/shell/page-document';
import type { CountCards } from './count-cards';
import { countedField, isCounted, isNumber, numberOf, quantityText, writeCount } from './count-quantities';
import type { StockCount } from './stock-count';
import { batchInBooks } from './surplus-batch';

/** What the server says of a product. */
export type AddedLine = Parameters<PageHooks['ScanfResultAddList']>;

const attributes = ['ProductAttr1', 'ProductAttr2'];

/** What tells products apart in a column. */
function keyOf(column: string, cell: Cell): string {
  const value = postedText(cell);
  if (attributes.includes(column)) return value === '0' ? '' : value;
  const isNone = column !== 'ku' && isEncoded(cell) && (!value || value === '0');
  return isNone ? cell : value;
}

/**
 * The first row that holds the same product in the same batch, unit and place. A line stands for the batch that the books
 * have, whatever its surplus is booked as; where none does, the one that was entered counts.
 */
function findRow(headers: ColumnHeader[], rows: Cell[][], row: Cell[], names: string[]): Cell[] | undefined {
  const columns = headers.flatMap(({ dbname = '' }, place) =>
    names.includes(dbname) ? [{ dbname, place, key: keyOf(dbname, row[place]) }] : [],
  );
  // Without a column that tells them apart, any two products would be the same.
  if (!columns.length) return undefined;
  const isSame = (other: Cell[], batch?: Cell) =>
    columns.every(({ dbname, place, key }) => {
      const cell = (dbname === 'ph' ? batch : undefined) ?? toRaw(other)[place];
      return keyOf(dbname, cell) === key;
    });
  const known = rows.filter(Boolean);
  const inBooks = known.find((other) => isSame(other, batchInBooks(rowKey(other))));
  return inBooks ?? known.find((other) => isSame(other));
}

/** Whoever scans with a terminal sees no other page that would say so. */
function tell(isKnown: boolean): void {
  app.sendMessage('pdplanIsAdd', isKnown);
  if (isTerminal()) ui.toast(`${t(isKnown ? '不可重复添加' : '加入盘点成功')}！`);
}

export function addLine(page: StockCount, line: AddedLine): void {
  const [, , set, keyColumns, , refusesKnown] = line;
  const { details } = page;
  const { list } = details;
  const [cells] = set?.rows ?? [];
  if (!cells || !list) return;
  // Whoever scans may be typing a batch.
  details.writeCards();
  const given = new Map(set.headers.map(({ name }, place) => [name, cells[place] as Cell]));
  const row = list.headers.map(({ dbname = '' }) => given.get(dbname) ?? '');
  const title = given.get('title');
  const quantity = numberOf(given.get('num2'));
  const same = findRow(toRaw(list.headers), toRaw(details.rows), row, keyColumns?.split(',') ?? []);
  const known = same && details.cards[details.position(rowKey(same))];
  if (refusesKnown && known) return tell(true);

  if (known) {
    // A number that was typed since the code was read stands.
    const isTyped = isCounted(known) && entrySince(noteChanges(), rowKey(same));
    if (!isTyped) writeCount(details, known, quantityText(numberOf(countedField(known)?.value) + quantity));
    ui.toast(`${t('加入盘点成功')}！`);
  } else {
    tell(false);
    const builder = createBuilder(page, list) as CountCards;
    builder.isNew = true;
    addCards(page, details, [row], builder);
    // What is picked is still to be counted.
    const counted = !refusesKnown && isNumber(given.get('num2')) ? quantityText(quantity) : '';
    writeCount(details, details.cards[details.cards.length - 1]!, counted);
  }
  if (!refusesKnown) app.sendMessage('refreshScanNum', [quantity, known ? '0' : '1', title]);
  page.refreshDetailList();
}
