import { expect, test, vi } from 'vitest';
import type { BillRecord } from '@/shell/page-document';
import { whenComplete } from '@/frame/commands';
import { MessageDialog } from '@/frame/message-dialog';
import { post } from '@/shell/requests';
import { currentWindow, windowDocument } from '@/shell/surface';
import { openEditor } from './fake-editor';
import { ScanWindow } from './scan-window';

vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

const bill = (caption: string): BillRecord => ({
  caption,
  value: caption,
  groups: [{ title: 'a', visible: true, fields: [{ dbname: 'a' }] }],
});
const open = (script?: () => void) =>
  openEditor(bill('first'), { page: new ScanWindow(), script }) as ScanWindow;

test('a renewed form is the one that is posted from then on; one that does not come changes nothing', async () => {
  const page = open();
  posted.mockResolvedValueOnce({ header: {}, body: { bill: bill('second') } }).mockRejectedValueOnce('no');
  await page.restRefreshBillPage('next.ashx');
  await page.restRefreshBillPage();
  expect(posted.mock.calls.map(([url]) => url)).toEqual(Array(2).fill('http://erp/next.ashx'));
  expect(page.topbar.topbarTitle).toBe('second');
  expect(windowDocument()!.body.bill!.value).toBe('second');
  expect(currentWindow()!.url).toBe('http://erp/next.ashx');
});

test('a form that did not come after a save is asked for again when it is needed', async () => {
  const page = open();
  await page.formIsShown();
  posted
    .mockClear()
    .mockRejectedValueOnce('no')
    .mockResolvedValueOnce({
      header: {},
      body: { bill: bill('second') },
    });
  app.sendMessage('restRefreshScanBillPage', 'next.ashx');
  await expect(page.formIsShown()).rejects.toBe('no');
  await page.formIsShown();
  await page.formIsShown();
  expect([posted.mock.calls.length, page.topbar.topbarTitle]).toEqual([2, 'second']);
});

test('a form that is saved already goes out no more; who tries has the next one fetched if that was lost', async () => {
  const page = open();
  const save = vi.fn();
  const toast = vi.spyOn(ui, 'toast').mockImplementation(() => {});
  let bring!: (answer: object) => void;
  posted
    .mockClear()
    .mockRejectedValueOnce('no')
    .mockReturnValueOnce(new Promise((done) => (bring = done)));
  await page.restRefreshBillPage('next.ashx');
  await whenComplete(save);
  await whenComplete(save);
  expect([save.mock.calls.length, posted.mock.calls.length]).toEqual([0, 2]);
  expect(toast.mock.calls.flat()).toEqual(Array(2).fill('数据正在加载中，亲稍后~'));
  bring({ header: {}, body: { bill: bill('second') } });
  await page.formIsShown();
  await whenComplete(save);
  expect([save.mock.calls.length, page.topbar.topbarTitle]).toEqual([1, 'second']);
});

test('while the user is asked about a save, it is still to be seen which form follows', async () => {
  const page = open();
  const shown = vi.fn();
  const dialog = new MessageDialog(() => {});
  dialog.creatDialog({ title: '继续吗？' });
  const isShown = page.formIsShown().then(shown);
  await new Promise((done) => void setTimeout(done));
  expect(shown).not.toHaveBeenCalled();
  dialog.leaveEvent();
  await isShown;
});

test.each<[state: Partial<ScanWindow>, buttons: string[] | undefined]>([
  [{}, undefined],
  [{ isBottomDoubleBtns: true }, []],
  [{ isBottomDoubleBtns: true, isShowBottomDoubleBtns: true }, ['保存并继续', '保存']],
  [{ isBottomDoubleBtns: true, doubleButtons: [] }, ['继续添加', '生成单据']],
])('with %j it has the buttons %j', (state, buttons) => {
  const page = Object.assign(open(), state);
  expect(page.footButtons?.map(({ text }) => text)).toEqual(buttons);
});

test('links that come anew show the titles of all', () => {
  const page = open();
  const links = [{ title: 'A' }, { url: 'x' }, { title: 'B' }];
  const link = { dbname: 'a', uitype: 'linkbox', text: 'C', links };
  window.dealPageData({ newbill: { groups: [{ fields: [link] }] } });
  expect(page.bill.groups![0]!.fields[0]!.text).toBe('A,B');
});

test('a button that the script adds is among those that the bar at the foot takes from the bill', () => {
  const scan = { dbname: 'scan', title: '扫一扫' };
  vi.stubGlobal('mesupdatebtn', true);
  vi.stubGlobal('addSacnTools', () => (window.newApp!.bill!.cmdbuttons = [scan]));
  expect(open().bottomTools.btns).toEqual([scan]);
  vi.unstubAllGlobals();
});
