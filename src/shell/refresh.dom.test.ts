import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from './fake-page';
import type { Field } from './page-document';
import { tellSoon } from './refresh';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test('fields are set by their keys', () => {
  openFakePage();
  const fields: Field[] = [{ dbname: 'age', value: 5 }, { id: 'name', value: 'a' }, { dbname: 'sex' }];
  window.newApp = { bill: { groups: [{ fields }] } };
  window.updateFieldByKeys(null);
  window.updateFieldByKeys({ age: 0, name: '' });
  expect(fields.map(({ value, text }) => [value, text])).toEqual([
    [0, 0],
    ['', ''],
    [undefined, undefined],
  ]);
});

const close = () => window.host!.webview.currentWebview()!.close();

test.each([
  ['waits for the notice', false, ['told', 'closed']],
  ['leaves before', true, ['left', 'told']],
])('other pages hear of a change once, whether the user %s', (_case, leaves, expected) => {
  openFakePage();
  const steps: string[] = [];
  tellSoon(
    1000,
    () => steps.push('told'),
    () => {
      steps.push('closed');
      close();
    },
  );
  vi.advanceTimersByTime(500);
  if (leaves) {
    steps.push('left');
    close();
  }
  vi.advanceTimersByTime(1000);
  expect(steps).toEqual(expected);
});
