/** Saving a report: it ends the page, or is followed by a further one, of the same process or of the next. */
import { markRaw } from 'vue';
import type { BillValues } from '@/document/bill-values';
import { enteredSince, watchEntries } from '@/document/entered-since';
import { fieldsOf } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import { scanTask, unasked } from '@/editor/scan-posts';
import { endTyping } from '@/fields/end-typing';
import { holdTaps, isBusy, type ReplyStep, runCommand } from '@/frame/commands';
import { asksInPage, consentEnds, nothingCame, runsScript, tells } from '@/frame/reply-steps';
import { phrase, t } from '@/shell/language';
import { holdPage } from '@/shell/leaving';
import type { ToolButton } from '@/shell/page-document';
import { isQuestion } from '@/shell/questions';
import { maySave } from '@/shell/save-check';
import { windowDocument } from '@/shell/surface';
import { tellsOfMaterials } from './material-notices';
import { takeReportAnswer } from './report-answer';
import { postQuestion } from './report-questions';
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

/** Saves a report. What the user had to confirm is saved alone: no next process follows. */
export function saveReport(page: ScanReport, button: SaveButton): Promise<void> | void {
  if (isBusy() || !maySave(Bill)) return undefined;
  const missing = fieldsOf(page.bill.groups).find(
    (field) =>
      ['workassignTitle', 'wpTitle'].includes(field.dbname ?? '') &&
      [field.value, field.text, field.defvalue].every(isEmpty),
  );
  if (missing) return void ui.toast(phrase(missing.title, t('不可为空')));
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
    if (await page.isComplete()) await scanTask(postReport);
  });

/**
 * Until a report has ended, its fields take no entries, and codes that are scanned wait: they belong to the one that
 * follows.
 */
export function endReport(page: ScanReport, end: () => Promise<unknown>): Promise<void> {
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
      takeReportAnswer(page, document.body?.callback ?? {});
      if (btn) ui.toast(saved);
      await askForNext(page, t(btn ? '汇报下道工序' : '保存并继续'), true);
    } else {
      ui.toast(saved);
      ui.close();
    }
    return 'ends';
  };

/** What the form still shows of a report that the server has. */
export interface SavedReport {
  since: ReturnType<typeof watchEntries>;
  /** What is reported next, which got lost on its way. */
  next: string;
}

/** Whether the form shows nothing but what is saved: it isn't saved twice. */
export const isKnown = (report: SavedReport | undefined): report is SavedReport =>
  Boolean(report) && !enteredSince(report!.since()).length;

/** Has the form show what is reported next. Until it does, it holds the last report, which may be saved already. */
export async function askForNext(page: ScanReport, next: string, isSaved = false): Promise<void> {
  const question = { control: 'gotoNextProcess', argument: next, order: defaultsFirst, options: unasked };
  page.forgetSaved();
  try {
    await postQuestion(page, { ...question, layout: 'last', complete: withChoice });
  } catch (failure) {
    // The user has been told. A server that refuses has nothing more to report.
    if (isSaved && failure instanceof Error) page.saved = markRaw({ next, since: watchEntries() });
  }
}
