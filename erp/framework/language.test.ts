/*
 * Checks which texts inEnglish takes for quantities.
 */
import { expect, test } from 'vitest';
import { addEnglish, inEnglish } from './language.ts';

test('quantities have their unit in English, and what only looks like one stays as it is', () => {
  addEnglish({ 套: 'sets', 件: 'packages', 月: 'Month' });
  // 件 and 月 have English words but aren't measured units, so their texts stay Chinese.
  const texts = ['883套', 'add("12.50 套")', '46件', '12月'];
  expect(inEnglish(texts)).toEqual(['883 sets', 'add("12.50 sets")', '46件', '12月']);
});
