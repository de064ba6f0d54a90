/** Choices on the page of instalments that the server is asked about. */
import { toRaw } from 'vue';
import type { BillValues } from '@/document/bill-values';
import type { DetailCard } from '@/document/detail-rows';
import { eventName } from '@/document/field-callback';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { callbackOf, tellServer } from '@/document/questions';
import type { Choice } from '@/editor/field-answers';
import { plainEnvelope } from '@/frame/plain-envelope';
import { runScript } from '@/frame/reply-steps';
import { renewGroups, showNotice } from '@/reporting/outcomes';
import { choiceInCell, isOrder, isProcess, processChoice, returnedBy } from '@/reporting/report-choices';
import { defaultsFirst, eventValues, reportValues, textsFirst, withLayout } from '@/reporting/report-values';
import type { CallbackRecord, Field } from '@/shell/page-document';
import type { PaybackPlan } from './payback-plan';

type Command = [model: string, action: string, key: string, text: string];

const fieldCommand = (event: string): Command => ['Bill', 'init', 'SYSBillFieldCallBack', event];

/** A choice such as that of a template may bring the instalments by progress. */
export function takeTemplate(page: PaybackPlan, choice: Choice): Promise<void> | void {
  const { dbname = '', v, src } = choice;
  const event = eventName(choice) ?? (src && eventName(src));
  if (!event) return undefined;
  const values = () => new Map([[dbname, v]]);
  const question = {
    event,
    command: fieldCommand(event),
    envelope: plainEnvelope,
    values,
    asksAgain: 'never' as const,
  };
  return tellServer(question, (answer) => {
    const list = fieldNamed(fieldsOf(callbackOf(answer)?.newbill?.groups), 'paybacklist2');
    if (!list?.listview) return;
    window.dealListview?.(page, [{ fields: [list] }], {});
    page.showProgress();
  });
}

/** The server has agreed to the choice, and wants the form with it. */
const AGAIN = 'window.wpChooseCallback';
/** All that matters then is in the script. */
const CHANGES = /window\.(?:AddConfirm2|ListView\.SVR_UpdateCellsValue|recoveryWFPAID)/;

/** A picked row, for a field of the form or of the card at a position. */
export type PickedRow = Choice & { position?: number };

interface About {
  /** The command for the form. Questions about a single cell have none. */
  text?: string;
  /** What is posted beside the form. */
  more?(): object;
  /** The whole form, with the choice. */
  form(): BillValues;
}

export function takePicked(page: PaybackPlan, picked: PickedRow): Promise<void> | void {
  const { src } = picked;
  if (!src) return undefined;
  const returned = returnedBy(picked);
  const order = fieldNamed(fieldsOf(page.bill.groups), 'workassignId');
  if (order && returned.has('workassignId')) order.value = returned.get('workassignId') as Field['value'];
  if (isOrder(src)) page.WAID = src.value || 0;
  const about = questionAbout(page, picked, src);
  if (!about) return undefined;

  const { text, more, form } = about;
  const event = eventName(src) ?? '';
  const values = () => {
    const held = withLayout(text ?? event, reportValues({ order: textsFirst, isFlat: true }));
    for (const [name, value] of returned) if (held.has(name)) held.set(name, value);
    return withMore(held, more?.());
  };
  const command = text === undefined ? undefined : fieldCommand(text);
  const kind = `${src.dbname} ${picked.position ?? ''}`;
  return tellServer({ event: kind, command, envelope: plainEnvelope, values }, (answer) => {
    const callback = callbackOf(answer);
    const script = callback?.scripttext;
    if (!script) return;
    const isAskedAgain = script.includes(AGAIN);
    if (!isAskedAgain && CHANGES.test(script)) return runScript(script);
    showNotice(script);
    if (!isAskedAgain) return takeChanges(page, callback);
    void tellServer({ event: `${kind} again`, envelope: plainEnvelope, values: form }, (reply) =>
      takeChanges(page, callbackOf(reply)),
    );
  });
}

/** An order or a process concerns the form, any other choice its cell. Nothing for one that the server needn't know. */
function questionAbout({ amounts }: PaybackPlan, { position }: PickedRow, src: Field): About | undefined {
  // Not all fields say on which card they stand.
  const holds = ({ details }: DetailCard) => details.some((field) => toRaw(field) === toRaw(src));
  const card = amounts.cards[position ?? -1] ?? amounts.cards.find(holds);
  const place = () => (card ? amounts.place(card) : '');
  const chosen = () => processChoice(src, place());
  const event = eventName(src);
  const form = () =>
    new Map([
      ...withMore(reportValues({ order: defaultsFirst, isFlat: true }), chosen()),
      ...eventValues(event ?? ''),
    ]);
  if (isProcess(src)) return { text: 'callctrl', more: chosen, form };
  if (!event) return undefined;
  if (isOrder(src)) return { text: event, form };
  return card && { more: () => choiceInCell(src, place()), form };
}

function withMore(values: BillValues, more: object = {}): BillValues {
  for (const [name, value] of Object.entries(more)) values.set(name, value);
  return values;
}

/** The cards show the rows that the answer brings; those that it leaves alone hold what was entered. */
function takeChanges(page: PaybackPlan, changes: CallbackRecord = {}): void {
  for (const list of page.visibleLists) list.writeCards();
  renewGroups(page.bill.groups ?? [], changes);
  window.dealListview?.(page, page.bill.groups ?? []);
  page.showProgress();
}
