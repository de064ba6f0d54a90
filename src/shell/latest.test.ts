/*
 * Settles questions in a chosen order and records which answers get used. The first three tests
 * take latest, where a newer answer displaces an older one but a newer failure doesn't; the last
 * takes ofNewest, where asking again is enough to drop what came before.
 */
import { reactive } from 'vue';
import { expect, test } from 'vitest';
import { latest, ofNewest } from './latest';

/** A question whose answer the test gives. */
function question() {
  // The promise runs its callback at once, so both functions are set before they are returned.
  let answer!: (text: string) => void;
  let fail!: (error: Error) => void;
  const asked = new Promise<string>((resolve, reject) => ([answer, fail] = [resolve, reject]));
  return { asked, answer, fail };
}

test('an answer that comes after a newer one is dropped, row by row', async () => {
  const ask = latest();
  const [first, second, other] = [question(), question(), question()];
  const [a, b] = [{ price: '' }, { price: '' }];
  const calls = [
    ask(first.asked, (text) => (a.price = text), a),
    ask(other.asked, (text) => (b.price = text), b),
    // A row is the same one when the page has made it reactive.
    ask(second.asked, (text) => (a.price = text), reactive(a)),
  ];
  // The newer question of row a ends first. When "old" arrives, its call finds that newer one
  // ended well and drops it; row b has an asker of its own and isn't touched.
  second.answer('new');
  await calls[2];
  first.answer('old');
  other.answer('of b');
  await Promise.all(calls);
  expect([a.price, b.price]).toEqual(['new', 'of b']);
});

test('an overtaken call ends with the newer one, and hides its own failure', async () => {
  const ask = latest();
  const [first, second] = [question(), question()];
  const steps: string[] = [];
  const calls = [
    ask(first.asked, () => steps.push('first')).then(() => steps.push('end of first')),
    ask(second.asked, () => steps.push('second')),
  ];
  first.fail(new Error('late'));
  // A timer fires after the waiting promise callbacks have run, so the empty list proves that the
  // first call is still held by the second.
  await new Promise((done) => void setTimeout(done));
  expect(steps).toEqual([]);
  // An empty answer is an answer too: it is used, and only then do both calls end.
  second.answer('');
  await Promise.all(calls);
  expect(steps).toEqual(['second', 'end of first']);
  // With no newer call to wait for, the failure reaches the caller.
  await expect(ask(Promise.reject(new Error('refused')), () => {})).rejects.toThrow('refused');
});

test('an answer counts when the newer question fails', async () => {
  const ask = latest();
  const [first, second] = [question(), question()];
  const used: string[] = [];
  const calls = [
    ask(first.asked, (text) => used.push(text)),
    expect(ask(second.asked, (text) => used.push(text))).rejects.toThrow('busy'),
  ];
  // This answer isn't used yet: it waits for the newer question, whose failure then lets it count.
  first.answer('first');
  second.fail(new Error('busy'));
  await Promise.all(calls);
  expect(used).toEqual(['first']);
});

test('of several choices only the newest one is answered, also by a failure', async () => {
  const ask = ofNewest();
  const used: string[] = [];
  const use = (answer: string) => void used.push(answer);
  const [first, second, third] = [question(), question(), question()];
  const late = ask(first.asked, use);
  const lost = ask(second.asked, use);
  // The failed question remains the newest, so "2024" is dropped although nothing has replaced it.
  second.fail(new Error('lost'));
  await expect(lost).rejects.toThrow('lost');
  first.answer('2024');
  await late;
  third.answer('2023');
  await ask(third.asked, use);
  expect(used).toEqual(['2023']);
});
