import { expect, test, vi } from 'vitest';
import { TopBar } from '@/frame/top-bar';
import { allRequests } from '@/shell/fake-post';
import { post } from '@/shell/requests';
import { openEditor } from './fake-editor';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

test('saving with a further bill concerns one save only', () => {
  const mark = { dbname: 'iscontinue', value: 0 };
  const page = openEditor({ groups: [{ fields: [mark] }] });
  const saves: unknown[] = [];
  document.body.innerHTML = '<div id="top-btns"><a taction="other"></a><a taction="bill.dosave"></a></div>';
  const tool = document.querySelector<HTMLElement>('[taction="bill.dosave"]')!;
  tool.addEventListener('click', () => {
    saves.push([page.bill.groups![0]!.fields[0]!.value, window.doSaveNext]);
    window.doSaveNext = undefined;
  });
  page.cfmBtnEventNext();
  page.cfmBtnEvent();
  page.saveAndNext();
  page.cfmBtnEvent();
  expect(saves).toEqual([
    [1, 'bill.dosave.next'],
    [0, undefined],
    [1, undefined],
    [0, undefined],
  ]);
});

/** The mark of each save that was posted. */
const marks = () =>
  allRequests().flatMap(({ cmdkey, values }) => (cmdkey === 'SysBillSave' ? [values.iscontinue] : []));

test('a save that waits for the server still goes on with a further bill', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const tool = { dbname: 'bill.dosave', cmdkey: 'bill.dosave', remark: '' };
  const page = openEditor({ groups: [{ fields: [{ dbname: 'iscontinue', value: 0 }] }], tools: [tool] });
  const bar = new TopBar(page, () => {});
  bar.dialog = { creatDialog: () => void bar.sure() };
  document.body.innerHTML = '<div id="top-btns"><a taction="bill.dosave"></a></div>';
  document.querySelector('a')!.addEventListener('click', () => void bar.btnClick(tool));

  vi.mocked(post).mockRejectedValue('refused');
  await page.listCallback({ dbname: 'bz', callback: [{ procname: 'BzChange' }] });
  const saved = async (save: () => void) => {
    const before = marks().length;
    save();
    await vi.waitFor(() => expect(marks()).toHaveLength(before + 1));
    await new Promise((done) => void setTimeout(done));
  };
  await saved(() => page.saveAndNext());
  // The server has the user asked first.
  tool.remark = '确定保存吗?';
  await saved(() => page.cfmBtnEventNext());
  await saved(() => page.cfmBtnEvent());
  expect(marks()).toEqual(['1', '1', '0']);
  expect(page.bill.groups![0]!.fields[0]!.value).toBe('0');
});
