/** Questions to the server that may be asked again before they are answered, and whose answers may change places. */
import { toRaw } from 'vue';

interface Call {
  end: Promise<void>;
  /** The next question of the same asker. */
  newer?: Call;
}

const yesOrNo = [() => true, () => false] as const;

/**
 * Makes a function that asks questions of one kind, such as "the rows of this list" or "the price of this row":
 *
 *     const askPrice = latest();
 *     await askPrice(post(url, envelope), (answer) => setPrice(row, answer), row);
 *
 * The answer goes to `use`. When the same asker has asked again meanwhile, it is dropped, and so is a failure;
 * the call then ends with the newer one, so that what follows it finds the newest answer in place. Questions
 * without an asker replace each other. A newer question that fails takes nothing away: the older answer counts.
 */
export function latest() {
  const calls = new Map<unknown, Call>();

  return function ask<T>(question: Promise<T>, use: (answer: T) => unknown, asker?: unknown): Promise<void> {
    const end = question.then(
      async (answer) => {
        const isOvertaken = call.newer && (await call.newer.end.then(...yesOrNo));
        if (!isOvertaken) await use(answer);
      },
      (failure: unknown) => {
        if (call.newer) return call.newer.end;
        throw failure;
      },
    );
    const call: Call = { end };
    const key = toRaw(asker);
    const before = calls.get(key);
    if (before) before.newer = call;
    calls.set(key, call);
    return end;
  };
}

/**
 * Makes a function that asks what an event changes. Each answer counts as soon as it is there; only one that comes
 * after a newer one of the same event is dropped. `use` also learns whether a newer one is still to come.
 */
export function inOrder() {
  const turns = new Map<string, { asked: number; used: number }>();

  return async function ask<T>(
    question: Promise<T>,
    use: (answer: T, isOvertaken: boolean) => unknown,
    event: string,
  ): Promise<void> {
    const turn = turns.get(event) ?? { asked: 0, used: 0 };
    turns.set(event, turn);
    const mine = (turn.asked += 1);
    const answer = await question;
    if (mine < turn.used) return;
    turn.used = mine;
    await use(answer, mine < turn.asked);
  };
}

/**
 * Makes a function that asks what belongs to the newest of the user's choices. Answers to earlier ones are dropped, also
 * when the newest question fails: they would stand under a choice that isn't theirs.
 */
export function ofNewest() {
  let newest: unknown;

  return async function ask<T>(question: Promise<T>, use: (answer: T) => unknown): Promise<void> {
    newest = question;
    const answer = await question;
    if (newest === question) await use(answer);
  };
}
