import { expect, test } from 'vitest';
import { Sum } from './sum';

test.each([
  [[0.1, 0.2], 0.3],
  [Array<number>(1000).fill(0.1), 100],
  [Array.from({ length: 3000 }, (_, n) => (n % 3 ? 1.1 : 99999.99)), 100002190],
  [[1e12, 0.01, -1e12], 0.01],
])('a sum of decimal numbers is what it is on paper', (values, total) => {
  const sum = new Sum();
  for (const value of values) sum.add(value);
  expect(sum.value).toBe(total);
});
