/** Opens a row of the detail list on a page of its own. The server makes the page; it learns of the row from here. */
import { toRaw } from 'vue';
import type { BillValues } from '@/document/bill-values';
import { cellContent, isEncoded } from '@/document/cells';
import type { DetailList } from '@/document/detail-list';
import type { DetailCard } from '@/document/detail-rows';
import { cellText, rowToEdit } from '@/document/row-requests';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame, opensPage, runsScript } from '@/frame/reply-steps';
import { addressValue, withParameter } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Cell, ColumnHeader, Field, ListView } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import type { EditorPage } from './editor-page';
import { fieldNamed, fieldsOf } from '@/document/form-fields';

declare global {
  interface FormHooks {
    /** Takes over on purchase forms: saves the rows, then calls `toEdit` with the flag set. */
    getIntoMxEditPage?(card: DetailCard, position: number, again?: unknown): void;
    /** The warehouse that goods are moved from. */
    getCk1?(): string;
  }
}

export function editRow(
  page: EditorPage,
  details: DetailList,
  card: DetailCard,
  position: number,
  again?: unknown,
): Promise<void> | void {
  const isPurchase = page.topbar.topbarTitle.includes(t('采购添加'));
  if (isPurchase && window.getIntoMxEditPage && !again) {
    return window.getIntoMxEditPage(card, position, again);
  }
  const { list } = details;
  const live = details.current(card);
  const place = live ? details.place(live) : -1;
  if (!list || !live || place < 0 || isBusy()) return undefined;
  details.writeCards();
  const envelope = window.getParams(rowValues(page, toRaw(list), live, place), 'bill', 'init');
  return runCommand({ url: addressFor(page, isPurchase), envelope, button: {} }, [
    nothingCame,
    () => page.hideDetailInfoBox(),
    runsScript,
    ({ document }) => void Object.assign(document, { rowIndex: place }),
    opensPage,
  ]);
}

/** Fields of a purchase that its lines depend on. */
const purchaseFields = ['fromtype', 'fromid', 'chance', 'sort', 'Date3'];

function addressFor({ bill }: EditorPage, isPurchase: boolean): string {
  const fields = fieldsOf(bill.groups);
  let url = currentWindow()?.url ?? '';
  if (isPurchase) {
    const values: Record<string, Field['value']> = {};
    for (const { dbname = '', value } of fields) if (purchaseFields.includes(dbname)) values[dbname] = value;
    url += `${url.includes('?') ? '' : '?'}&exparames=${addressValue(JSON.stringify(values))}`;
  }
  if (url.includes('stock/Pages/Kuout/MobileKuout.ashx')) {
    for (const { value } of fields.filter(({ dbname }) => dbname === 'company')) {
      url = withParameter(url, `company=${addressValue(value)}`);
    }
  }
  return url;
}

function rowValues(page: EditorPage, list: ListView, { details }: DetailCard, place: number): BillValues {
  const values = rowToEdit(list, place, (header, cell) => {
    const edited = isTakenFromCard(page, header)
      ? details.filter(({ dbname }) => dbname === header.dbname).pop()
      : undefined;
    return edited ? edited.value : cell;
  });

  const fields = fieldsOf(page.bill.groups);
  const store = fields.filter(({ dbname }) => dbname === 'ck').pop();
  if (store) values.set('ck', cellText(store.value));
  const area = waitingArea(fields, place);
  if (isEncoded(area)) values.set('WaitingAreaID', cellContent(area).value);
  if (window.getCk1) values.set('Ck1', window.getCk1());
  page.valuesWithRow().forEach((value, name) => values.set(name, value));
  return values;
}

/** Forms of the warehouse on which the places of goods are chosen on the cards. */
const placingForms = ['directkuin.ashx', 'MobileKuin.ashx', '/KuMoveManage/'];
const STOCK_IN = 'MobileKuinApply.ashx';
const places = ['WareHousePositionID', 'Ck2', 'InWareHousePositionID'];

/** Whether a column is posted as its card holds it; the others are posted with all that their cells carry. */
function isTakenFromCard({ isScanWindow }: EditorPage, { uitype, dbname = '' }: ColumnHeader): boolean {
  const url = currentWindow()?.url ?? '';
  if (uitype === 'linkbox') {
    const forms = isScanWindow ? placingForms : [...placingForms, STOCK_IN];
    return places.includes(dbname) && forms.some((form) => url.includes(form));
  }
  return uitype === 'selectbox';
}

/** The area in which received goods wait. */
function waitingArea(fields: Field[], place: number): Cell {
  const list = fieldNamed(fields, 'shouhuolist')?.listview;
  const column = list?.headers.findIndex(({ dbname }) => dbname === 'WaitingAreaID') ?? -1;
  return list?.rows[place]?.[column];
}
