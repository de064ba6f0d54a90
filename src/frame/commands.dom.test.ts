import { expect, it, vi } from 'vitest';
import { onceSaved } from '@/document/saved';
import { openFakePage } from '@/shell/fake-page';
import { post } from '@/shell/requests';
import { runCommand } from './commands';
import { asks } from './server-questions';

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
  const envelope = window.getParams({}, 'bill', 'init', cmdkey);
  const closes = () => void steps.push('closes');
  await runCommand({ url: '', envelope, button: {} }, [asks(closes), closes]);
  expect(steps.filter((step) => step === 'saved').length > 0).toBe(isSaved);
  expect(steps[steps.length - 1]).toBe('closes');
});
