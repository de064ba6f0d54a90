import { beforeEach, expect, test, vi } from 'vitest';
import { type FakePage, languageText, openFakePage } from './fake-page';

let page: FakePage;
beforeEach(() => {
  vi.useFakeTimers();
  page = openFakePage({}, {});
  return () => vi.useRealTimers();
});

const shown = () => document.querySelector('.toast-box.shown')?.textContent;
const buttons = (box: ParentNode = document) => [...box.querySelectorAll<HTMLElement>('button')];

test('a new toast replaces the old one and stays its full time', () => {
  ui.toast(null);
  expect(shown()).toBeUndefined();
  ui.toast(new Error('first'));
  vi.advanceTimersByTime(1500);
  ui.success('a\\nb');
  expect(shown()).toBe('a\nb');
  vi.advanceTimersByTime(1900);
  expect(shown()).toBe('a\nb');
  vi.advanceTimersByTime(100);
  expect(shown()).toBeUndefined();

  ui.showToast('stays', 3);
  expect(document.querySelector('#toast-box > #toast-ctx')?.className).toBe('toast-3');
  vi.advanceTimersByTime(60000);
  expect(shown()).toBe('stays');
  const below = vi.fn();
  document.body.addEventListener('click', below, { once: true });
  document.querySelector<HTMLElement>('.toast-box')!.click();
  expect(shown()).toBeUndefined();
  expect(below).not.toHaveBeenCalled();
});

test('each message box answers for itself, with the kind of its button', async () => {
  const first = ui.confirm('1', { btns: ['取消', { text: '删除', className: 'x' }, '确认'] });
  const second = ui.confirm('2', { title: 'T' });
  const [one, two] = document.querySelectorAll('.msg-mask');
  expect(buttons(one).map((button) => button.className)).toEqual([
    'msg-btn msg-cancel-btn',
    'msg-btn x',
    'msg-btn',
  ]);
  expect(two!.textContent).toBe('T2确定');
  buttons(one)[1]!.click();
  expect(await first).toBe('delete');
  expect(document.querySelectorAll('.msg-mask')).toHaveLength(1);
  buttons(two)[0]!.click();
  expect(await second).toBe('confirm');
  const empty = ui.confirm('3', { btns: [] });
  buttons()[0]!.click();
  expect(await empty).toBe('confirm');
});

/** Gives false when the page takes the key. */
const pressBack = () =>
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', cancelable: true }));

test('the back key answers the box on top, and then belongs to the host', async () => {
  const question = ui.confirm('1', { btns: ['取消', '删除'] });
  const notice = ui.confirm('2');
  expect([pressBack(), await notice]).toEqual([false, 'confirm']);
  expect([pressBack(), await question]).toEqual([false, 'cancel']);
  expect(pressBack()).toBe(true);
});

test('the older box stays open as long as its answer says so', () => {
  const answer = vi.fn((given: { index: number; disclose: boolean }) => {
    given.disclose = given.index === 0;
  });
  app.confirm('<b>a</b>\nb', answer, 'T', ['1', '2', '3', '4']);
  expect(document.querySelector('.confirm-mask')!.textContent).toBe('T<b>a</b>\nb123');
  buttons()[0]!.click();
  expect(document.querySelector<HTMLElement>('.confirm-mask')!.hidden).toBe(false);
  buttons()[2]!.click();
  expect(document.querySelector('.confirm-mask')).toBeNull();
  expect(answer.mock.calls.map(([{ index }]) => index)).toEqual([0, 2]);
});

test('of two older boxes each answers for itself, also when one fails or asks again', () => {
  const [first, second] = [vi.fn(), vi.fn()];
  app.confirm('1', first);
  app.confirm('2', second);
  expect(ui.plus_nativeUI_confirm_fun).toBe(second);
  const mask = document.getElementById('ui_confirm_mask')!;
  const [one, two] = mask.querySelectorAll('.confirm-box');
  first.mockImplementation(() => app.confirm('3'));
  buttons(one)[0]!.click();
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([1, 0]);
  expect([mask.hidden, mask.textContent]).toEqual([false, '2确定取消3确定取消']);
  buttons(two)[1]!.click();
  expect(second).toHaveBeenCalledWith({ index: 1, disclose: false });
  ui.plus_nativeUI_confirmclk(null, 0);
  expect(mask.isConnected).toBe(false);
});

test('what a script gives as null is as if it were left out', async () => {
  ui.showToast('notice', null);
  expect(document.getElementById('toast-ctx')!.className).toBe('toast-default');
  const question = ui.confirm('1', null);
  expect(document.querySelector('.msg-box')!.textContent).toBe('提示1确定');
  buttons()[0]!.click();
  expect(await question).toBe('confirm');
  for (const none of [null, []]) {
    app.confirm('2', null, null, none);
    expect(document.querySelector('.confirm-mask')!.textContent).toBe('2确定取消');
    buttons()[0]!.click();
  }
  expect(document.querySelector('.confirm-mask')).toBeNull();
});

test('the error dialog shows its details on demand, with the same buttons in every language', () => {
  page.store.language = languageText({ 查看详情: 'Details', 隐藏详情: 'Hide', 关闭: 'Close' });
  const after = vi.fn();
  ui.ShowErrorDlg('T', 'failed', 'line 7', after);
  const details = document.querySelector<HTMLElement>('.confirm-details')!;
  const [toggle, close] = buttons();
  const states = [0, 1].map(() => {
    toggle!.click();
    return [details.hidden, toggle!.textContent];
  });
  expect(states).toEqual([
    [false, '隐藏详情'],
    [true, '查看详情'],
  ]);
  expect(close!.textContent).toBe('关闭');
  close!.click();
  expect(document.querySelector('.confirm-mask')).toBeNull();
  expect(after).toHaveBeenCalledTimes(3);
});

test('a box can’t lie over other web views: the platform’s alert speaks instead', () => {
  page.answers.children = JSON.stringify([{ uuid: 'child', id: 'c', extras: {} }]);
  const alert = vi.spyOn(window, 'alert').mockReturnValue();
  app.confirm('text', vi.fn(), 'T');
  expect(alert).toHaveBeenCalledWith('T\r\n\r\ntext');
  expect(document.querySelector('.confirm-mask')).toBeNull();
});

const closings = () => page.calls.filter(([, , args]) => String(args).includes('"close"')).length;

test('ui.close leaves time to read', () => {
  ui.close();
  vi.advanceTimersByTime(499);
  expect(closings()).toBe(0);
  vi.advanceTimersByTime(1);
  expect(closings()).toBe(1);
});
