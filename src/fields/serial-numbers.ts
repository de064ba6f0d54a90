/** Serial numbers are put together on pages of their own, which answer with them joined by ",". */
import { toRaw } from 'vue';
import { listOfField } from '@/document/detail-list';
import { refreshEnvelope } from '@/document/lines-refresh';
import { clone } from '@/shell/clone';
import { postWithoutAsking } from '@/shell/consent';
import { t } from '@/shell/language';
import { openPage } from '@/shell/open-page';
import type { BillRecord, Field, PageDocument } from '@/shell/page-document';
import { currentWindow, windowDocument } from '@/shell/surface';
import { formField, formTitle } from './form';
import { afterPrefix, fillFromBill, fillFromRow } from './link-address';
import { answerName, requestPage } from './picker';
import { awaitMessage } from './present-fields';
import type { TextControl } from './text-control';

type Value = Field['value'];

/** What such a page is told, as a member of the bill that it opens with. */
export interface SerialData {
  /** The numbers that the field holds already. */
  value: Value;
  /** How many there may be. */
  num: Value;
  /** The window message for the answer. */
  cbName: string;
  /** Whether there have to be so many. */
  isCheck: boolean;
  /** On stocktakings: 1 for a surplus, -1 for a shortage, 0 for neither. */
  pandianSatus?: 1 | 0 | -1 | '';
  /** The numbers that were there before may be deleted. */
  isEdit?: boolean;
}

export type SerialBill = BillRecord & { serialData?: SerialData };

declare global {
  interface PageRoot {
    /** A stocktaking goes on after it was saved for later. */
    isEdit?: boolean;
    /** How many more, or fewer, were counted of the page's only line. */
    countedDifference?: Value;
    /** A count is planned: nothing is known of differences yet. */
    isCountPlan?: boolean;
  }
}

const cardOf = ({ datas, place }: TextControl) =>
  listOfField(window.newApp ?? {}, datas, place.index).cards[place.index ?? -1];

/** Opens a page on which a part of a form is put together. It gets a copy of a document, with what it has to know. */
export function openPartPage(path: string, document: PageDocument, told: object, extras?: object): void {
  const qvml = clone(toRaw(document));
  qvml.body.bill = Object.assign(qvml.body.bill ?? {}, told);
  const page = { lmsrlTop: false, lMenuData: null, qvmodel: 'home', isback: 1, qvaction: '' };
  const url = windowDocument()?.url;
  openPage(path, { id: 'h_', extras: { ...page, qvml, url, ...extras } });
}

export const openSerialPage = (
  name: 'serial' | 'pandian-serial',
  document: PageDocument,
  serialData: SerialData,
  extras?: object,
): void => openPartPage(`view/quality-bill-result-edit-${name}`, document, { serialData }, extras);

/** The serial page of a card is asked for the row's stock, that of a form for the form's. */
function serialAddress({ datas, place }: TextControl): string {
  const template = afterPrefix(datas.autocomplete?.barevent?.callback ?? '');
  if (!template) return '';
  if (place.index === undefined) return window.getvirurl(fillFromBill(template));
  const url = window.getvirurl(fillFromRow(template, place.index));
  const isScanned = listOfField(window.newApp ?? {}, datas, place.index).field.dbname === 'Scanflist';
  return isScanned && !url.includes('isScanflist') ? `${url}&isScanflist=1` : url;
}

/** From stock, as many as the quantity says. */
export async function chooseSerialNumbers(field: TextControl): Promise<void> {
  const xlhUrl = serialAddress(field);
  if (!xlhUrl) return;
  const cbName = answerName('xlh_');
  awaitMessage(field, cbName, takeSerialNumbers);
  const onCard = cardOf(field)?.infos.pNum;
  const quantity = onCard?.dbname ? onCard : formField('num1');
  const serialData = {
    value: field.datas.value,
    num: quantity?.value ?? 0,
    cbName,
    isCheck: Boolean(quantity),
  };
  const envelope = window.getParams(Bill.NetVerGetBillCBParams(), 'bill', 'init');
  const document = await requestPage(xlhUrl, envelope);
  if (document) openSerialPage('serial', document, serialData, { xlhUrl });
}

function takeSerialNumbers(field: TextControl, numbers: string): void {
  const { datas, place } = field;
  field.set(numbers);
  field.noteEntry();
  if (['直接出库', '出库确认'].some((form) => formTitle().includes(t(form)))) {
    const envelope = refreshEnvelope(Bill.NetVerGetBillCBParams());
    postWithoutAsking(currentWindow()?.url ?? '', envelope, { unguarded: true }).catch(() => {});
  }
  field.emit('inputtextchange', datas, place.index);
}

/** How many more, or fewer, were counted than there should be. */
function countedDifference(field: TextControl): Value {
  const { newApp: page } = window;
  if (page && 'countedDifference' in page) return page.countedDifference;
  return cardOf(field)?.infos.pInfos.find(({ title }) => title === t('盈亏数量'))?.value;
}

/** On stocktakings: those that are there beyond what should be. */
export function enterSurplus(field: TextControl): void {
  const { datas } = field;
  const num = countedDifference(field);
  const status = num === undefined ? '' : (Math.sign(Number(num)) as 1 | 0 | -1);
  if (!window.newApp?.isCountPlan && status !== 1) return ui.toast(t('无需录入序列号！'));
  const cbName = answerName('xlh_');
  awaitMessage(field, cbName, (field, numbers: string) => {
    field.set(numbers);
    field.emit('inputtextend', field.datas, field.place.index, field.place.rowindex);
  });
  const document = window.newApp?.qvml ?? windowDocument();
  if (!document) return undefined;
  return openSerialPage('pandian-serial', document, {
    value: datas.value || datas.text,
    num: num ?? 0,
    cbName,
    isCheck: true,
    pandianSatus: status,
    isEdit: window.newApp?.isEdit,
  });
}
