/*
 * Runs commands against a mocked `post` and records what follows their answers. The first test
 * gives `runCommand` one answer per row and checks that work waiting for a save goes on only where
 * `savesForm` finds the form saved. The second calls `whenComplete` directly: a tap that cuts a
 * number is dropped for good, and the next one posts.
 */
import { expect, it, vi } from 'vitest';
import { completeChange } from '@/document/form-changes';
import { onceSaved } from '@/document/saved';
import type { InputControl } from '@/fields/input-control';
import { leaveInput } from '@/fields/leave-input';
import { openFakePage } from '@/shell/fake-page';
import { post } from '@/shell/requests';
import { runCommand, whenComplete } from './commands';
import { asks } from './server-questions';

// `readsAsSuccess` stays real, since `savesForm` needs it to tell 保存成功 from a refusal.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const question = '<ajaxscript>var breakcallbacksign=\'a\';var result=(window.confirm("?")?1:0);</ajaxscript>';
const callback = (callback: object) => ({ body: { callback } });

it.each([
  ['a question', 'SysBillSave', question, false],
  ['a sheet that asks for more', 'SysBillSave', callback({ newbill: { layers: [{}] } }), false],
  ['a refusal', 'SysBillSave', callback({ scripttext: 'ui.toast("库存不足")' }), false],
  ['a failure', 'SysBillSave', undefined, false],
  ['another command', 'SysBillCallBack', callback({ scripttext: 'ui.close()' }), false],
  ['success', 'SysBillSave', callback({ scripttext: 'ui.toast("保存成功")' }), true],
])('what waits for the save goes on after %s: %s', async (_, cmdkey, answer, isSaved) => {
  openFakePage();
  vi.mocked(post).mockResolvedValue(answer);
  const steps: string[] = [];
  onceSaved(async () => void steps.push('saved'));
  // The button has no cmdkey, so `isSave` can go only by the one in the envelope.
  const envelope = window.getParams({}, 'bill', 'init', cmdkey);
  const closes = () => void steps.push('closes');
  await runCommand({ url: '', envelope, button: {} }, [asks(closes), closes]);
  expect(steps.filter((step) => step === 'saved').length > 0).toBe(isSaved);
  // `formIsSaved` is awaited before the steps are followed, so `saved` comes before `closes` even
  // on success.
  expect(steps[steps.length - 1]).toBe('closes');
});

it('a tap that cuts a number posts nothing, however late the server and whatever is tapped meanwhile', async () => {
  vi.useFakeTimers();
  openFakePage();
  const input = { typed: '9', format: () => void (ui.showToast('不可高于上限:5'), (input.typed = '5')) };
  const postForm = vi.fn();
  let answer!: () => void;
  void completeChange('quantity', () => new Promise((resolve) => (answer = resolve)));
  leaveInput(input as InputControl);
  // `isRead` is looked at during this call, before any wait. Looked at after the server's answer,
  // it would find the notice already tapped away, and the form would go out.
  const first = whenComplete(postForm);
  vi.advanceTimersByTime(1000);
  document.dispatchEvent(new Event('pointerdown'));
  answer();
  vi.useRealTimers();
  await first;
  expect(postForm).not.toHaveBeenCalled();
  await whenComplete(postForm);
  expect(postForm).toHaveBeenCalledOnce();
});
