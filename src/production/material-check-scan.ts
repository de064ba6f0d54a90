/** Codes are scanned into a check of materials. The server says what that changes: the counts, the list, the fields. */
import { codeEnvelope } from '@/document/code-envelope';
import { withoutUndoing } from '@/document/entered-since';
import type { EditorScript } from '@/editor/editor-script';
import { mergedGroups, tellTools } from '@/editor/form-answers';
import { takeBack } from '@/editor/refused-choice';
import { postForAnswer, unasked } from '@/editor/scan-posts';
import { scannedCodes } from '@/editor/scanned-codes';
import { askInPage } from '@/frame/second-confirmation';
import type { CallbackRecord, Field } from '@/shell/page-document';
import { receiveScans } from '@/shell/scanner';
import type { MaterialCheck } from './material-check';

/**
 * Looked up at each use, because materialCheckScan may run before the page is installed.
 */
const page = () => window.newApp as unknown as MaterialCheck;

/**
 * Keeps the values as they were at sending, so that the answer can be compared with them and does
 * not undo what was entered meanwhile.
 */
async function post(code: string): Promise<void> {
  const values = Bill.NetVerGetBillCBParams();
  const more: Record<string, string> = { scanType: '0' };
  const answers = page().answersFor(code);
  for (const [name, value] of answers) more[name] = value;
  // The envelope gets a copy of the map; values itself must stay as it was for withoutUndoing.
  const envelope = codeEnvelope(code, more, new Map(values));
  const answer = await postForAnswer(window.getvirurl(''), envelope, unasked);
  // An answer can also be plain text, such as a question, and then has no fields to go through.
  if (typeof answer === 'object' && answer.body?.callback)
    answer.body.callback = withoutUndoing(answer.body.callback, values);
  page().takeAnswer(answer, code, answers);
}

/**
 * In these fields a value with a point is not treated as a number and keeps its form.
 */
const choices = ['radioboxs', 'selectbox', 'linkbox', 'htmlfield'];

/** Numbers have their decimals in texts, too, unless they are whole: those are the numbers of documents. */
const hasDecimals = (field: Field, value: unknown): boolean =>
  !choices.includes(field.uitype ?? '') && (Bill.isSupportFormatNumber(field) || String(value).includes('.'));

/**
 * The summary is taken from the merged groups, so it has to come after the merge.
 */
function takeChanges(answer: CallbackRecord): void {
  const check = page();
  tellTools(check, answer);
  check.bill.groups = mergedGroups(check, answer, { hasDecimals, keepsVisible: true });
  check.takeSummary(check.bill.groups);
}

const ask = (answer: string, asked: unknown) => askInPage(page().$refs, answer, asked);

export function materialCheckScan(): EditorScript {
  const codes = scannedCodes(post);
  return {
    hooks: {
      loadScript: () => receiveScans((code) => window.getResult(code)),
      // An empty code posts nothing.
      getResult: (code) => (code ? codes.send(code) : undefined),
      dealPageData: takeChanges,
      confirmDialog: ask,
      // This hook gets the choice first, so the arguments change places.
      listCallbackConfirm: (choice, answer) => ask(answer, choice),
      listCallbackConfirmCancel: takeBack,
    },
    // The answer brings the page anew, too.
    commands: { needRefreshBill() {} },
  };
}
