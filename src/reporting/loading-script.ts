/** Material is loaded by its code, or from a list. The server knows what a code stands for, and sends the lines anew. */
import type { EncodedCell } from '@/document/cells';
import { shownList } from '@/document/detail-list';
import { fieldsOf, heldBy } from '@/document/form-fields';
import { CELL_UPDATE } from '@/document/questions';
import { fillTemplate } from '@/document/templates';
import { isEmpty } from '@/document/values';
import { type EditorScript, form } from '@/editor/editor-script';
import { askAboutCode, postForDocument, scanTask, unasked } from '@/editor/scan-posts';
import { scannedCodes } from '@/editor/scanned-codes';
import { runScript } from '@/frame/reply-steps';
import { askInPage } from '@/frame/second-confirmation';
import type { Cell, Field } from '@/shell/page-document';
import { receiveScans } from '@/shell/scanner';
import { windowDocument } from '@/shell/surface';
import type { LoadingAction } from './material-loading';

const fields = (name: string) => fieldsOf(form().bill.groups).filter(({ dbname }) => dbname === name);
const address = () => windowDocument()?.url ?? '';

function set(name: string, value: Field['value']): Field | undefined {
  const named = fields(name);
  for (const field of named) field.value = value;
  return named.pop();
}

function act(action: LoadingAction): Promise<void> | void {
  const field = set('ActionHandle', action);
  return field && (form().listCallback({ ...field }, action) as Promise<void> | void);
}

const refresh = () => window.callActionHandleField?.('RefreshMaterialUseList');

/** An answer was lost: the server may have lines that the form lacks. */
let isBehind = false;

/** Loads material. When the answer is lost, or was before, the lines tell whether the server has taken it. */
async function orFound(load: () => Promise<void>): Promise<void> {
  const { length } = shownList(form()).rows;
  try {
    await load();
  } catch (failure) {
    isBehind ||= failure instanceof Error;
    if (isBehind) await refresh();
    if (shownList(form()).rows.length <= length) throw failure;
  }
}

async function load(code: string): Promise<void> {
  const { body } = await askAboutCode(address(), code, { scanType: '0' });
  const { callback } = body ?? {};
  if (!callback) return;
  // The page stays open for the next code.
  const script = (callback.scripttext ?? '').replace('ui.close()', '');
  if (script.includes(CELL_UPDATE)) {
    runScript(script);
    if (callback.newbill?.groups) window.dealListview?.(form(), form().bill.groups ?? []);
    return;
  }
  const renewal = script.includes('ui.toast(') ? undefined : refresh();
  runScript(script);
  await renewal;
}

async function loadRows(rows: string): Promise<void> {
  const values = Bill.NetVerGetBillCBParams();
  values.set('__lvwcurrowdata', rows).set('__msgid', 'ListViewRowAdd');
  const envelope = window.getParams(values, 'bill', 'init', 'ListViewRowAdd');
  const { body } = await postForDocument(address(), envelope, unasked);
  runScript(body?.callback?.scripttext);
  await refresh();
}

/** Takes a new cell of a row into its card and into the row. */
function updateCell(list: string, rows: unknown, column: string, given: Cell | EncodedCell): void {
  const lines = shownList(form());
  const [row] = [rows].flat();
  const places = lines.places();
  const card = lines.rawCards().find((one) => places.get(one) === Number(row));
  const position = card ? lines.rawCards().indexOf(card) : -1;
  const cells = lines.cards[position]?.details.filter(({ dbname }) => dbname === column) ?? [];
  const record = typeof given === 'object' && given ? (given as EncodedCell) : undefined;
  const value = (record ? (record.fieldvalue ?? '') : given) as Cell;
  for (const cell of cells) {
    cell.value = value as Field['value'];
    if (record?.source) cell.source = record.source;
    if (isEmpty(value)) cell.text = '';
  }
  if (cells.length && lines.field.dbname === list) lines.set(card!, column, value, record?.source);
}

const loadingAddress = (template: string) =>
  fillTemplate(template, (name) => heldBy(fields(name).pop()) ?? '', {
    placeholders: ['@[name]'],
    url: true,
  });

/** A question about a choice, or about an action. The answer goes with that, and with no command of a bar. */
function ask(choice: unknown, answer: string): void {
  askInPage(form().$refs, answer, { ...(choice as object) });
  window.bottomToolsConfirm = '';
}

export function loadingScript(): EditorScript {
  const codes = scannedCodes((code) => orFound(() => load(code)));
  // One code follows the other here.
  window.outClickTime = 200;
  return {
    hooks: {
      loadScript: () => receiveScans((code) => window.getResult(code)),
      getResult(code) {
        if (!code) return;
        void codes.send(code);
        codes.holdForm();
      },
      productListViewRowAdd: (rows: string) =>
        void scanTask(() => orFound(() => loadRows(rows))).catch(console.warn),
      getButtonUrl: loadingAddress,
      callActionHandleField: act,
      clickSortUpdateFieldValue: (value) => void set('MaterialUseClassValues', value),
      listCallbackConfirm: ask,
      mobilematerialuseedit() {},
    },
    commands: { 'ListView.SVR_UpdateCellsValue': updateCell },
  };
}
