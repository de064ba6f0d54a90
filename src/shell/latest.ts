/** Questions to the server whose answer counts only until the same thing is asked again. */
import { toRaw } from 'vue';

/**
 * Makes a function that asks questions of one kind, such as "the rows of this list" or "the price of this row":
 *
 *     const askPrice = latest();
 *     await askPrice(post(url, envelope), (answer) => setPrice(row, answer), row);
 *
 * The answer goes to `use`. When the same asker has asked again meanwhile, it is dropped, and so is a failure;
 * the call then ends with the newer one, so that what follows it finds the newest answer in place. Questions
 * without an asker replace each other.
 */
export function latest() {
  const calls = new Map<unknown, Promise<void>>();

  return function ask<T>(question: Promise<T>, use: (answer: T) => unknown, asker?: unknown): Promise<void> {
    const key = toRaw(asker);
    const call = question.then(
      async (answer) => {
        if (calls.get(key) !== call) return calls.get(key);
        await use(answer);
      },
      (failure: unknown) => {
        if (calls.get(key) !== call) return calls.get(key);
        throw failure;
      },
    );
    calls.set(key, call);
    return call;
  };
}
