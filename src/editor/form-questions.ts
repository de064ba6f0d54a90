/** Tells the server of a change of the form, and takes what follows from it into the form. */
import type { BillValues } from '@/document/bill-values';
import { undoesEntries } from '@/document/entered-since';
import { completeChange } from '@/document/form-changes';
import { inOrder } from '@/shell/latest';
import type { CallbackRecord, PageDocument } from '@/shell/page-document';
import { post, type RequestOptions } from '@/shell/requests';
import { windowDocument } from '@/shell/surface';

export interface Question {
  /** Names the kind of change: a newer question of the same kind replaces an older one. */
  event: string;
  /** The server page, unless it is the form's own. */
  url?: string;
  /** Model, action and command of the envelope. */
  command?: [model: string, action: string, key?: string, text?: string];
  /** What the form holds. */
  values?(): BillValues;
  /** Adds to what is posted. */
  complete?(posted: BillValues): void;
  options?: RequestOptions;
  /** Whoever asks sees to it that the answer undoes nothing: it needn't be asked for again. */
  keepsEntries?: boolean;
}

/** The question after what an event of a field means for the rest of the form. */
export const fieldEvent = (event: string): Question => ({
  event,
  command: ['Bill', 'init', 'SYSBillFieldCallBack', event],
  complete: (posted) => posted.set('__billbackevent', event),
});

/** What an answer changes in the form; a question of the server changes nothing. */
export const callbackOf = (answer?: PageDocument | string): CallbackRecord | undefined =>
  typeof answer === 'object' ? answer.body?.callback : undefined;

/** Text is a question of the server to the user. */
type Take = (answer: PageDocument | string) => void;

const ask = inOrder();

/** An answer that would undo what the user has entered meanwhile is asked for again. */
export async function askServer(question: Question, take: Take): Promise<void> {
  const { event, url = windowDocument()?.url ?? '', command = [] } = question;
  const valuesNow = question.values ?? (() => Bill.NetVerGetBillCBParams());
  const values = valuesNow();
  const posted: BillValues = new Map(values);
  question.complete?.(posted);
  const use = (answer: PageDocument | string | undefined, isOvertaken: boolean) => {
    // A newer question has told the server what was entered since.
    if ((isOvertaken || !question.keepsEntries) && undoesEntries(callbackOf(answer), values, valuesNow))
      return isOvertaken ? undefined : askServer(question, take);
    return answer && take(answer);
  };
  await ask(
    post<PageDocument | string>(url, window.getParams(posted, ...command), question.options),
    use,
    event,
  );
}

export async function tellServer(question: Question, take: Take): Promise<void> {
  await completeChange(question.event, () => askServer(question, take));
}
