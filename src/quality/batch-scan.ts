/**
 * Scanning into an inspection of purchased goods: the order and the task that it is for, and the products. Whatever a
 * code stands for, the server says it in a window message, and the form then fetches its lines.
 */
import type { BillValues } from '@/document/bill-values';
import { eventName } from '@/document/field-callback';
import { completeChanges, completeSoon, isIncomplete, unlessRefused } from '@/document/form-changes';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { REFRESH, refreshValues, valuesToStore } from '@/document/lines-refresh';
import type { EditorScript } from '@/editor/editor-script';
import {
  askAboutCode,
  lostCodeMessage,
  postForChanges,
  postForDocument,
  scanTask,
} from '@/editor/scan-posts';
import { scannedCodes } from '@/editor/scanned-codes';
import { holdTaps, isBusy } from '@/frame/commands';
import { runAndStay, runScript } from '@/frame/reply-steps';
import { addressValue, applicationRoot, setParameter } from '@/shell/addresses';
import { phrase, t } from '@/shell/language';
import type { BillRecord, Field, PageDocument } from '@/shell/page-document';
import { receiveScans } from '@/shell/scanner';
import { currentWindow } from '@/shell/surface';

/** What a code stands for. */
export interface Scanned {
  /** A purchase order, a task, or a product; nothing where the lines have just changed. */
  datatype?: 'cg' | 'zjrw' | 'cp' | '';
  /** The order or the task. */
  id?: string | number;
  /** Its name; with a product, that of the order. */
  cgName?: string;
  /** The orders and tasks that have the product, joined by ",". */
  cgIds?: string | number;
  zjIds?: string | number;
  zjName?: string;
  productID?: string | number;
  /** 1 when the product belongs to neither the order nor the task: the form saves itself with it. */
  type?: string | number;
}

/** What scanning needs of the form. */
interface InspectionForm {
  bill: BillRecord;
  /** The lines as they are posted, with what was entered on their cards. */
  getGroupListView(): string;
  /** Whether the server knows all that was chosen and entered. */
  areLinesTold(): boolean;
  /** The server didn't get them. */
  untellLines(): void;
  /** It begins anew with them. */
  restartLines(): void;
  /** Takes the lines of an answer, and scrolls to a card. */
  takeLines(answer: PageDocument, card?: number): void;
  /** Takes what follows from a choice, by the event that has told the server of it. */
  takeAnswer(answer: PageDocument, event: string): void;
}

declare global {
  interface FormHooks {
    /** Scans whatever the inspection may be for. */
    getIntoScanfPageCaigou?(): void;
    /** Goes on with the products; the server learns first what was entered. */
    getIntoScanfQCPageCaigou?(tellsLines?: boolean): void;
    /** Fetches the lines, and shows the one of a product that was scanned. */
    refreshPageList?(scanned?: Scanned): void;
  }
}

const form = () => window.newApp as unknown as InspectionForm;

/** The pages over the camera say with this message that there is something new. */
const CHANGED = 'caigouscanbill';
/** The form saves itself. */
const SAVE = 'scan-childSaveEventbox';

/** Where the inspection keeps the order and the task: in a field to read and in a hidden one. */
const sources = {
  cg: { title: 'CaiGouTitle', id: 'cgOrd', parameter: 'caigouId', words: '关联采购' },
  zjrw: { title: 'TaskTitle', id: 'TaskID', parameter: 'taskId', words: '关联质检任务' },
};
type Source = keyof typeof sources;
const kinds = Object.keys(sources) as Source[];
const isSource = (kind: string | undefined): kind is Source => kinds.some((one) => one === kind);
const isSourceField = (name: string | undefined) => kinds.some((kind) => sources[kind].title === name);

const headFields = () => fieldsOf(form().bill.groups?.slice(0, 1));
const headField = (name: string) => fieldNamed(headFields(), name);
const set = (field: Field | undefined, value: Field['value'], text = value) =>
  field && Object.assign(field, { value, text });

// The server. Each of these belongs to a task of the scan.

/** The form saves itself with a product that is new to it. What is tapped from now on waits for that. */
function saveWith(scanned: Scanned | undefined): void {
  app.sendMessage(SAVE, scanned);
  app.MessagePoll.TryRecSystemMessage();
}

const formAddress = () => window.getvirurl(currentWindow()?.url);

/** Asks for the lines. With those of the form, the server learns what was entered. */
function askForLines(tellsLines: boolean): Promise<PageDocument> {
  const values = refreshValues().set('childrefreshEventbox', tellsLines ? 1 : 0);
  if (tellsLines) values.set('batchlvf', form().getGroupListView());
  const asked = postForChanges(formAddress(), values, 'Bill', 'init', 'SYSBillFieldCallBack', REFRESH);
  if (tellsLines) asked.catch(() => form().untellLines());
  return asked;
}

const tellLines = () => askForLines(true);

/** Asks within a task of the scan. A save that asks once more when that has ended waits its turn. */
async function askInTask(event: string, ask: () => Promise<void>): Promise<boolean> {
  let hasEnded = false;
  const isAnswered = await completeSoon(event, () => (hasEnded ? scanTask(ask) : ask()));
  hasEnded = true;
  return isAnswered;
}

/** Whether the form is to save itself with a product. */
const isNew = (scanned?: Scanned | null) => String(scanned?.type) === '1';

/** Fetches the lines, and shows the one of a product. Where that belongs to nothing that the form is for, it is taken in. */
async function fetchLines(scanned?: Scanned): Promise<void> {
  const answer = await askForLines(false);
  form().takeLines(answer, cardOf(answer, scanned?.productID));
  if (isNew(scanned)) saveWith(scanned);
}

/** The form isn't saved without them, nor without such a product. */
const linesFor = (scanned?: Scanned) => (isNew(scanned) ? `lines ${scanned!.productID}` : 'lines');

const showLines = (scanned?: Scanned) => askInTask(linesFor(scanned), () => fetchLines(scanned));

/** Two groups stand before the cards: the head, and the list from which they are made. */
const BEFORE_CARDS = 2;

function cardOf({ body }: PageDocument, product: Scanned['productID']): number {
  const list = body?.callback?.newbill?.groups?.[1]?.fields[0]?.listview;
  if (!product || !list) return 0;
  const column = Math.max(0, list.headers.map(({ dbname }) => dbname).lastIndexOf('ProductID'));
  const row = (list.rows ?? []).map((cells) => String(cells[column])).lastIndexOf(String(product));
  return row < 0 ? 0 : row + BEFORE_CARDS;
}

/** Tells the server of another order or task, and shows what that brings: the form isn't saved between the two. */
async function tellSource(field: Field, scanned: Scanned): Promise<void> {
  const event = eventName(field);
  let isTaken = !event;
  await askInTask(event || linesFor(scanned), async () => {
    isTaken ||= await tell(event!);
    if (isTaken) await fetchLines(scanned);
  });
}

/** Whether the server takes a change. It tells the user why not. */
async function tell(event: string): Promise<boolean> {
  const values = Bill.NetVerGetBillCBParams().set('__billbackevent', event);
  const command = ['Bill', 'init', 'SYSBillFieldCallBack', event] as const;
  form().restartLines();
  const answer = await unlessRefused(() => postForChanges(window.getvirurl(''), values, ...command));
  const script = answer?.body?.callback?.scripttext ?? '';
  const isRefused = !answer || script.includes('ui.toast(');
  if (isRefused) runScript(script);
  else form().takeAnswer(answer, event);
  return !isRefused;
}

// What was scanned

/** An order or a task. */
async function takeSource(kind: Source, scanned: Scanned): Promise<void> {
  const field = headField(sources[kind].title);
  set(headField(sources[kind].id), String(scanned.id ?? ''));
  if (field) await tellSource(field, scanned);
}

/** The page on which a field's order or task is picked offers these alone. */
function offer(kind: Source, ids: string): void {
  const { title, parameter } = sources[kind];
  const picker = headField(title)?.autocomplete?.barevent;
  if (ids && picker) picker.callback = setParameter(picker.callback ?? '', parameter, addressValue(ids));
}

/** A product may say what order and task it belongs to. Of several, the user picks one. */
async function takeProduct(scanned: Scanned): Promise<void> {
  const ids = { cg: String(scanned.cgIds ?? ''), zjrw: String(scanned.zjIds ?? '') };
  const names = { cg: scanned.cgName, zjrw: scanned.zjName };
  const single = kinds.filter((kind) => ids[kind] && !ids[kind].includes(','));
  const offerThese = () => kinds.forEach((kind) => offer(kind, ids[kind]));
  offerThese();
  for (const kind of single) {
    set(headField(sources[kind].title), ids[kind], names[kind]);
    set(headField(sources[kind].id), ids[kind]);
  }
  const task = single.includes('zjrw') && headField(sources.zjrw.title);
  await (task ? tellSource(task, scanned) : showLines(scanned));
  // The server may have made the fields anew.
  offerThese();
}

async function take(scanned: Scanned): Promise<void> {
  const { datatype, id, cgName } = scanned;
  if (isSource(datatype)) {
    set(headField(sources[datatype].title), id, cgName);
    await takeSource(datatype, scanned);
  } else if (datatype === 'cp') await takeProduct(scanned);
  else if (!datatype) await showLines(scanned);
}

/** The field whose button has started the scan takes its order or task itself. */
async function handOver(message: string, scanned: Scanned): Promise<void> {
  const { datatype } = scanned;
  const told = isSource(datatype) && takeSource(datatype, scanned);
  app.sendMessage(message, { ...scanned, name: scanned.cgName });
  await told;
}

// The camera

const scanAddress = (page: string) => `${applicationRoot()}sysn/uview/buy/caigouQC/${page}`;

/** Gives what lays the page of a scan over the camera. */
async function openCamera(page: string, values: BillValues, more: object = {}): Promise<() => void> {
  const url = scanAddress(page);
  const document = await postForDocument(url, window.getParams(values));
  return () => window.LoadBillScanfBox({ ...document, url, cbName: CHANGED, ...more });
}

/** Goes on with the products, as the server has them. */
function scanProducts(): Promise<() => void> {
  const values = refreshValues().set('childrefreshEventbox', 1);
  const QTMode = values.get('QTMode') || 0;
  return openCamera('QcDetailListScan.ashx?fromtype=jxzj', values, { QTMode });
}

export function batchScan(): EditorScript {
  /** The message for the field whose button has started the scan. */
  let asking = '';
  /** The lines that the last code has brought are on their way. */
  let fetching: Promise<unknown> | undefined;

  function takeMessage(scanned: Scanned | null): void {
    if (!scanned) return;
    const message = asking;
    asking = '';
    void scanTask(() => (message ? handOver(message, scanned) : take(scanned)));
  }

  /** Starts a scan for a field, or for the whole form. The user is told of a failure on the way. */
  function start(message: string, open: () => Promise<() => void>, areTold = () => true): void {
    if (isBusy()) return;
    asking = message;
    // What got lost comes first: the server would forget or replace what is entered over the camera.
    const begin = async (): Promise<void> => {
      if (isIncomplete() && !(await completeChanges())) return;
      const show = await scanTask(open);
      // Something was entered or chosen meanwhile.
      if (!areTold()) return begin();
      show();
    };
    void holdTaps(begin).catch(console.warn);
  }

  /** A code from the terminal's scanner: the server learns first what was entered. */
  const codes = scannedCodes(async (code) => {
    asking = '';
    // What was entered elsewhere would be replaced.
    if (['lines', REFRESH].some(isIncomplete)) await fetchLines();
    await tellLines();
    const missing = headFields().find(({ dbname, value }) => isSourceField(dbname) && value === '');
    if (missing) return ui.toast(phrase(missing.title, t('不可为空')));
    const { body } = await askAboutCode(scanAddress('QcDetailListScan.ashx?fromtype=pda'), code);
    fetching = undefined;
    runAndStay(body?.callback?.scripttext);
    // The next code goes out with the lines that this one has brought.
    return fetching;
  });

  return {
    hooks: {
      loadScript() {
        receiveScans((code) => window.getResult(code));
        app.addMessageEvent('returnZjData', takeMessage);
        app.addMessageEvent<Scanned | null>(CHANGED, (scanned) =>
          window.refreshPageList?.(scanned ?? undefined),
        );
        // The lines show what has become of a code without an answer.
        app.addMessageEvent<string>(lostCodeMessage(CHANGED), (reply) => app.sendMessage(reply));
      },
      getResult(code) {
        if (!code) return;
        void codes.send(code);
        codes.holdForm();
      },
      refreshPageList: (scanned) =>
        void completeSoon(linesFor(scanned), () => scanTask(() => fetchLines(scanned))),
      getIntoScanfPageCaigou: () => start('', () => openCamera('QcScan.ashx?fromtype=sy', valuesToStore())),
      getIntoZJScanfPage({ datas, scanEvent }) {
        const { title = '' } = datas as Field;
        const kind = kinds.find((kind) => title.includes(t(sources[kind].words))) ?? '';
        start(scanEvent, () => openCamera(`QcScan.ashx?fromtype=${kind}`, valuesToStore()));
      },
      getIntoScanfQCPageCaigou(tellsLines) {
        const open = async () => {
          if (tellsLines) await tellLines();
          return scanProducts();
        };
        start('', open, () => !tellsLines || form().areLinesTold());
      },
    },
    commands: {
      AddScanfItem(scanned?: Scanned | null) {
        if (isNew(scanned)) saveWith({ ...scanned, type: '0' });
        else fetching = showLines(scanned ?? undefined);
      },
      clearLvwForBatchlvf() {},
    },
  };
}
