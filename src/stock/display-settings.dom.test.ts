import { beforeEach, expect, test, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { openFakePage } from '@/shell/fake-page';
import { valueOf } from '@/shell/fake-post';
import type { Field, Group, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { DisplaySettings } from './display-settings';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

const option = (dbname: string, defvalue: string | number, visible = true): Field => ({
  dbname,
  defvalue,
  value: defvalue,
  visible,
  source: { options: [{ n: dbname, v: 1 }] },
});
const EMPTY = 'storelist_sort1_warning';
const NEVER = 'storelist_warning';

let page: DisplaySettings;
beforeEach(() => {
  posted.mockReset();
  const fields = [{ dbname: 'all', children: [option(EMPTY, 1), option(NEVER, '1')] }, option('other', 0)];
  const bill = { ui: { title: '显示设置' }, groups: [{ dbname: 'base', fields }] };
  const qvml = { header: {}, body: { bill }, url: 'http://erp/set.asp' } as PageDocument;
  openFakePage({ qvml }, { hosturl: 'http://erp/sysa', session: 's' });
  installDocumentHelpers();
  page = new DisplaySettings();
  window.newApp = page as unknown as PageRoot;
  page.start();
});

const states = () => page.settingListArr.map((one) => [one.visible, page.isOn(one)]);
const saved = ({ settingListArr }: DisplaySettings, place: number) =>
  page.switchClick(settingListArr[place]!);

test('a switch is saved at once, with those that depend on it; the list below refreshes', async () => {
  const refresh = vi.spyOn(app, 'RefreshPage');
  posted.mockResolvedValue({ body: { callback: { scripttext: "ui.toast('保存成功')" } } });
  await saved(page, 0);
  expect(states()).toEqual([
    [true, false],
    [false, false],
    [true, false],
  ]);
  expect([valueOf(EMPTY), valueOf(NEVER)]).toEqual(['0', '0']);
  expect(refresh).toHaveBeenCalledWith('opener');
  await saved(page, 0);
  expect(states().slice(0, 2)).toEqual([
    [true, true],
    [true, false],
  ]);
});

test('what a private script changes in the groups is saved, too', async () => {
  vi.stubGlobal('getSelectProductCallback', ([group]: Group[]) => void (group!.fields[1]!.value = 7));
  page.start();
  vi.unstubAllGlobals();
  posted.mockResolvedValue(answer('x'));
  await saved(page, 0);
  expect(valueOf('other')).toBe('7');
});

test.each([
  undefined,
  `window.ListView.SVR_ShowCellsVerifyInfo('base','0','a','没有权限')`,
  `window.ListView.SVR_ShowCellsVerifyInfoAndScroll('base','0','a','没有权限')`,
  `SVR_ShowCellsVerifyInfo('base','0','a','没有权限')`,
  `ui.toast('没有权限')`,
  `ui.error('没有权限')`,
])('the switches stand as the server holds them after a failure or a refusal: %s', async (refusal) => {
  document.body.innerHTML = '';
  if (refusal) posted.mockResolvedValueOnce(answer(refusal));
  else posted.mockRejectedValueOnce(new Error('down'));
  await saved(page, 0);
  expect(states().slice(0, 2)).toEqual([
    [true, true],
    [true, true],
  ]);
  expect(document.querySelector('.toast-box')?.textContent).toBe(refusal && '没有权限');
});

const answer = (scripttext: string) => ({ body: { callback: { scripttext } } });

test('what is flipped while a save is on its way is saved after it', async () => {
  let end!: (answer: unknown) => void;
  posted.mockReturnValueOnce(new Promise((resolve) => (end = resolve)));
  posted.mockResolvedValue(answer('x'));
  const first = saved(page, 0);
  await saved(page, 0);
  await saved(page, 0);
  expect(posted).toHaveBeenCalledTimes(1);
  end(answer('x'));
  await first;
  expect([posted.mock.calls.length, valueOf(EMPTY)]).toEqual([2, '0']);
});
