/*
 * Sends, polls and handles messages of older pages over a faked host store, with a fake clock and
 * each poll made by hand. Slot contents are read from `store`, while the highest slot number lies
 * in `localStorage`. Both are renewed before each test, so slot 1 is free at the start.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openOlderPage } from './fake-older-page';
import { app } from './surface';

let store: Record<string, string | null>;
const poll = () => app.MessagePoll.TryRecSystemMessage();
const highest = () => localStorage.getItem('__sendMessage_MaxSafeCount');

beforeEach(() => {
  vi.useFakeTimers({ now: 1_700_000_000_000 });
  vi.spyOn(console, 'log').mockReturnValue();
  localStorage.clear();
  ({ store } = openOlderPage());
  return () => vi.useRealTimers();
});

test('a message names its sender, and a newer one of the same name takes its place', () => {
  const [first, second] = [vi.fn(), vi.fn()];
  app.addMessageEvent('RefreshBillPageList', first);
  app.addMessageEvent('REFRESHBILLPAGELIST', second);
  app.sendMessage('refreshbillpagelist', 1);
  app.sendMessage('refreshbillpagelist', { recid: 2 });
  // The second send has the same name and sender, so it overwrites slot 1 and the highest number
  // stays 1.
  expect([store.__sendMessage_MessageId1, highest()]).toEqual(['refreshbillpagelist', '1']);
  poll();
  poll();
  expect(first.mock.calls).toEqual([[{ recid: 2 }, 'h_page']]);
  expect(second).not.toHaveBeenCalled();
  // Once 30002 ms have passed, a poll empties the slot and its bookkeeping in both stores.
  vi.advanceTimersByTime(30002);
  poll();
  expect([store.__sendMessage_MessageId1, localStorage.length]).toEqual([undefined, 0]);
});

test('what pages of the client send in the same slots is theirs, and the other way round', () => {
  const take = vi.fn();
  app.addMessageEvent('old', take);
  app.sendMessage('old', 1);
  poll();
  // A client's page fills the slot anew.
  localStorage.setItem('__sendMessage_MessageId1', 'new');
  // The slot now has a newer time, but its name in `localStorage` marks it as the client's, so the
  // handler isn't called again.
  localStorage.setItem('__sendMessage_SenderTime1', String(Date.now() + 10));
  poll();
  expect(take).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(5000);
  app.sendMessage('old', 2);
  // Writing to the slot removes the client's keys first; otherwise the older message would stay
  // hidden behind them.
  expect(localStorage.getItem('__sendMessage_MessageId1')).toBeNull();
  poll();
  expect(take).toHaveBeenLastCalledWith(2, 'h_page');
});
