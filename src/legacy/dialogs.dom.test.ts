/*
 * Drives the notices, questions and header panels of an older page through `ui`, `app` and `page`,
 * and reads the results from the document. Each test first opens a page of its own over the fake
 * host. Fake timers stand in for the clock, so the delays can be stepped to the millisecond.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openOlderPage } from './fake-older-page';
import { app, elementById, page, ui } from './surface';

const toast = () => elementById('__sys_ui_toast')?.textContent;
const buttons = () => [...document.querySelectorAll<HTMLElement>('#ui_confirm_mask button')];

beforeEach(() => {
  vi.useFakeTimers();
  // Vitest runs the function that is returned here after each test.
  return () => vi.useRealTimers();
});

test('a notice shows after a moment; a second one changes its words, and goes with it', () => {
  openOlderPage();
  // The text holds a backslash and an n, not a line break, and a delay of 0 counts as the usual 2
  // seconds.
  ui.toast('a\\nb', 0);
  vi.advanceTimersByTime(299);
  expect(toast()).toBeUndefined();
  vi.advanceTimersByTime(701);
  // Called at 1000 ms, so it changes the words at 1300. The first notice came at 300 and its timer
  // still removes the box at 2300.
  ui.toast('second');
  expect(toast()).toBe('a\nb');
  vi.advanceTimersByTime(1299);
  expect(toast()).toBe('second');
  vi.advanceTimersByTime(1);
  expect(toast()).toBeUndefined();
});

test('questions answer by the place of the button; the back key answers none', () => {
  openOlderPage();
  const answer = vi.fn();
  app.confirm('a\nb', answer);
  expect(buttons().map(({ textContent }) => textContent)).toEqual(['确定', '取消']);
  buttons()[1]!.click();
  expect(answer).toHaveBeenCalledWith({ index: 1, disclose: false });
  const agreed = vi.fn();
  ui.qvDialog('c', agreed);
  buttons()[1]!.click();
  // This dialog puts the refusal first, so the button at place 1 agrees, and the callback gets no
  // arguments.
  expect(agreed).toHaveBeenCalledWith();
  ui.alert('e', '');
  expect(elementById('ui_confirm_mask')!.textContent).toBe('温馨提示e确定');
  app.alert('d', answer);
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', cancelable: true }));
  // The one call is the answer from the first question; Escape has added none.
  expect([buttons().length, answer.mock.calls.length]).toEqual([0, 1]);
});

test('buttons of the header get pictures, and open and close their panels', () => {
  openOlderPage(
    {},
    {},
    `<div id="page-header" title="订单"><button ico="back"></button><button for="sort"></button></div>
     <section><div id="sort"></div></section>`,
  );
  page._SysExtTagHandle();
  page._SysExtTagHandle2();
  const header = elementById('page-header')!;
  const [back, sort] = header.querySelectorAll('button');
  expect([back!.className, back!.querySelector('img')!.getAttribute('src')]).toEqual([
    'l',
    '../skin/default/img/icos/toolbar/back.png',
  ]);
  expect(header.querySelector('.page-headertitle')!.textContent).toBe('订单');
  const panel = elementById('sort')!;
  sort!.click();
  expect([panel.className, panel.style.marginTop]).toEqual(['page-tip-show', '48px']);
  sort!.click();
  vi.advanceTimersByTime(400);
  expect(panel.className).toBe('page-tip-hide');
  sort!.click();
  // Bubbles up to the document, where a touch closes the panels.
  document.body.dispatchEvent(new Event('touchstart', { bubbles: true }));
  expect([panel.className, elementById('page-sort-shadow')!.hidden]).toEqual(['page-tip-hide', true]);
});
