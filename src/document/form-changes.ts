/**
 * Changes of a form that the server completes: with another supplier come its contacts and its currency. Until the
 * answer is there, the form holds what belonged to the value before, and must not be posted.
 */
import { AxiosError, isAxiosError } from 'axios';
import { DECLINED } from '@/shell/consent';
import { agrees } from '@/shell/dialogs';
import { pause } from '@/shell/pause';
import { countLogOuts } from '@/shell/requests';
import { completeAsSeen } from './seen-choices';

/** What has become of the question to the server. It may have asked back: then the user has to answer first. */
type Outcome = 'answered' | 'asked back' | 'refused' | 'lost';

interface Change {
  /** Asks the server, and takes its answer into the form. */
  ask(): Promise<void | 'asked back'>;
  outcome: Promise<Outcome>;
}

/** Changes without an answer, by the events that tell the server of them. */
const open = new Map<string, Change>();

const isAnswered = (outcome: Outcome) => outcome === 'answered' || outcome === 'asked back';

/** How often the server has asked back. A form that is to be posted may be waiting for something else then. */
let askedBack = 0;

/** Asks for what a change brings. What fails is asked again before the form is posted. */
export async function completeChange(event: string, ask: Change['ask']): Promise<Outcome> {
  const logOuts = countLogOuts();
  const outcome = ask().then(
    (asked) => asked ?? ('answered' as const),
    (failure) => {
      console.warn(failure);
      // The user has answered the server, and isn't asked once more.
      if (failure === DECLINED) return 'asked back';
      // Who has to log in again has been refused nothing.
      if (logOuts !== countLogOuts()) return 'lost';
      // An answer that can't be taken into the form fails each time: it must not keep the form back for good.
      return isAxiosError(failure) ? 'lost' : 'refused';
    },
  );
  const change = { ask, outcome };
  open.set(event, change);
  const answer = await outcome;
  if (isAnswered(answer) && open.get(event) === change) {
    open.delete(event);
    if (answer === 'asked back') askedBack += 1;
  }
  return answer;
}

/** Milliseconds after a failure: the toast that told of it has gone by then. */
export const LATER = 2500;

/**
 * The same, but what has failed on its way is also asked for once more when the user has read of it. Gives whether the answer
 * has come.
 */
export async function completeSoon(event: string, ask: Change['ask']): Promise<boolean> {
  const logOuts = countLogOuts();
  const outcome = await completeChange(event, ask);
  if (outcome !== 'lost' || logOuts !== countLogOuts()) return outcome === 'answered';
  return completeLater(event, ask);
}

/** Asks once more for what the form lacks, when the user has read of it. Gives whether the answer has come. */
export async function completeLater(event: string, ask: Change['ask']): Promise<boolean> {
  await pause(LATER);
  const now = open.get(event);
  // A newer question of its kind may have taken its place.
  if (now?.ask !== ask) return true;
  // Somebody who couldn't wait may have asked, and been refused.
  const outcome = await now.outcome;
  return (outcome === 'lost' ? await completeChange(event, ask) : outcome) === 'answered';
}

/**
 * Gives what the server answers, or else `refused` where it refuses: the user has read why. Who has to log in again, or has
 * declined what the server asked, has been refused nothing.
 */
export async function unlessRefused<Answer, Refused = undefined>(
  ask: () => Promise<Answer>,
  refused?: Refused,
): Promise<Answer | Refused> {
  const logOuts = countLogOuts();
  try {
    return await ask();
  } catch (failure) {
    if (failure instanceof Error || failure === DECLINED || logOuts !== countLogOuts()) throw failure;
    return refused as Refused;
  }
}

/** The form lacks something that is asked for before it is posted. */
export const leaveIncomplete = (event: string, ask: Change['ask']): void =>
  void open.set(event, { ask, outcome: Promise.resolve('lost') });

/** Whether the server has said nothing to what it was asked: it can't be reached, or the user has to log in first. */
const isUnanswered = (failure: unknown, logOuts: number) =>
  logOuts !== countLogOuts() ||
  (isAxiosError(failure) &&
    ![AxiosError.ERR_BAD_RESPONSE, AxiosError.ERR_BAD_REQUEST].includes(failure.code ?? ''));

/** After so many failures, the first one included, the user may do without what the form lacks. */
const CHANCES = 3;

/**
 * For what the form isn't saved without, and has failed to get once. A server that answers each time, but never with that,
 * would hold the form for good: then the user is asked whether to try again. While nobody answers, the form waits.
 */
export function orDoWithout(
  ask: Change['ask'],
  question: string,
  doWithout: () => void = () => {},
): Change['ask'] {
  let failures = 1;
  return async function again(): ReturnType<Change['ask']> {
    const logOuts = countLogOuts();
    try {
      return await ask();
    } catch (failure) {
      if (failure === DECLINED || isUnanswered(failure, logOuts)) throw failure;
      failures += 1;
      // A refusal holds the form, too.
      if (failures < CHANCES) throw new AxiosError(String(failure));
    }
    if (await agrees(question)) return again();
    doWithout();
    // He looks at the form without it before he saves.
    return 'asked back';
  };
}

/** Whether the form lacks what the last change of this kind brings; without an event, of any kind. */
export const isIncomplete = (event?: string) => (event === undefined ? open.size > 0 : open.has(event));

/**
 * Waits for what the form lacks. Gives false when the server can't be reached or has asked back, or when the answers have
 * changed what the user sees as chosen. The user has been told of either. What the server refuses again is left to its own
 * check of the form.
 */
export const completeForm = (): Promise<boolean> => completeAsSeen(completeChanges);

let completing: Promise<boolean> | undefined;

/**
 * The same where nothing is posted yet: the user sees for himself what the answers change. All who wait at the same time wait
 * for the same answers.
 */
export const completeChanges = (): Promise<boolean> => (completing ??= completeAll());

async function completeAll(): Promise<boolean> {
  /** What has failed is asked once more. */
  const askedAgain = new Set<Change>();
  const refused = new Set<Change>();
  const before = askedBack;
  // It isn't known as the one to wait for until the call has ended.
  await undefined;
  try {
    for (;;) {
      const next = [...open].find(([, change]) => !refused.has(change));
      if (!next) return true;
      const [event, change] = next;
      const outcome = await change.outcome;
      if (askedBack !== before) return false;
      // It has come, or was changed once more meanwhile.
      if (open.get(event) !== change) continue;
      if (!askedAgain.has(change)) {
        void completeChange(event, change.ask);
        askedAgain.add(open.get(event)!);
      } else if (outcome === 'lost') return false;
      else refused.add(change);
    }
  } finally {
    // Who asks from now on may have changed something else.
    completing = undefined;
  }
}

/** The user does without what the change would have brought. */
export const forgetChange = (event: string): void => void open.delete(event);

/** What the form still lacks belongs to what is saved by now. */
export const forgetChanges = (): void => open.clear();
