/** The trace of products: the documents that a product has been through, found by its name or by a scanned code. */
import type { CardItem } from '@/cards/card';
import type { Step } from '@/cards/card-rules';
import {
  amount,
  furtherStatus,
  line,
  ownLink,
  rowButtons,
  title,
  unless,
  withoutMarkup,
  withUnit,
  withZero,
} from '@/cards/card-steps';
import { cardsBy, type ListAnswer } from '@/cards/list-script';
import { requestRowButton } from '@/cards/row-buttons';
import { textOf } from '@/cards/row-cards';
import { runScript } from '@/frame/reply-steps';
import { askInstead, fillRows } from '@/list/list-data';
import type { ListPage } from '@/list/list-page';
import { applicationRoot } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import { parseJson } from '@/shell/json';
import type { ListView, PageDocument } from '@/shell/page-document';
import type { Consent } from '@/shell/questions';
import { tidyDocument } from '@/shell/tidy-document';

// Cards

/** A text with markup is replaced by that of the fourteenth cell, whatever the column. */
const START_TEXT = 13;

/** The button that starts the trace of a row. */
const startButton: Step = (placing) => {
  const { card, item } = placing;
  if (String(item.text).includes('</')) {
    Object.assign(item, { type: 'html', text: textOf(card.sourceData.row[START_TEXT]) });
    withoutMarkup(placing);
    item.text = String(item.text).trim();
  }
  item.text ||= item.caption;
  return item.text ? card.buttons.push(item) > 0 : true;
};

const start = ['url', 'kszs'];

const makeCards = cardsBy([
  [{ column: start, when: ({ item }) => String(item.text).includes('button:') }, rowButtons('Id')],
  [{ column: start }, ownLink, startButton],
  [{}, withZero],
  [{ column: ['Title', 'title', 'date', 'FromtypeName'] }, unless('hidden'), title],
  [{ column: ['ApprovalStatus', 'Status'] }, furtherStatus],
  [{}, ownLink, amount, withUnit, unless('hidden'), line],
]);

/** The list that the cards were made of: the page's own, or that of a scanned product. */
let shown: ListView | undefined;

export function showTrace(answer: ListAnswer, page: ListPage): void {
  page.searchData.canScan = true;
  if ('rows' in answer && answer.rows) shown = answer;
  void makeCards(answer, page);
}

export const postButton = (page: ListPage, button: CardItem, consent?: Consent): Promise<void> =>
  requestRowButton(page, button, { list: shown, consent });

// Scanning

const FOLDER = 'sysn/view/sales/product/';
const SCAN = 'sys.global.pagescanfcallback';

const layout = {
  minwidth: 0,
  title: '扫一扫',
  maxspan: 3,
  colswidth: '',
  hideonegroupbar: false,
  cmdbuttonalign: 'billtop',
  logcanlink: 'yes',
  pagescanfopened: true,
};

/** Scans a product with the camera, and shows where it has been. */
export async function scanProduct(page: ListPage): Promise<void> {
  const url = `${applicationRoot()}${FOLDER}ProductLifeCycleMobileScanf.ashx`;
  if (!url.includes('http')) return;
  // The user has been told of a failure by then.
  const document = await postWithoutAsking<PageDocument>(url, window.getParams(null, 'report', 'init')).catch(
    () => undefined,
  );
  if (!document?.body?.bill) return;
  Object.assign(document.body.bill, { hasManualInput: '0' });
  window.LoadBillScanfBox(document, (code) => void traceCode(page, code));
}

async function traceCode(page: ListPage, code: string): Promise<void> {
  if (!code) return;
  try {
    await askInstead(fetchTrace(page, code), (list) => {
      showTrace(list, page);
      // The list itself may have failed to come.
      if (list.rows) page.loadState = 'there';
    });
  } catch (failure) {
    // The list stays as it was.
    console.warn(failure);
  }
}

const DECLARED = 'var __js_v_vr1=';

/** Fails when the server has something else to say than a list. */
async function fetchTrace({ groups, groupIndex, qvml }: ListPage, code: string): Promise<ListView> {
  const tab = groups[groupIndex]?.url;
  const url = tab ? applicationRoot() + FOLDER + tab : (qvml.url ?? '');
  const values = {
    __srcdbname: 'sys_global_pages',
    __currcodetext: code,
    __cmdtag: '__sys_global_pagescanfcallback',
    __uilayout: '[]',
    __msgid: SCAN,
    __billuiinfo: JSON.stringify(layout),
  };
  const envelope = window.getParams(values, 'Bill', 'init', SCAN);
  const answer = await postWithoutAsking<PageDocument>(url, envelope, { unguarded: true });
  const script = answer?.body?.callback?.scripttext ?? '';
  const [, declared] = script.split(DECLARED);
  const list = parseJson<ListView>(declared?.replace(/;\s*$/, ''));
  if (list) {
    tidyDocument(list);
    fillRows(list);
    return list;
  }
  runScript(script);
  throw new Error('No list has come');
}
