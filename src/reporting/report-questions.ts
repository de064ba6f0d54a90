/** What the server is asked of a whole report: what a change means for it, what its sums are, what comes next. */
import type { BillValues } from '@/document/bill-values';
import { watchEntries } from '@/document/entered-since';
import { takeIntoForm, takeScanned } from '@/document/seen-choices';
import type { Choice } from '@/editor/field-answers';
import { postForAnswer, scanTask, unasked } from '@/editor/scan-posts';
import type { CallbackRecord, PageDocument } from '@/shell/page-document';
import { type Consent, consentValue } from '@/shell/questions';
import type { RequestOptions } from '@/shell/requests';
import { windowDocument } from '@/shell/surface';
import { withoutEntries } from './report-answer';
import { eventValues, type Listing, reportEnvelope, reportValues } from './report-values';
import type { ScanReport } from './scan-report';

export interface ReportQuestion extends Listing {
  /** The command for the server's form. */
  control?: string;
  argument?: string;
  /** What has changed. The report isn't saved without the answer. */
  event?: string;
  /** What the answer is to bring, where nothing has changed: the report isn't saved without that, either. */
  brings?: string;
  /** Where the layout of the form goes along: before its values as a rule. */
  layout?: 'first' | 'last' | 'none';
  /** The choice that the question is about. */
  choice?: Choice;
  /** The user agrees to what the server has asked about this question. */
  consent?: Consent;
  /** It follows a scanned code, and so belongs to what the user has scanned. */
  isScanned?: boolean;
  /** What the report held when the user did what the question is about, however often it goes out. */
  since?: ReturnType<typeof watchEntries>;
  /** It stores what the report holds. */
  isSave?: boolean;
  options?: RequestOptions;
  /** Adds to what is posted. */
  complete?(values: BillValues): void;
  /** Done when the answer has come, before the report takes it. */
  before?(answer: CallbackRecord | undefined): void;
  /** Takes the answer in place of the report. */
  take?(answer: PageDocument): unknown;
}

const CALL = 'CallCtrl';

function valuesOf(question: ReportQuestion): BillValues {
  const { control, argument, event = CALL, layout = 'first', consent, complete, ...listing } = question;
  const frame = layout === 'none' ? [] : [...eventValues(event)];
  const values = reportValues({ isRowless: listing.isWritten, ...listing });
  if (control) values.set('callctrl', control);
  if (argument !== undefined) values.set('callctrldata', argument);
  const all: BillValues = new Map(layout === 'first' ? [...frame, ...values] : [...values, ...frame]);
  if (consent) all.set(...consentValue(consent));
  complete?.(all);
  return all;
}

/** Posts a question after all that was asked or scanned before. What the user enters while it waits stands, too. */
export function postInTurn(page: ScanReport, question: ReportQuestion): Promise<void | 'asked back'> {
  const since = (question.since ??= watchEntries());
  return scanTask(() => postQuestion(page, question, since()));
}

/**
 * Posts a question, and takes the answer into the report. The server may ask the user something first. What the user has
 * entered since the form held the values given stands.
 */
export async function postQuestion(
  page: ScanReport,
  question: ReportQuestion,
  asked = Bill.NetVerGetBillCBParams(),
): Promise<void | 'asked back'> {
  const { event = CALL, choice, isScanned, options, before, take } = question;
  const posted = Bill.NetVerGetBillCBParams();
  const envelope = reportEnvelope(valuesOf(question), 'SYSBillFieldCallBack', event);
  // With what a choice has brought along, and without what was entered while the question waited.
  const held = Bill.NetVerGetBillCBParams();
  for (const [name, value] of asked) if (posted.get(name) !== value) held.set(name, value);
  // Nobody taps to learn what a change means.
  const sending = { ...(question.event && unasked), ...options };
  const answer = await postForAnswer(windowDocument()?.url ?? '', envelope, sending);
  if (typeof answer !== 'object') {
    page.asked = question;
    window.listCallbackConfirm?.(choice ?? {}, answer);
    return 'asked back';
  }
  if (take) return void (await take(answer));
  const { callback } = answer.body;
  if (callback) answer.body.callback = withoutEntries(callback, held);
  before?.(callback);
  if (choice && callback?.scripttext?.includes('ui.toast')) page.showHint();
  (isScanned ? takeScanned : takeIntoForm)(() => page.loadRefreshData(answer, choice));
  window.getShowMaterialUseButton?.();
}
