/*
 * Checks the colour class that a status word gets, from Chinese text and from words translated
 * back into Chinese.
 */
import { beforeEach, expect, test } from 'vitest';
import { languageText, openFakePage } from '@/shell/fake-page';
import { currentWindow } from '@/shell/surface';
import { statusClass, statusTags } from './status-tags';

beforeEach(() => void openFakePage());

// Brackets go first, so 【已关闭】 matches an exact word before the held 已 could make it a success.
test.each([
  ['审批中', 'ing'],
  ['已完成', 'success'],
  ['未通过', 'failed'],
  ['延期', 'failed'],
  ['通过', 'success'],
  ['【已关闭】', 'default'],
  ['<span class="x">草稿</span>', 'noneed'],
  ['已响应', 'yellow'],
  ['Other', 'default'],
  [' ', 'empty'],
  [undefined, 'empty'],
  [5, 'default'],
])('the status %s has the class %s', (text, name) => {
  expect(statusClass(text)).toBe(name);
});

test('statuses are known in other languages, also several in one', () => {
  openFakePage({}, { language: languageText({ 待审批: 'Pending', 已作废: 'Void' }) });
  window.__currwin = currentWindow();
  // The bar separates two tags; the second becomes 已作废，待审批, where 作废 wins because failed words are
  // tried before 待 and 已.
  expect(statusTags('Pending|Void，Pending').map(({ className }) => className)).toEqual([
    'list-status-ing',
    'list-status-failed',
  ]);
});
