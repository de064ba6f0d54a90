/** What the server is asked while work on an order is reported, and what becomes of its answers. */
import { toRaw } from 'vue';
import { type BillValues, nameOf } from '@/document/bill-values';
import { placeOf as columnOf } from '@/document/detail-rows';
import { cellNamed, type FieldCard, showCell } from '@/document/field-cards';
import { eventName } from '@/document/field-callback';
import { heldBy } from '@/document/form-fields';
import { listViewText } from '@/document/list-view-text';
import { CELL_UPDATE } from '@/document/questions';
import { rowKey } from '@/document/row-key';
import { isEmpty, isSet } from '@/document/values';
import type { Choice } from '@/editor/field-answers';
import { postForDocument, unasked } from '@/editor/scan-posts';
import { formerValue } from '@/fields/former-values';
import { runScript } from '@/frame/reply-steps';
import { withParameter } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Cell, Field, PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { OrderReport } from './order-report';
import { showNotice } from './outcomes';
import type { TakeAnswer } from './rows-form';
import { aboutCell, choiceInCell, isOrder, isProcess, processChoice, returnedBy } from './report-choices';
import {
  defaultsFirst,
  eventValues,
  layoutValues,
  reportValues,
  scanEnvelope,
  textsFirst,
  withLayout,
} from './report-values';

/** What the scripts of answers call that concerns the rows. */
const AGAIN = 'window.wpChooseCallback';
const REPLACE = 'window.AddConfirm2';
const RESTORE = 'window.recoveryWFPAID';

const scriptOf = ({ body }: PageDocument) => body.callback?.scripttext ?? '';
const calls = (script: string, ...names: string[]) => names.some((name) => script.includes(name));

const CALL = 'callctrl';

interface RowQuestion {
  /** Of several questions of one kind, the last counts. */
  kind: string;
  /** The card that it is about. Nothing is asked once that has gone. */
  card?: FieldCard;
  choice?: Choice;
  isScan?: boolean;
  /** The command for the form; questions about a single cell have none. */
  text?: string;
  values(): BillValues;
  /** What is posted beside the values of the form, or in their place. */
  adds?(): Record<string, unknown>;
}

function ask(
  page: OrderReport,
  { kind, card, choice, isScan, text, values, adds = () => ({}) }: RowQuestion,
  take: TakeAnswer = (answer) => page.loadRefreshData(answer),
): Promise<void> {
  const complete = (posted: BillValues) => {
    const added = adds();
    for (const name of Object.keys(added)) posted.set(name, added[name]);
  };
  const question = { event: kind, choice, isScan, values, complete };
  const isNeeded = () => !card || page.placeOf(card) >= 0;
  if (text === undefined) return page.ask(question, take, isNeeded);
  return page.ask({ ...question, command: ['Bill', 'init', 'SYSBillFieldCallBack', text] }, take, isNeeded);
}

/** A field of a row: its latest change counts. */
const rowEvent = (page: OrderReport, card: FieldCard, { dbname }: Field) =>
  `${rowKey(page.rowOf(card) ?? [])} ${dbname}`;

/** The card of a field, wherever that stands; nothing once other rows have come. */
const cardWith = (page: OrderReport, field: Field): FieldCard | undefined =>
  page.billList.find((card) => card.some((cell) => toRaw(cell) === toRaw(field)));

// Choices

/** Like the event of the field: by that, it knows whether its choice was answered, or has to be told once more. */
const choiceKind = (src: Field) => eventName(src) ?? src.dbname ?? '';

/** A choice in the form, or in the row at a position. */
export type RowChoice = Choice & { position?: number };

export function takeChoice(page: OrderReport, choice: RowChoice): Promise<void> | void {
  const { src, position } = choice;
  if (!src) return undefined;
  const card = cardWith(page, src) ?? page.billList[position ?? -1];
  if (src.dbname === 'WFPAID' && isTaken(page, src, card)) {
    const { val = '', text = '' } = page.oldWfpaid;
    Object.assign(src, { value: val, text });
    return ui.toast(t('该工序已经选择'));
  }
  const returned = returnedBy(choice);
  const order = page.orderField;
  if (order && returned.has('workassignId')) order.value = returned.get('workassignId') as Field['value'];
  if (isOrder(src)) takeOrder(page, src);

  const event = eventName(src) ?? '';
  const kind = card ? rowEvent(page, card, src) : choiceKind(src);
  const { text, adds } = questionAfter(page, src, card);
  /** The tools of a row were for the process before. Those for the new one may come with it. */
  const leaveTools = () => card && isProcess(src) && page.setTools(card);
  const take = (agreed: PageDocument) =>
    isOrder(src) ? page.loadWork(agreed) : page.loadRefreshData(agreed);
  const values = () => {
    // The server still has to judge the choice. What is empty on a card may be known to its row.
    page.writeRows((cell) => toRaw(cell) === toRaw(src) || isEmpty(cell.value));
    const held = withLayout(text ?? event, reportValues({ order: textsFirst }));
    for (const [name, value] of returned) if (held.has(name)) held.set(name, value);
    return held;
  };
  return ask(page, { kind, card, choice, text, values, adds }, (answer) => {
    const script = scriptOf(answer);
    if (calls(script, AGAIN)) {
      // The server has agreed to the choice, and wants the form with it.
      showNotice(script);
      const form = () => wholeForm(page, event);
      const chosen = () => ({
        ...processChoice(src, placeOf(page, card)),
        [nameOf(page.listField!)]: rowsWithoutTools(page, page.rowOf(card)),
      });
      void ask(page, { kind: `${kind} again`, card, choice, values: form, adds: chosen }, (agreed) => {
        leaveTools();
        take(agreed);
      });
      return 'goes on';
    }
    if (!calls(script, REPLACE, RESTORE)) leaveTools();
    if (calls(script, REPLACE, CELL_UPDATE, RESTORE)) {
      runScript(script);
      if (card && calls(script, CELL_UPDATE)) page.dealNewData(page.lvw!, page.billList.indexOf(card));
    } else {
      showNotice(script);
      take(answer);
    }
    return undefined;
  });
}

/** The field may hold the order as the server calls it. Chosen once more, it goes on doing so: nothing has changed. */
function takeOrder(page: OrderReport, src: Field): void {
  const former = formerValue(src);
  const isSame = String(src.value) === String(page.WAID) && src.text === former?.text;
  page.WAID = src.value || 0;
  if (isSame) Object.assign(src, former);
}

/** What is posted of a choice: that of an order or a process concerns the form, any other one its cell. */
function questionAfter(page: OrderReport, src: Field, card?: FieldCard): Pick<RowQuestion, 'text' | 'adds'> {
  if (isOrder(src)) return { text: eventName(src) ?? '' };
  if (isProcess(src)) return { text: CALL, adds: () => processChoice(src, placeOf(page, card)) };
  return { adds: () => choiceInCell(src, placeOf(page, card)) };
}

const placeOf = (page: OrderReport, card?: FieldCard) => (card ? page.placeOf(card) : '');

/** Another row reports the process already. */
function isTaken(page: OrderReport, { value }: Field, card?: FieldCard): boolean {
  const others = page.billRows.filter((row) => row !== page.rowOf(card));
  const isSame = (row: Cell[]) => String(cellNamed(page.lvw!, row, 'WFPAID')) === String(value);
  return isSet(value) && others.some(isSame);
}

/** The form as it stands on the screen. */
function wholeForm(page: OrderReport, event: string): BillValues {
  page.writeRows();
  return new Map([...reportValues({ order: defaultsFirst }), ...eventValues(event)]);
}

/** The rows as they are posted, one of them without its tools. */
function rowsWithoutTools({ lvw: list, billRows }: OrderReport, changed?: Cell[]): string {
  const without = { [columnOf(list!.headers, 'ToolsJsonResult')]: '' };
  const posted = billRows.map((row) => (row === changed ? Object.assign([...row], without) : row));
  return listViewText(list!, posted);
}

/** Another order takes the place of the one whose work wasn't reported yet. */
export function replaceOrder(page: OrderReport, order: unknown, isScan: boolean): Promise<void> {
  const adds = () => ({ callctrl: 'replaceWA', callctrldata: order });
  const kind = choiceKind(page.orderPicker ?? {});
  const question = { kind, isScan, text: CALL, values: () => wholeForm(page, CALL), adds };
  return ask(page, question, (answer) => {
    page.work = '';
    page.loadWork(answer);
  });
}

// Entries in a row

/** Tells the server of an entry; by default, only what its answer says of the rows counts. */
export function tellCell(
  page: OrderReport,
  cell: Field,
  command: 'replaceWA' | 'none',
  { follows = [REPLACE, CELL_UPDATE], choice }: { follows?: string[]; choice?: Choice } = {},
): Promise<void> | void {
  // An input that goes with its rows tells what was typed as it leaves: that isn't for the rows in their place.
  const card = cardWith(page, cell);
  if (!card) return undefined;
  const write = () => {
    const row = page.rowOf(card);
    if (row) row[cell.index!] = cell.value;
  };
  write();
  const values = () => {
    write();
    const order = heldBy(page.orderField) || '0';
    return new Map<string, unknown>([
      ...Object.entries(aboutCell(eventName(cell) ?? '', cell, page.placeOf(card))),
      ['__lvwheaders', app.GetJSON(page.lvw!.headers)],
      ['__currrowdata', app.GetJSON(page.rowOf(card))],
      ['workassignId', order],
      ['workassignTitle', order],
      ['callctrl', command],
      ['callctrldata', command === 'none' ? '' : page.WAID],
    ]);
  };
  return ask(page, { kind: rowEvent(page, card, cell), card, choice, values }, (answer) => {
    const script = scriptOf(answer);
    if (calls(script, ...follows)) runScript(script);
  });
}

/** Several workers share the wage of a process, by a rule that the user chooses. */
export function tellWorkers(page: OrderReport, workers: Field & { position?: number }) {
  const { position = 0, value } = workers;
  for (const cell of page.billList[position] ?? [])
    if (cell.dbname === 'WageShareRole') showCell(cell, String(value).includes(','));
  if (eventName(workers))
    return tellCell(page, workers, 'replaceWA', { follows: [''], choice: { src: workers } });
  const row = page.rowOf(page.billList[position]);
  if (row) row[workers.index!] = value;
  return undefined;
}

/** A process has gone, with all of its tasks. */
export function tellDeletion(page: OrderReport, process: Field['value']): void {
  const values = () =>
    new Map<string, unknown>([
      ['__billid', undefined],
      ['__billbackevent', CALL],
      ['workassignId', page.WAID],
      ['workassignTitle', page.WAID],
      ['callctrl', 'CtrlDeleteRow'],
      ...layoutValues(),
      ['callctrldata', process],
    ]);
  const command = ['', 'init', 'SYSBillFieldCallBack', CALL] as [string, string, string, string];
  void page.ask({ event: `delete ${process}`, command, values }, () => {});
}

// Scans

/** The server finds out what a code stands for; the page over the camera learns of it, too. */
export async function postCode(page: OrderReport, code: string): Promise<void> {
  const form = (windowDocument()?.url ?? '').replace(
    'ProcessReportWAReport_Mobile',
    'ProcessReportScanfStart_Mobile',
  );
  try {
    const answer = await postForDocument(withParameter(form, 'isWA=1'), scanEnvelope(code), unasked);
    const script = scriptOf(answer);
    if (!script) return;
    app.sendMessage('scanResult', script);
    page.loadWork(answer);
  } catch (failure) {
    // The page over the camera leaves the user's sight to the notice.
    app.sendMessage('scanResult', 'ui.close()');
    throw failure;
  }
}

const scanCallback = () => ({ callctrl: 'scanCallback' });

/** What was scanned changes the form. */
export function followScan(page: OrderReport): void {
  const values = () => {
    page.writeRows((cell) => isEmpty(cell.value));
    return withLayout(CALL, reportValues({ order: textsFirst }));
  };
  const question = { kind: 'scancallback', isScan: true, text: CALL, values, adds: scanCallback };
  void ask(page, question, (answer) => page.loadWork(answer));
}
