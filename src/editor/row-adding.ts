/**
 * Adds rows to the detail list. They are picked on pages of their own: lists of products, of parts, of invoices. What
 * was picked comes as a window message; the server then makes the rows of it.
 */
import { AxiosError } from 'axios';
import { toRaw } from 'vue';
import { claimAddress } from '@/document/claim-address';
import { undoesEntries } from '@/document/entered-since';
import { completeChange, forgetChange, isIncomplete } from '@/document/form-changes';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { refreshEnvelope, valuesToStore } from '@/document/lines-refresh';
import { noteRows } from '@/document/quantity-steps';
import { fromRoot } from '@/fields/link-address';
import { holdTaps, isBusy, type ReplyStep, runCommand } from '@/frame/commands';
import { nothingCame, runScript } from '@/frame/reply-steps';
import { addressValue, storedHostUrl, withParameter } from '@/shell/addresses';
import { postAndAsk, postWithoutAsking } from '@/shell/consent';
import { agrees } from '@/shell/dialogs';
import { t } from '@/shell/language';
import type { Carried, Cell, Field, PageDocument, ToolButton } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { Answers } from './answers';
import type { EditorPage } from './editor-page';
import { LinesBefore } from './lines-before';
import { scanTask, unasked } from './scan-posts';

/** What a button for adding says of itself. */
export type AddRecord = (ToolButton | Field) & {
  /** The rows that the list leaves out. */
  NotExis?: unknown;
};

declare global {
  interface FormHooks {
    /** Opens a page of its own in place of the list of products. */
    getIntoSdAdd?(): void;
    /** Takes buttons over that name a page to pick on. */
    addProductBtns?(record: AddRecord): void;
    /** Takes adding by hand over. Its presence also has main fields follow from what was picked. */
    addProductDetails?(record?: AddRecord): void;
    /** Looked for: what the server answers before the list of products opens is run. */
    SetTotalNum?: unknown;
    scanAddProductDetails?(): void;
    /** Takes over what was picked from a list. */
    productListViewRowAdd?(rows: unknown): void;
    /** May change an answer before its rows are shown. */
    checkChangeNum?(answer: PageDocument): void;
    /** Looked for: the script that comes with new rows is run when they are shown. */
    UpdateListData?: unknown;
    /** Totals that the list of products is opened with. */
    mxTotalNum?: unknown;
    mxTotalCount?: unknown;
  }
}

const PICKED = 'sd-select-product';

// What was picked

export function listenForRows(page: EditorPage, name?: string): void {
  page.cbName = name || `linkEvent_product_${Math.floor(Math.random() * 1000001)}`;
  app.addMessageEvent(page.cbName, (data) =>
    addRows(data, { prepare: (answer) => window.checkChangeNum?.(answer) }),
  );
  app.addMessageEvent<{ sourceData?: { row?: Cell[] } } | null>(`${page.cbName}bj`, (card) => {
    if (card?.sourceData?.row) appendRows(page, [card.sourceData.row]);
  });
}

/** Rows that come complete. */
export function appendRows(page: EditorPage, rows: Cell[][]): void {
  page.details.writeCards();
  page.details.append(rows);
  window.dealListview?.(page, page.bill.groups ?? []);
}

interface Taking {
  prepare?(answer: PageDocument): void;
  /** The form whose other fields follow from what was picked, too. */
  form?: EditorPage;
  /** What is posted with the form, where that isn't what was picked. */
  values?: Record<string, unknown>;
}

/** How many times something was picked: each pick counts, also while others are on their way. */
let picks = 0;

/**
 * Has the server make rows of what was picked. The form isn't saved before they are there; and when they can't be had,
 * the user says whether to go on without them.
 */
export async function bringRows(ask: () => Promise<void>): Promise<void> {
  const pick = `${PICKED} ${(picks += 1)}`;
  const askForRows = noteRows();
  const bring = () => scanTask(() => askForRows(ask));
  let outcome = await completeChange(pick, bring);
  while (outcome === 'lost') {
    const isWanted = await agrees(t('明细没有添加成功，是否重试？'));
    // Saving the form has fetched them meanwhile.
    if (!isIncomplete(pick)) return;
    if (!isWanted) break;
    outcome = await completeChange(pick, bring);
  }
  forgetChange(pick);
}

/** Posts what the server makes rows of. Fails for good where it refuses, which the user has read by then. */
export async function postForRows(...request: Parameters<typeof postAndAsk>): Promise<PageDocument> {
  const answer = await postAndAsk(...request);
  // A script in its place has been carried out.
  if (answer === undefined) throw new Error('The server has refused');
  return typeof answer === 'object' ? answer : noRowsCame();
}

/** Nobody knows what the server has done: it has to be asked again. */
export function noRowsCame(): never {
  throw new AxiosError('No rows have come', AxiosError.ERR_BAD_RESPONSE);
}

const addRows = (data: unknown, taking: Taking) => bringRows(() => fetchRows(data, taking));

async function fetchRows(data: unknown, taking: Taking): Promise<void> {
  const before = new LinesBefore();
  const values = Bill.NetVerGetBillCBParams();
  if (data) values.set('addData', data);
  for (const name of Object.keys(taking.values ?? {})) values.set(name, taking.values![name]);
  const answer = await postForRows(pageUrl(), refreshEnvelope(values), unasked);
  // Whatever came in place of the rows, the lines of the form stay as they are.
  const callback = answer.body?.callback ?? noRowsCame();
  const { form, prepare } = taking;
  // Taken into the whole form, it would undo what the user has entered meanwhile.
  if (form && undoesEntries(callback, values)) return fetchRows(data, taking);
  prepare?.(answer);
  form?.updateBillDatasToDatas(answer);
  before.update(callback.newbill?.groups ?? [], callback);
  if (window.UpdateListData && !taking.values) runScript(callback.scripttext);
}

/** Lines were changed on a page of their own; other fields of the form follow from them. */
export const takeChangedLines = (page: EditorPage, lines: unknown) => addRows(lines, { form: page });

/** Takes lines that another page has put together. For `bringRows`. */
export const fetchLines = (values: Record<string, unknown>) => fetchRows(undefined, { values });

const pageUrl = () => window.getvirurl(currentWindow()?.url);

// Pages to pick on

interface Picker {
  url: string;
  envelope: string;
  /** The name on which the page answers, as its address has it. */
  answers?: string;
  /** What is done with the document before it is shown. */
  prepare?: ReplyStep;
}

export function openPicker({ url, envelope, answers, prepare }: Picker): Promise<void> | void {
  if (isBusy()) return undefined;
  return runCommand({ url, envelope, button: {} }, [
    nothingCame,
    (reply) => prepare?.(reply),
    async ({ answer }) => {
      await ui.CQVMLPageHandle(answer, answers ? withParameter(url, answers) : url);
    },
  ]);
}

const PRODUCTS = '/mobilephone/salesManage/product/billlist.asp';

const formEnvelope = () => window.getParams(Bill.NetVerGetBillCBParams());

/** The address of the list of products, for a kind of document. Parameters without a value stay out. */
const productsFor = (fromtype: string, query: Record<string, unknown>) =>
  Object.keys(query)
    .filter((name) => query[name] !== undefined)
    .reduce(
      (url, name) => `${url}&${name}=${addressValue(query[name])}`,
      `${storedHostUrl()}${PRODUCTS}?fromtype=${addressValue(fromtype)}`,
    );

export function openProducts(page: EditorPage): Promise<void> | void {
  if (window.getIntoSdAdd) return window.getIntoSdAdd();
  return openProductList(page, (value) => ({
    specialCompany: value('specialCompany') ?? '0',
    companyFromType: value('companyFromType') ?? '0',
    TotalNum: window.mxTotalNum || undefined,
    TotalCount: window.mxTotalCount || undefined,
  }));
}

/** Opens the list of products for a form; some tell it more than whom the form is for. */
export function openProductList(
  page: EditorPage,
  more?: (value: (name: string) => unknown) => Record<string, unknown>,
): Promise<void> | void {
  const values = new Map<string | undefined, unknown>();
  app.getPostDatas((name, value) => values.set(name, value), 'post');
  const value = (name: string) => values.get(name);
  const url = productsFor(page.fromtype || 'contractbill', {
    company: value('company') ?? value('Company') ?? '',
    invoiceType: value('invoiceType') ?? '',
    ...more?.(value),
  });
  const envelope = window.getParams(Bill.NetVerGetBillListCBParams());
  return openPicker({ url, envelope, answers: `selectProCb=${page.cbName}` });
}

export function addByHand(page: EditorPage, record?: AddRecord): Promise<void> | void {
  if (window.dealBxData) return openClaimList(page, 'ListAdd.ashx', 'Bill');
  if (record?.url) return window.addProductBtns ? window.addProductBtns(record) : page.sdSelect(record);
  if (window.addProductDetails) return window.addProductDetails(record);
  return refreshFirst(page);
}

/** The list of products works on the rows that the server knows, so it learns them first. */
async function refreshFirst(page: EditorPage): Promise<void> {
  if (isBusy()) return;
  const answer = await holdTaps(() =>
    // The user has been told of a failure by then.
    scanTask(() => postWithoutAsking(pageUrl(), refreshEnvelope(valuesToStore()))).catch(() => undefined),
  );
  if (!answer) return;
  if (window.SetTotalNum) runScript(answer.body?.callback?.scripttext);
  await page.toAddProduct();
}

/** The lines of a claim for expenses are chosen from a list, or come from invoices. */
function openClaimList(
  { bill, editCbName }: EditorPage,
  list: Parameters<typeof claimAddress>[0],
  model: string,
): Promise<void> | void {
  return openPicker({
    url: claimAddress(list, bill.ord),
    envelope: window.getParams(Bill.NetVerGetBillCBParams(), model, 'init'),
    prepare({ script, document }) {
      runScript(script);
      Object.assign(document, { editCbName });
    },
  });
}

export const openInvoices = (page: EditorPage) => openClaimList(page, 'InvoiceSelect.ashx', 'report');

/** What a form posts that means nothing to the page that is opened. */
const ownValues = ['title', '__billuiinfo', '__uilayout'];

let selection: Answers | undefined;

/** A page that the server names for a button. */
export function openSelection(page: EditorPage, record: AddRecord): Promise<void> | void {
  const answers = (selection ??= new Answers(PICKED));
  answers.expect();
  app.addMessageEvent(PICKED, (rows) => {
    if (!answers.areMine) return undefined;
    if (window.productListViewRowAdd) return window.productListViewRowAdd(rows);
    return void addRows(rows, { form: window.addProductDetails && page });
  });
  const { url = '', NotExis } = record;
  const values = Bill.NetVerGetBillCBParams();
  const params: Carried = {};
  for (const [name, value] of values) if (!ownValues.includes(name)) params[name] = value;
  return openPicker({
    url: url.includes('../../') ? window.getvirurl(url) : fromRoot(url),
    envelope: window.getParams(values),
    answers: window.addProductBtns && `selectProCb=${PICKED}`,
    prepare: ({ document }) => void Object.assign(document, { upPageParams: params }, NotExis && { NotExis }),
  });
}

export function addByScan(page: EditorPage): Promise<void> | void {
  if (window.dealBxData) return page.invoiceAdd();
  if (window.scanAddProductDetails) return window.scanAddProductDetails();
  return window.getIntoScanfPage(toRaw(page.qvml));
}

/** Returned goods come from the contracts of a customer. */
export function openContracts({ bill, cbName }: EditorPage): Promise<void> | void {
  const fields = fieldsOf(bill.groups);
  const seller = fieldNamed(fields, 'salediv')?.children;
  const company = fieldNamed(fields, 'Company')?.value ?? '';
  const bz = fieldNamed(fields, 'bz')?.value ?? '';
  const htcateid = fieldNamed(seller, 'cateid')?.value ?? '';
  const needsSeller = String(fieldNamed(seller, 'selecttype')?.value) === '1';
  if (!company) return ui.toast(t('请选择客户！'));
  if (!bz) return ui.toast(t('请选择币种！'));
  if (needsSeller && (!htcateid || String(htcateid) === '0')) return ui.toast(t('请选择销售人员！'));
  return openPicker({
    url: productsFor('ContractthBill', { flag: 1, company, htcateid, bz }),
    envelope: formEnvelope(),
    answers: `selectProCb=${cbName}`,
  });
}

export function openParts({ bill, cbName }: EditorPage): Promise<void> | void {
  const equipment = fieldNamed(fieldsOf(bill.groups), 'equipmentId')?.value;
  return openPicker({
    url: window.getvirurl(`../appEquipment/structure?id=${addressValue(equipment)}`),
    envelope: formEnvelope(),
    answers: `selectBjCb=${cbName}bj`,
  });
}
