import { expect, test } from 'vitest';
import { ListWindow } from './list-window';

const keys = ['a', 'b', 'c', 'd', 'e'];

test.each([
  ['the beginning', 0, 150, { start: 0, end: 2, before: 0, after: 300 }],
  ['the middle', 150, 250, { start: 1, end: 3, before: 100, after: 200 }],
  ['the end', 450, 900, { start: 4, end: 5, before: 400, after: 0 }],
  ['nothing, above it', -500, -100, { start: 0, end: 0, before: 0, after: 500 }],
  ['nothing, below it', 600, 900, { start: 5, end: 5, before: 500, after: 0 }],
])('draws what is near the screen: %s', (_, top, bottom, expected) => {
  expect(new ListWindow(100).range(keys, top, bottom)).toEqual(expected);
});

test('entries keep the height that they had; that of the others is guessed from them', () => {
  const list = new ListWindow(100);
  list.measure('a', 50);
  list.measure('b', 150);
  list.measure('b', 250);
  expect(list.offset(keys, 3)).toBe(400);
  list.learn();
  expect(list.range(keys, 60, 310)).toEqual({ start: 1, end: 3, before: 50, after: 300 });
  expect(list.offset(keys, 3)).toBe(450);
});
