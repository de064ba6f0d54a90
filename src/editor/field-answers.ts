/** A choice in a field may concern the rest of the form: the server is told, and its answer changes the form. */
import { cellContent } from '@/document/cells';
import { undoesEntries } from '@/document/entered-since';
import { eventName } from '@/document/field-callback';
import { completeChange } from '@/document/form-changes';
import { fieldsOf } from '@/document/form-fields';
import { runScript } from '@/frame/reply-steps';
import { inOrder } from '@/shell/latest';
import type { Field, FieldCallback, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { windowDocument } from '@/shell/surface';
import type { EditorPage } from './editor-page';

/** What a field hands over: a picked row, an option or a person, with the event that tells the server. */
export interface Choice extends Partial<Record<string, unknown>> {
  dbname?: string;
  callback?: FieldCallback | FieldCallback[];
  /** The field itself, where the rest is a picked row. */
  src?: Field;
}

export function takeChoice(page: EditorPage, choice: Choice, goesOn?: unknown): Promise<void> | void {
  if (window.listCallback && !goesOn) return window.listCallback(page, choice);
  takePhone(page, choice);
  const event = (choice.src && eventName(choice.src)) ?? eventName(choice);
  return event ? tellServer(event, (answer) => takeGroups(page, answer)) : undefined;
}

/** A chosen contact brings a telephone number along. */
function takePhone({ bill }: EditorPage, choice: Choice): void {
  const member = Object.keys(choice).find((name) => name.toLowerCase() === 'mobile');
  if (!member) return;
  const phone = cellContent(choice[member]).value as Field['value'];
  for (const field of fieldsOf(bill.groups)) {
    if ((field.id || field.dbname) === 'Mobile') field.value = field.text = phone;
  }
}

export function takeUser(page: EditorPage, choice: Choice): Promise<void> | void {
  const event = eventName(choice);
  if (!event) return undefined;
  return tellServer(event, (answer) => {
    takeGroups(page, answer);
    if (!answer.body.callback?.newbill?.groups || !window.ckCallback) return;
    window.ckCallback(choice, answer);
    runScript(answer.body.callback.scripttext);
  });
}

const ask = inOrder();

/**
 * Posts the form with an event. An answer that would undo what the user has entered meanwhile is asked for again.
 */
async function askServer(event: string, take: (answer: PageDocument) => void): Promise<void> {
  const values = Bill.NetVerGetBillCBParams().set('__billbackevent', event);
  const use = (answer: PageDocument, isOvertaken: boolean) => {
    // A newer question has told the server what was entered since.
    if (undoesEntries(answer?.body?.callback, values))
      return isOvertaken ? undefined : askServer(event, take);
    return answer?.body && take(answer);
  };
  const envelope = window.getParams(values, 'Bill', 'init', 'SYSBillFieldCallBack', event);
  const answer = post(windowDocument()?.url ?? '', envelope);
  await ask(answer, use, event);
}

async function tellServer(event: string, take: (answer: PageDocument) => void): Promise<void> {
  await completeChange(event, () => askServer(event, take));
}

/** The cards come first: they are made from the answer's groups, which then become the form's. */
function takeGroups(page: EditorPage, { body: { callback } }: PageDocument): void {
  const groups = callback?.newbill?.groups;
  if (!callback || !groups) return;
  window.dealListview?.(page, groups, callback);
  window.dealPageData(callback);
  window.productChange?.(page.bill.groups ?? []);
}
