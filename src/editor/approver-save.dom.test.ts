import { expect, test, vi } from 'vitest';
import { question } from '@/frame/fake-bill';
import { allRequests } from '@/shell/fake-post';
import { post } from '@/shell/requests';
import { saveWithApprovers } from './approver-save';
import { openEditor } from './fake-editor';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

test('a question after the choice of approvers is asked, and the same values go out again', async () => {
  const page = openEditor({ groups: [] });
  page.newApproversDatas = [{ dbname: 'man' }, { dbname: 'level', value: 2 }];
  vi.mocked(post).mockResolvedValueOnce(question('好吗', 's1'));
  ui.confirm = vi.fn(async () => 'confirm' as const);
  const datas = { dbname: 'man', commandbuttons: [{ dbname: 'bill.dosave', cmdkey: 'bill.dosave' }] };
  await saveWithApprovers({ selectData: [{ v: 4 }, { v: 5 }], datas } as never);

  expect(ui.confirm).toHaveBeenCalledWith('好吗', expect.anything());
  const chosen = { man: '4,5', level: 2 };
  expect(allRequests()).toMatchObject([
    { cmdkey: 'SysBillSave', values: chosen },
    { cmdkey: 'SysBillSave', values: { ...chosen, sysbreakscriptitem_s1: '1' } },
  ]);
});
