/** Saving a report: it ends the page, or is followed by a further one, of the same process or of the next. */
import type { BillValues } from '@/document/bill-values';
import { takeBrought, watchEntries } from '@/document/entered-since';
import {
  completeChange,
  completeLater,
  forgetChange,
  forgetChanges,
  isIncomplete,
  leaveIncomplete,
  orDoWithout,
  unlessRefused,
} from '@/document/form-changes';
import { fieldsOf } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import { scanTask, unasked } from '@/editor/scan-posts';
import { endTyping } from '@/fields/end-typing';
import { holdTaps, isBusy, type ReplyStep, runCommand } from '@/frame/commands';
import { asksInPage, consentEnds, nothingCame, runsScript, tells } from '@/frame/reply-steps';
import { phrase, t } from '@/shell/language';
import { holdPage } from '@/shell/leaving';
import type { CallbackRecord, Field, ToolButton } from '@/shell/page-document';
import { isQuestion } from '@/shell/questions';
import { maySave } from '@/shell/save-check';
import { windowDocument } from '@/shell/surface';
import { tellsOfMaterials } from './material-notices';
import { setsAny, takeReportAnswer } from './report-answer';
import { postQuestion, type ReportQuestion } from './report-questions';
import { clearReport } from './report-script';
import {
  defaultsFirst,
  type Listing,
  reportEnvelope,
  reportValues,
  withAnswers,
  withChoice,
} from './report-values';
import type { ScanReport } from './scan-report';

/** What was tapped to save. */
export interface SaveButton extends ToolButton {
  /** "1" when a further report follows. */
  btnType?: string;
  /** The next process does. */
  btn?: string;
}

/** Entries that take the value of another field. */
const taken = { CateId: 'CateName', MachineID: 'machineTitle', machine: 'machineTitle' };

function takeValues(values: BillValues): void {
  const found = Object.entries(taken).map(([name, other]) => [name, values.get(other) ?? ''] as const);
  for (const [name, value] of found) if (values.has(name)) values.set(name, value);
}

/** What work is reported on. */
const subjectNames = ['workassignTitle', 'wpTitle'];
const subjects = (page: ScanReport) =>
  fieldsOf(page.bill.groups).filter(({ dbname = '' }) => subjectNames.includes(dbname));

/** What the report has to say of that, and doesn't. */
const missingSubject = (page: ScanReport) =>
  subjects(page).find(({ value, text, defvalue }) => [value, text, defvalue].every(isEmpty));
const askForSubject = ({ title }: Field): void => void ui.toast(phrase(title, t('不可为空')));

const subjectOf = (page: ScanReport) => String(subjects(page).map(({ value }) => value));

/** Saves a report. What the user had to confirm is saved alone: no next process follows. */
export function saveReport(page: ScanReport, button: SaveButton): Promise<void> | void {
  if (isBusy() || !maySave(Bill)) return undefined;
  const missing = missingSubject(page);
  if (missing) return askForSubject(missing);
  const next = button.btnType === '1' ? '保存并继续' : '';
  return post(page, { ...button, btn: undefined }, next, {}, takeValues);
}

export const saveForNext = (page: ScanReport): Promise<void> | void =>
  maySave(Bill) ? post(page, { btn: 'btn' }, t('汇报下道工序'), { order: defaultsFirst }) : undefined;

function post(
  page: ScanReport,
  button: SaveButton,
  next: string,
  listing: Listing,
  complete?: (values: BillValues) => void,
): Promise<void> {
  let isSaved = false;
  const save = () => {
    const values = reportValues(listing).set('callctrl', 'wTimeCalc').set('callctrldata', next);
    complete?.(values);
    values.set('__uilayout', Bill.NetVerGetBillCBParams().get('__uilayout'));
    const choice = page.dialogSureParam;
    const envelope = reportEnvelope(withAnswers(values), 'SysBillSave');
    return runCommand({ url: windowDocument()?.url ?? '', envelope, button }, [
      consentEnds,
      nothingCame,
      // It counts for the whole save, which goes on when the user has answered.
      ({ text }) => void (isQuestion(text) && (page.dialogSureParam = choice)),
      asksInPage,
      ({ script }) => void (isSaved = script.includes(t('保存成功'))),
      follows(page),
      tellsOfMaterials,
      runsScript,
      tells,
    ]);
  };
  const end = postSeen(page, save);
  // Who goes back meanwhile leaves when the report is saved, and stays to read why it isn't.
  holdPage(end.then(() => (isSaved ? undefined : Promise.reject()))).catch(() => {});
  return end;
}

/** Posts what the user has seen of a report, once the server has all that was scanned and changed. */
export const postSeen = (page: ScanReport, postReport: () => Promise<unknown>): Promise<void> =>
  endReport(page, async () => {
    const isNamed = !missingSubject(page);
    if (!(await page.isComplete())) return;
    // The answers may have taken it out: nothing is left to report.
    const missing = isNamed && missingSubject(page);
    if (missing) askForSubject(missing);
    else await scanTask(postReport);
  });

/**
 * Until a report has ended, its fields take no entries, and codes that are scanned wait: they belong to the one that
 * follows.
 */
function endReport(page: ScanReport, end: () => Promise<unknown>): Promise<void> {
  endTyping();
  // The user has been told of a failure by then.
  page.ending = holdTaps(end)
    .catch(console.warn)
    .then(() => void (page.ending = undefined));
  return page.ending;
}

const follows =
  (page: ScanReport): ReplyStep =>
  async ({ script, document, command }) => {
    const saved = t('保存成功');
    if (!script.includes(saved)) return undefined;
    const { btnType, btn } = command.button as SaveButton;
    window.RefreshSum?.(0, 0, 0, 0, '', 8);
    if (btnType || btn) {
      forgetChanges();
      takeReportAnswer(page, document.body?.callback ?? {});
      if (btn) ui.toast(saved);
      await askForNext(page, t(btn ? '汇报下道工序' : '保存并继续'), true);
    } else {
      ui.toast(saved);
      ui.close();
    }
    return 'ends';
  };

/** What the form is to show after a report that is saved. */
const NEXT = 'next report';

/** Who scans or chooses what he reports on, and be it the same once more, does without what was to follow. */
export function hearOfScan(answer: CallbackRecord | undefined): void {
  if (answer && setsAny(answer, subjectNames)) forgetChange(NEXT);
}
export function hearOfChoice({ dbname = '' }: Field): void {
  if (subjectNames.includes(dbname)) forgetChange(NEXT);
}

/** Has the form show what is reported next. */
export async function askForNext(page: ScanReport, next: string, isSaved = false): Promise<void> {
  const since = watchEntries();
  const question: ReportQuestion = {
    control: 'gotoNextProcess',
    argument: next,
    order: defaultsFirst,
    layout: 'last',
    complete: withChoice,
    options: unasked,
    since,
  };
  if (isSaved) await showNext(page, question, since);
  // The user has been told of a failure by then.
  else await postQuestion(page, question).catch(console.warn);
}

/**
 * A report that is saved is over: what the next one says nothing of leaves the form, too. Where that gets lost on its way,
 * nothing is saved before it is there.
 */
async function showNext(
  page: ScanReport,
  question: ReportQuestion,
  since: ReturnType<typeof watchEntries>,
): Promise<void> {
  let isOver = false;
  const end = () => {
    if (!isOver) takeBrought(clearReport);
    isOver = true;
  };
  // A server that refuses has nothing more to report. The user reads that before he saves anything else.
  const ask = () =>
    unlessRefused(
      () => postQuestion(page, { ...question, before: end, brings: NEXT }, since()),
      'asked back' as const,
    );
  await completeChange(NEXT, ask);
  end();
  if (!isIncomplete(NEXT)) return;
  // Having read of the failure alone, the user would report the same once more.
  ui.toast(t('保存成功'));
  const saved = subjectOf(page);
  // By then, the user may have scanned or chosen something else to report on.
  const askAgain = async () => (isIncomplete(NEXT) && subjectOf(page) === saved ? ask() : undefined);
  const asked = orDoWithout(() => scanTask(askAgain), t('下一份汇报没有加载成功，是否重试？'));
  leaveIncomplete(NEXT, asked);
  void completeLater(NEXT, asked);
}
