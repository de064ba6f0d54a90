/*
 * Sends messages between pages through numbered slots in `localStorage` and checks who gets them,
 * how often and in which order. Time is faked and stands still unless a test moves it, so messages
 * sent in a row share one millisecond. Polling is done by hand, except where a tap has to do it,
 * and a new `createMessagePoll` plays the part of another page that has just opened.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from './fake-page';
import { createMessagePoll, lineToNewPage, startMessagePoll, takeLine } from './messages';

const time = (slot: number) => localStorage.getItem(`__sendMessage_SenderTime${slot}`);
const name = (slot: number) => localStorage.getItem(`__sendMessage_MessageId${slot}`);
/**
 * The number of the highest slot in use, as text: '4' after five messages, null in an empty
 * storage.
 */
const highest = () => localStorage.getItem('__sendMessage_MaxSafeCount');
const send = (count: number) => {
  for (let i = 0; i < count; i++) app.sendMessage('n', i);
};
/**
 * Looks the poll up at each call, so a test that replaces `app.MessagePoll` polls the new one.
 */
const poll = () => app.MessagePoll.TryRecSystemMessage();

// The clock is faked before the page opens, so that the page starts at the same instant as the
// first messages. The returned function is the runner's cleanup.
beforeEach(() => {
  vi.useFakeTimers({ now: 1_700_000_000_000 });
  localStorage.clear();
  openFakePage({}, {});
  return () => vi.useRealTimers();
});

test('every page gets a message once, by name and in any letter case', () => {
  const [first, second] = [vi.fn(), vi.fn()];
  app.addMessageEvent('SysRefresh', first);
  app.addMessageEvent('sysrefresh', second);
  // In the millisecond in which the page started, and in one millisecond.
  app.sendMessage('SYSREFRESH', { recid: 7 });
  app.sendMessage('sysRefresh');
  expect(name(0)).toBe('SYSREFRESH');
  poll();
  // The second round must bring nothing new.
  poll();
  expect(first.mock.calls).toEqual([[{ recid: 7 }], [null]]);
  expect(second).not.toHaveBeenCalled();

  app.sendMessage('SysRefresh');
  // This poll starts in the very millisecond of the last message and still must not take it.
  app.MessagePoll = createMessagePoll();
  const late = vi.fn();
  app.addMessageEvent('SysRefresh', late);
  poll();
  expect(late).not.toHaveBeenCalled();
});

test('a page that opens takes what was sent to it before, and takes everything once', () => {
  // This `send` hides the helper above and writes to the line of the page to come.
  const [send, take] = [lineToNewPage('code'), vi.fn()];
  send('while it loads');
  app.MessagePoll = createMessagePoll();
  send('before it listens');
  poll();
  send('unseen');
  // By now the queue has let go of the first.
  vi.advanceTimersByTime(5000);
  app.sendMessage('other');
  takeLine('code', take);
  expect(take).not.toHaveBeenCalled();
  // What was waiting is handed over by a timer without delay, not within `takeLine`.
  vi.advanceTimersByTime(0);
  poll();
  send('later');
  poll();
  expect(take.mock.calls.flat()).toEqual(['while it loads', 'before it listens', 'unseen', 'later']);
});

test('a tap finds what another page has sent just before', () => {
  startMessagePoll(app.MessagePoll);
  const taken: string[] = [];
  app.addMessageEvent<string>('chosen', (choice) => void taken.push(choice));
  app.sendMessage('chosen', 'bolts');
  document.body.addEventListener('click', () => taken.push('saved'), { once: true });
  // No poll and no passing time: the click alone has to fetch the message, and before its own
  // listener runs.
  document.body.click();
  expect(taken).toEqual(['bolts', 'saved']);
});

test('a failing handler shows its error and keeps nothing else from being handled', () => {
  const toast = vi.spyOn(ui, 'toast').mockReturnValue();
  const next = vi.fn();
  const error = new Error('broken');
  app.addMessageEvent('a', () => {
    throw error;
  });
  app.addMessageEvent('b', next);
  app.sendMessage('a');
  app.sendMessage('b', 1);
  // Slot 1 holds the message "b", whose datum is now cut short, so its handler gets null instead
  // of 1.
  localStorage.setItem('__sendMessage_PostData1', '{');
  poll();
  expect(toast).toHaveBeenCalledWith(error);
  expect(next).toHaveBeenCalledWith(null);
});

test('a full storage stops nothing, and the user is told once', () => {
  const alert = vi.spyOn(window, 'alert').mockReturnValue();
  // The method lives on the prototype, so every write to the storage fails until it is restored.
  const write = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError');
  });
  app.sendMessage('chosen', 'bolts');
  lineToNewPage('code')('PG00001');
  write.mockRestore();
  expect(alert.mock.calls).toEqual([['手机的存储空间已满，请清理后重试']]);
});

test('where the time of the last message is unreadable, each still comes once', () => {
  localStorage.setItem('__sendMessage_LastSendTime', 'undefined');
  app.MessagePoll = createMessagePoll();
  const take = vi.fn();
  app.addMessageEvent('n', take);
  send(1);
  // Spoiled a second time, because sending has come in between.
  localStorage.setItem('__sendMessage_LastSendTime', 'undefined');
  poll();
  poll();
  expect(take).toHaveBeenCalledOnce();
});

test('fifty slots are filled, then the free ones below, then the oldest', () => {
  const received = vi.fn();
  app.addMessageEvent('n', received);
  send(5);
  expect([name(4), name(5), highest()]).toEqual(['n', null, '4']);
  vi.advanceTimersByTime(3000);
  send(45);
  expect([name(49), highest()]).toEqual(['n', '49']);
  vi.advanceTimersByTime(2000);
  // The first five have ended; the last slot is still live.
  const free = time(0);
  // At 5000 ms the first five have ended, so slot 0 is used again and slot 1 is already empty; the
  // highest number stays 49.
  send(1);
  expect([time(0) === free, time(1), highest()]).toEqual([false, null, '49']);
  send(4);
  const [oldest, newer] = [time(5), time(6)];
  // All fifty slots are live now, so slot 5, the first of those sent at 3000 ms, gives way and
  // slot 6 stays.
  send(1);
  expect([time(5) === oldest, time(6)]).toEqual([false, newer]);
  poll();
  // Six of them took the places of messages that nobody had fetched.
  expect(received).toHaveBeenCalledTimes(50);

  vi.advanceTimersByTime(31000);
  poll();
  // Once everything has ended, the counters go as well, and numbering begins again at 0.
  expect(localStorage).toHaveLength(0);
  send(1);
  expect([name(0), highest()]).toEqual(['n', '0']);
});
