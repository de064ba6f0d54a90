/** The one way to tell the server of a change of a form, and to take what follows from it into the form. */
import { toRaw } from 'vue';
import { postWithoutAsking } from '@/shell/consent';
import { inOrder } from '@/shell/latest';
import type { CallbackRecord, Field, GroupLayout, PageDocument } from '@/shell/page-document';
import { isQuestion } from '@/shell/questions';
import type { RequestOptions } from '@/shell/requests';
import { windowDocument } from '@/shell/surface';
import { type BillValues, formValues, nameOf } from './bill-values';
import { listsOf } from './detail-list';
import { takeBrought, undoesEntries, watchEntries, withoutUndoing } from './entered-since';
import { beginAct, enteredAfter } from './entries';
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
   * When the question goes out again since its answer would undo something: always, unless whoever asks takes only what has
   * changed, or sees to it himself as long as no newer question is on its way.
   */
  asksAgain?: 'when overtaken' | 'never';
  /**
   * Whether what was entered in a field since the user's act stands. Gets all answers to the act: the last one knew of the
   * entry, and the first one didn't.
   */
  stands?(field: Field, answers: readonly CallbackRecord[]): boolean;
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

const askInOrder = inOrder();

/** Which lines the form has, in their order. */
const linesNow = () =>
  listsOf(window.newApp ?? {})
    .map(({ rows }) => rowKeys(toRaw(rows)).join())
    .join(';');

const linesChanged = (posted: BillValues, now: BillValues) =>
  listsOf(window.newApp ?? {}).some(({ field }) => posted.get(nameOf(field)) !== now.get(nameOf(field)));

/** The act from which the answer follows that is being taken. */
let cause = Infinity;
export const causedBy = () => cause;

/** The acts whose answers the form has taken, in the order in which these came. */
const taken: number[] = [];

/**
 * What the user has done, such as a choice, and the question what follows from it. That goes out again when it got lost, when
 * the form has changed meanwhile, and when the server has asked back: it stays the same act.
 */
export class Act {
  private readonly number = beginAct();
  /** What the form held then, and what was brought since: all else is entries. Only where some of them may stand. */
  private readonly since: (() => BillValues) | undefined;
  private readonly atFirst: ReturnType<Act['look']> | undefined;
  /** What the server has said without knowing of all that the form held by then. */
  private readonly passed: CallbackRecord[] = [];

  constructor(
    private readonly question: Question,
    private readonly take: Take,
  ) {
    if (!question.stands) return;
    this.since = watchEntries();
    // What follows from the entries is seen against an answer without them.
    if (!question.asksAgain) this.atFirst = this.look();
  }

  private look() {
    const { values = formValues } = this.question;
    return { values: values(), lines: linesNow(), taken: taken.length };
  }

  /** Asks the server. The form isn't posted without the answer. */
  async tell(): Promise<void> {
    await completeChange(this.question.event, () => this.ask());
  }

  async ask(): Promise<void | 'asked back'> {
    const { event, url = windowDocument()?.url ?? '', command = [], news, ...question } = this.question;
    const sent = (!this.passed.length && this.atFirst) || this.look();
    const posted: BillValues = new Map(sent.values);
    question.complete?.(posted);
    let outcome: void | 'asked back' = undefined;
    const use = async (answer: PageDocument | string | undefined, isOvertaken: boolean) => {
      const brought = news && typeof answer === 'object' ? news(answer) : callbackOf(answer);
      if (!brought || !this.undoes(brought, sent, isOvertaken)) {
        if (isQuestion(answer)) outcome = 'asked back';
        if (answer) this.takeAnswer(answer);
      } else if (!isOvertaken) {
        this.passed.push(brought);
        outcome = await this.ask();
      }
      // Otherwise, a newer question has told the server of what it would undo.
    };
    const write = question.envelope ?? window.getParams;
    // The page asks by itself: the user's next tap is no repeated one.
    const options = { unguarded: true, ...question.options };
    const answer = postWithoutAsking<PageDocument | string>(url, write(posted, ...command), options);
    await askInOrder(answer, use, event);
    return outcome;
  }

  /** Whether an answer would undo what the server wasn't told of. */
  private undoes(answer: CallbackRecord, sent: ReturnType<Act['look']>, isOvertaken: boolean): boolean {
    const { asksAgain, values = formValues } = this.question;
    const { scripttext = '' } = answer;
    const writesCells = scripttext.includes(CELL_UPDATE);
    // A script names lines by their places.
    if (writesCells && linesNow() !== sent.lines) return true;
    const isTypedInto = () => linesChanged(sent.values, values());
    if (PRICES.test(scripttext) && isTypedInto()) return true;
    if (asksAgain === 'never' || (asksAgain === 'when overtaken' && !isOvertaken)) return false;
    const isLate = taken.slice(sent.taken).some((act) => act > this.number);
    if (isLate || (writesCells && isTypedInto())) return true;
    return undoesEntries(answer, sent.values, values);
  }

  private takeAnswer(answer: PageDocument | string): void {
    const { stands } = this.question;
    const callback = callbackOf(answer);
    if (callback) taken.push(this.number);
    if (callback && stands && this.since) {
      const answers = [...this.passed, callback];
      const held = this.since();
      for (const name of enteredAfter(this.number)) held.delete(name);
      const kept = withoutUndoing(callback, held, (field) => stands(field, answers));
      (answer as PageDocument).body.callback = kept;
    }
    cause = this.number;
    try {
      takeIntoForm(() => takeBrought(() => this.take(answer)));
    } finally {
      cause = Infinity;
    }
  }
}

/** Asks what follows from a change of the form, or has to do with it. */
export const askServer = async (question: Question, take: Take): Promise<void> =>
  void (await new Act(question, take).ask());

/** The same; the form isn't posted without the answer. */
export const tellServer = (question: Question, take: Take): Promise<void> => new Act(question, take).tell();

/** Asks which fields a form has when all of them are shown (1), or only the usual ones. */
export const askForFields = (wanted: number, take: (layouts?: GroupLayout[]) => void): Promise<void> =>
  tellServer(
    { ...fieldEvent('ShowBillMoreFields'), complete: (posted) => posted.set('ismore', wanted) },
    (answer) => typeof answer === 'object' && take(answer.body?.callback?.layouts),
  );
