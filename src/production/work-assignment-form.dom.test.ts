/*
 * Follows the deletion of one assignment through `QuestionExec`, with `post` mocked and the user's
 * answers given by a spy on `ui.confirm`. The steps build on each other on one open page: no
 * question, a refusal, a lost request, a question from the server that is declined, and at last
 * success, which closes the page.
 */
import { expect, test, vi } from 'vitest';
import { isBusy } from '@/frame/commands';
import { question } from '@/frame/fake-bill';
import { runScript } from '@/frame/reply-steps';
import { openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import { isOnWay } from '@/shell/leaving';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

test('an assignment is deleted once the user agrees; the page stays when that fails', async () => {
  const url = 'http://erp/sysn/view/producev2/WorkAssign/MobileWorkAssignAdd.ashx?ord=7';
  openFakePage({ qvml: { header: {}, body: {}, url } as PageDocument, url }, { hosturl: 'http://erp/sysa' });
  await import('./scripts/view/producev2/workassign/mobileworkassignadd');
  vi.useFakeTimers();
  const confirm = vi.spyOn(ui, 'confirm');
  const close = vi.spyOn(ui, 'close').mockImplementation(() => {});
  const ask = async (question: string, answer: 'confirm' | 'cancel') => {
    confirm.mockResolvedValue(answer);
    runScript(`window.QuestionExec(7,1,'${question}')`);
    // Advancing the fake clock asynchronously also lets the promises between the timers run.
    await vi.advanceTimersByTimeAsync(500);
  };

  await ask('', 'confirm');
  expect(confirm).not.toHaveBeenCalled();
  await ask('有后续单据，是否删除？', 'cancel');
  expect(post).not.toHaveBeenCalled();

  let lose!: (failure: Error) => void;
  // The request is held open so that the busy state can be seen, and is then made to fail by hand.
  vi.mocked(post).mockReturnValueOnce(new Promise((_, reject) => (lose = reject)));
  await ask('是否删除？', 'confirm');
  // It goes out once, and who goes back meanwhile reads what is wrong.
  expect([isBusy(), isOnWay()]).toEqual([true, true]);
  lose(new Error('lost'));
  // The server may have a question of its own.
  vi.mocked(post).mockResolvedValueOnce(question('继续吗？'));
  // The first answer agrees to the deletion, the second declines what the server asks, so the page
  // has to stay.
  confirm.mockResolvedValueOnce('confirm').mockResolvedValueOnce('cancel');
  runScript("window.QuestionExec(7,1,'是否删除？')");
  await vi.advanceTimersByTimeAsync(500);
  expect(close).not.toHaveBeenCalled();
  // No prepared answer is left: the bare mock returns undefined, and the page closes on it.
  await ask('是否删除？', 'confirm');
  expect(close).toHaveBeenCalledOnce();
  // 7 and 1 are the first two arguments that `QuestionExec` was called with.
  const values = { waid: 7, hasNexts: 1, __msgid: 'HandleWorkAssignDel_Single' };
  expect(lastRequest()).toMatchObject({ url, values });
});
