import { expect, test, vi } from 'vitest';
import { post } from '@/shell/requests';
import { detailGroup, openEditor } from './fake-editor';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

test('the buttons of a group have its rows ticked, or open a page for them; without rows they do nothing', async () => {
  const page = openEditor({
    groups: [{ fields: [{ dbname: 'ck', value: 'A&B' }] }, detailGroup({ id: {} }, [['a'], ['b']])],
  });
  const edit = { title: '批量编辑' };
  const more = { dbname: 'More', url: 'more.ashx?ck={@ck}' };
  page.billGbtnClick(edit);
  page.changeSelDi(1);
  expect([page.isEditModel, page.selectDi]).toEqual([true, [1]]);
  page.billGbtnClick(edit);
  expect([page.isEditModel, page.selectDi]).toEqual([false, []]);

  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  await page.billGbtnClick(more);
  expect(vi.mocked(post).mock.lastCall![0]).toBe('http://erp/more.ashx?ck=A%26B');

  page.detailList = [];
  page.billGbtnClick(edit);
  await page.billGbtnClick(more);
  expect(page.isEditModel).toBe(false);
  expect(post).toHaveBeenCalledOnce();
});
