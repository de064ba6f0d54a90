/*
 * Drives the notice form through a fake page and a fake post, and checks what it posts, says and
 * asks. Each test opens a page from a small document, changes fields or writes into the editor,
 * then submits or goes back. The mocks for the toast, closing, leaving and the question are shared
 * by the tests, so they are reset before each one, while within a test their counts add up, even
 * over two pages.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import type { BillRecord, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import type { RichText } from '@/shell/rich-text';
import { NoticeForm } from './notice-form';

// Only the post is replaced. The rest of the module stays real, so the form's request is built by
// the real code before it is caught here.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

const root = 'http://erp.example/sysa';
/**
 * The values differ from the places 0, 1 and 2, so a posted 8 proves that the value of the option
 * at place 1 is sent, not the place.
 */
const options = [7, 8, 9].map((v) => ({ n: `${v}`, v }));
const [toast, close, leave, ask] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()];
let heard: (answer: object) => void;

function open(caption: string, visibility = '', share = '0|3|15,16'): NoticeForm {
  // The fields must stand where the form reads them by group and place: title and category, then
  // text, validity and visibility, then the people.
  const bill: BillRecord = {
    caption,
    tools: [{ url: 'save.asp' }],
    groups: [
      { fields: [{ text: '盘点' }, { value: 2 }] },
      { fields: [{ text: '<p>旧</p>' }, { value: 0 }, { text: visibility, source: { options } }] },
      { fields: [{ url: 'people.asp', value: share }] },
    ],
  };
  openFakePage({ qvml: { body: { bill } } as PageDocument }, { session: 's1', hosturl: root });
  info.hosturl = root;
  Object.assign(ui, { toast, close, CQVMLPageHandle: vi.fn() });
  // The name of the message is ignored, and the handler registered last is the one that the tests
  // call.
  app.addMessageEvent = ((_: string, take: typeof heard) => void (heard = take)) as never;
  app.sendMessage = vi.fn();
  const page = new NoticeForm();
  page.onPageLoad();
  page.dialog = { creatDialog: ask };
  page.leave = leave;
  return page;
}

const write = (page: NoticeForm, markup: string) =>
  void (window.editorMap[page.editor.id] = { markup } as RichText);

const answer = (text: string) => posted.mockResolvedValue({ header: {}, body: { message: { text } } });
const values = () => lastRequest().pairs.map(([, value]) => value);

beforeEach(() => void vi.resetAllMocks());

test('a notice is sent when nothing is missing, and once; then the lists are told', async () => {
  const page = open('公告添加', '', '');
  const told = async () => {
    await page.submint();
    return toast.mock.lastCall?.[0] as string;
  };
  expect(await told()).toBe('请添加公告主题');
  // A single space counts as a title, since only an empty one is refused. It is posted unchanged
  // below.
  page.title = ' ';
  page.category.value = '';
  expect(await told()).toBe('请选择公告分类');
  page.category.value = 2;
  write(page, '<p><br></p>');
  expect(await told()).toBe('请添加公告内容');
  expect(posted).not.toHaveBeenCalled();
  write(page, '<p>新<b>版</b></p><p>二</p>');
  // An answer without the words for success is shown, but the form stays open and can be sent
  // again.
  answer('完成，但未发布');
  expect(await told()).toBe('完成，但未发布');
  expect([values()[4], close.mock.calls]).toEqual(['0', []]);

  page.selClick(1);
  posted.mockClear();
  expect(await told()).toBe('请选择可见范围');
  expect(posted).not.toHaveBeenCalled();
  heard({
    selectData: [
      { id: 'w2', value: 3 },
      { id: 'w3', value: 15 },
      { id: 'w1', value: 1 },
      { id: 'w3', value: 16 },
    ],
  });
  answer('保存成功！');
  // The second call finds the first on its way, and the third finds the notice arrived, so one
  // request goes out.
  await Promise.all([page.submint(), page.submint()]);
  await page.submint();
  expect(posted).toHaveBeenCalledTimes(1);
  expect(posted.mock.lastCall![0]).toBe(`${root}/save.asp`);
  expect(values()).toEqual([' ', 2, '新版\n二', 0, 8, '0|3|15,16', root, '']);
  expect(app.sendMessage).toHaveBeenCalledWith('onRefreshMessage');
  expect(close).toHaveBeenCalledTimes(1);
});

test('a failed request leaves the notice to be sent again; pictures keep their markup', async () => {
  const page = open('公告修改', '秘密');
  expect([page.title, page.visibility, page.content.html]).toEqual(['盘点', 2, '<p>旧</p>']);
  write(page, '<p><img src="//files/a.png"></p>');
  // The failure is caught and frees the form again; otherwise the second submit would return at
  // once.
  posted.mockRejectedValueOnce(new Error('offline'));
  await page.submint();
  answer('保存成功');
  await page.submint();
  expect(values()[2]).toBe('<p><img src="/files/a.png"></p>');
});

test('who has changed something is asked before the page closes', () => {
  const page = open('公告修改', '部分');
  page.backConfirm();
  expect([leave.mock.calls.length, ask.mock.calls.length]).toEqual([1, 0]);
  page.category.value = 3;
  page.backConfirm();
  expect([leave.mock.calls.length, ask.mock.calls.length]).toEqual([1, 1]);
  // The phone's back key does the same.
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
  expect([leave.mock.calls.length, ask.mock.calls.length]).toEqual([1, 2]);
  const added = open('公告添加');
  // A new notice counts as changed only by its title or text, so a chosen visibility alone doesn't
  // raise the question.
  added.selClick(2);
  added.backConfirm();
  expect([leave.mock.calls.length, ask.mock.calls.length]).toEqual([2, 2]);
});

test('people are picked each time that some may read the notice, beginning with the last choice', async () => {
  const page = open('公告添加');
  posted.mockImplementation(async () => ({ header: {}, body: {} }));
  const picker = async () => {
    page.selClick(1);
    // The click doesn't hand back the promise of the picker, so its opening has to be waited for.
    await vi.waitFor(() => expect(ui.CQVMLPageHandle).toHaveBeenCalled());
    return vi.mocked(ui.CQVMLPageHandle).mock.lastCall;
  };
  expect(await picker()).toEqual([
    expect.objectContaining({ defaultVal: [3, 15, 16] }),
    `${root}/people.asp`,
    { cbName: 'filteEvent_notice' },
  ]);
  heard({ selectData: [{ id: 'w3', value: 4 }] });
  // Without this, the wait would end at once on the first opening and give its old arguments.
  vi.mocked(ui.CQVMLPageHandle).mockClear();
  expect((await picker())![0]).toMatchObject({ defaultVal: [4], defaultNodes: [{ id: 'w3', value: 4 }] });
});

test('a notice for some colleagues names at least one', async () => {
  const page = open('公告修改', '部分', '0|0|0');
  page.category.value = 2;
  await page.submint();
  expect([toast.mock.lastCall, posted.mock.calls]).toEqual([['请选择可见范围'], []]);
});

const table = (cell: string) => `<table><tbody><tr><td>层</td><td>${cell}</td></tr></tbody></table>`;

test.each([
  ['a table', `<p>承重</p>${table('800 kg')}`, `<p>承重</p>${table('800 kg')}`],
  ['formatted text', '<p>承<b>重</b></p><p>800 kg</p>', '承重\n800 kg'],
  ['an empty table', table('&nbsp;').replace('层', '<br>'), undefined],
])('how %s is sent', async (_, markup, sent) => {
  const page = open('公告修改', '公开');
  page.category.value = 2;
  write(page, markup);
  answer('保存成功');
  await page.submint();
  // When nothing was posted, the count 0 is the result and no request is read. The empty table
  // ends there, as its text is blank.
  expect(posted.mock.calls.length && values()[2]).toEqual(sent ?? 0);
});
