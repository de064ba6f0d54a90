/** The one way to tell the server of a change of a form, and to take what follows from it into the form. */
import { toRaw } from 'vue';
import { postWithoutAsking } from '@/shell/consent';
import { inOrder } from '@/shell/latest';
import type { CallbackRecord, GroupLayout, PageDocument } from '@/shell/page-document';
import { isQuestion } from '@/shell/questions';
import type { RequestOptions } from '@/shell/requests';
import { windowDocument } from '@/shell/surface';
import { type BillValues, formValues, nameOf } from './bill-values';
import { listsOf } from './detail-list';
import { takeBrought, undoesEntries } from './entered-since';
import { completeChange } from './form-changes';
import { rowKeys } from './row-key';
import { takeIntoForm } from './seen-choices';

export interface Question {
  /** Names the kind of change: a newer question of the same kind replaces an older one. */
  event: string;
  /** The server page, unless it is the form's own. */
  url?: string;
  /** Model, action and command of the envelope. */
  command?: [model: string, action: string, key?: string, text?: string];
  /** Makes the envelope, where it isn't that of other requests. */
  envelope?(values: BillValues, ...command: (string | undefined)[]): string | object;
  /** What the form holds. */
  values?(): BillValues;
  /** Adds to what is posted. */
  complete?(posted: BillValues): void;
  options?: RequestOptions;
  /**
   * Whether the answer, taken as it is, may undo what was entered since: then it is asked for again. Otherwise whoever
   * asks takes only what has changed, or sees to it himself unless a newer question is on its way.
   */
  mayUndo?: boolean | 'when overtaken';
  /** Hears of an answer that isn't taken, since the question goes out again. */
  passOver?(answer: CallbackRecord): void;
  /** What the answer brings anew, where it doesn't stand in its usual place. */
  news?(answer: PageDocument): CallbackRecord | undefined;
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

/** With this, the script of an answer gives cells of a list new values. */
export const CELL_UPDATE = 'window.ListView.SVR_UpdateCellsValue';

/** With these, it gives lines the prices that follow from how they were posted. */
const PRICES = /\b(?:Update\w*DetailFields|RefreshDetailPrices)\b/;

/** Text is a question of the server to the user. */
type Take = (answer: PageDocument | string) => unknown;

const ask = inOrder();

/** Which lines the form has, in their order. */
const linesNow = () =>
  listsOf(window.newApp ?? {})
    .map(({ rows }) => rowKeys(toRaw(rows)).join())
    .join(';');

const linesChanged = (posted: BillValues, now: BillValues) =>
  listsOf(window.newApp ?? {}).some(({ field }) => posted.get(nameOf(field)) !== now.get(nameOf(field)));

/** When the user did what the answer that is being taken follows from. */
let cause = Infinity;
export const causedAt = () => cause;

/** An answer that would undo what the user has entered meanwhile is asked for again. */
export async function askServer(question: Question, take: Take, since = Date.now()): Promise<void> {
  const { event, url = windowDocument()?.url ?? '', command = [], mayUndo = true, news } = question;
  const valuesNow = question.values ?? formValues;
  const values = valuesNow();
  const posted: BillValues = new Map(values);
  question.complete?.(posted);
  const lines = linesNow();
  const use = (answer: PageDocument | string | undefined, isOvertaken: boolean) => {
    const isLooked = mayUndo === 'when overtaken' ? isOvertaken : mayUndo;
    const brought = news && typeof answer === 'object' ? news(answer) : callbackOf(answer);
    // A script names lines by their places.
    const { scripttext = '' } = brought ?? {};
    const isMisplaced =
      (scripttext.includes(CELL_UPDATE) && linesNow() !== lines) ||
      (PRICES.test(scripttext) && linesChanged(values, valuesNow()));
    // A newer question has told the server what was entered since.
    if (isMisplaced || (isLooked && undoesEntries(brought, values, valuesNow))) {
      if (isOvertaken) return undefined;
      question.passOver?.(brought!);
      return askServer(question, take, since);
    }
    cause = since;
    try {
      return answer && takeIntoForm(() => takeBrought(() => take(answer)));
    } finally {
      cause = Infinity;
    }
  };
  const write = question.envelope ?? window.getParams;
  // The page asks by itself: the user's next tap is no repeated one.
  const options = { unguarded: true, ...question.options };
  await ask(postWithoutAsking<PageDocument | string>(url, write(posted, ...command), options), use, event);
}

/** The same; the form isn't posted without the answer. */
export async function tellServer(question: Question, take: Take): Promise<void> {
  await completeChange(question.event, async () => {
    let asksBack = false;
    await askServer(question, (answer) => {
      asksBack = isQuestion(answer);
      take(answer);
    });
    return asksBack ? 'asked back' : undefined;
  });
}

/** Asks which fields a form has when all of them are shown (1), or only the usual ones. */
export const askForFields = (wanted: number, take: (layouts?: GroupLayout[]) => void): Promise<void> =>
  tellServer(
    { ...fieldEvent('ShowBillMoreFields'), complete: (posted) => posted.set('ismore', wanted) },
    (answer) => typeof answer === 'object' && take(answer.body?.callback?.layouts),
  );
