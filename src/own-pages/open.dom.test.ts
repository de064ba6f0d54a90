/*
 * Checks that a page opened by its host waits for the plusready event, and begins its work a
 * single time though the event comes twice.
 */
import { expect, test, vi } from 'vitest';
import { loadOnFakeHost } from '@/bridge/fake-host';
import { openFakePage } from '@/shell/fake-page';
import { openHostPage } from './open';

test('a page that its host has opened begins once, also where the host knows of no web view for it', async () => {
  const { answers } = openFakePage();
  loadOnFakeHost({ ...answers, currentWebview: null });
  const onPageLoad = vi.fn();
  openHostPage({ onPageLoad }, () => null);
  expect(onPageLoad).not.toHaveBeenCalled();
  for (let call = 0; call < 2; call += 1) document.dispatchEvent(new Event('plusready'));
  await vi.waitFor(() => expect(onPageLoad).toHaveBeenCalledOnce());
  // The timer of the message poll would otherwise go on running after the test.
  clearInterval(app.MessagePoll.TimerHank);
});
