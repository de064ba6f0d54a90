import { beforeEach, expect, test, vi } from 'vitest';
import type { ListCard } from '@/cards/card';
import { openList, posted, receive } from '@/list/fake-list';
import { chooseSort } from '@/list/sort-bar';
import { openFakePage } from '@/shell/fake-page';
import { allRequests, lastRequest, readEnvelope } from '@/shell/fake-post';
import type { BillRecord, Field, PageDocument } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { PostDetail } from './post-detail';
import { PostForm } from './post-form';
import { PostList } from './post-list';
import { cellText, linkedDocument, openLinked } from './posts';
import type { ReplyBoxMethods } from './reply-box';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset());

const root = 'http://erp/sysa';
const done = { header: {}, body: { message: { text: '成功' } } };

function replyBox(): ReplyBoxMethods {
  return {
    index: 7,
    isNeedHide: true,
    holderText: '',
    showComment: vi.fn(),
    hideComment: vi.fn(),
    clear: vi.fn(),
  };
}

// The list

const rowsOf = (pageindex: number) =>
  ({
    header: {},
    body: {
      source: {
        table: {
          cols: [{ id: 'title' }, { id: 'ord' }, { id: 'rnum' }],
          rows: [[`post ${pageindex}`, pageindex, 9]],
          layout: { url: 'content.asp?ord={@ord}' },
          page: { pageindex, pagecount: 3, pagesize: 1, recordcount: 3 },
        },
      },
    },
  }) as unknown as PageDocument;

const comments = (ord: number, ...texts: string[]) => [
  { ord, total: texts.length, comments: texts.map((intro) => ({ name: '赵', intro })) },
];

const report = {
  listview: undefined,
  sstabs: undefined,
  group: [{ url: 'list.asp' }],
  sorts: {
    sortoptions: [
      { n: '按时间排序(升)', v: 1 },
      { n: '按时间排序(降)', v: 2 },
    ],
  },
};

/** The values of the last request for posts; those for comments and the filter have none of these. */
function asked(): unknown {
  const lists = allRequests().filter(({ url, cmdkey }) => url.endsWith('list.asp') && cmdkey === 'refresh');
  return lists.pop()!.values;
}

/** A server with three pages; some of its services fail. */
function serve(fails: (url: string) => unknown = () => false): void {
  posted.mockImplementation(async (url, body) => {
    if (fails(url)) throw new Error('lost');
    if (url.includes('ListOfComment')) return comments(1, '好') as never;
    if (url.includes('adsearch')) return done as never;
    return rowsOf(Number(readEnvelope(body).values.pageindex)) as never;
  });
}

async function openPosts(): Promise<PostList> {
  const { page } = openList(Promise.resolve(rowsOf(1)), { page: new PostList(), report });
  serve();
  await vi.waitFor(() => expect(page.loadState).toBe('there'));
  page.sheets.replyBox = replyBox();
  return page;
}

const shown = ({ list }: PostList) => list.map((card) => cellText(card as ListCard, 'title'));

test('further posts are asked for like the first ones; a refresh begins with all of them', async () => {
  const page = await openPosts();
  expect(asked()).toEqual({ pageindex: 1, _rpt_sort: -2 });
  expect(page.sortData.sorts.map(({ name, val }) => [name, ...val])).toEqual([
    ['时间', '1', '2'],
    ['', '0', '0'],
  ]);
  const marks = () => page.sortData.sorts.map(({ selVal }) => selVal);
  await page.sortChange('2');
  await page.pullDown();
  expect([asked(), marks()]).toEqual([{ pageindex: 2, _rpt_sort: '2' }, [1, '']]);

  receive('onSearchkeyChange', { keywords: '轴承' });
  await vi.waitFor(() => expect(asked()).toEqual({ pageindex: 1, searchKey: '轴承' }));
  await vi.waitFor(() => expect(page.loadState).toBe('there'));
  await page.pullDown();
  expect([asked(), marks()]).toEqual([{ pageindex: 2, searchKey: '轴承' }, ['', '']]);
  await page.conditionChange({ author: '赵' });
  expect(page.searchData.val).toBe('');
  await page.pullDown();
  await page.pullDown();
  expect(asked()).toEqual({ pageindex: 3, author: '赵' });
  expect(shown(page)).toEqual(['post 1', 'post 2', 'post 3']);

  // What fails leaves the posts, and what the bars say of them.
  serve(() => true);
  await Promise.all([page.search('传感器'), page.search('电机')]);
  await page.sortChange(chooseSort(page.sortData, 0)[0]);
  expect([page.loadState, shown(page).length, page.searchData.val, marks()]).toEqual(['there', 3, '', ['', '']]); // prettier-ignore
  expect(page.sortData.conditionVal).toEqual({ author: '赵' });
  serve();

  await page.pullUp();
  expect([asked(), shown(page)]).toEqual([{ pageindex: 2, _rpt_sort: '1' }, ['post 2']]);
  expect(page.sortData.conditionVal).toBe('');

  const none = rowsOf(1);
  Object.assign(none.body.source!.table!, { cols: null, rows: null });
  posted.mockResolvedValueOnce(none as never);
  await page.search('没有');
  expect([page.loadState, shown(page)]).toEqual(['there', []]);
});

test('posts come together with their comments, or not at all', async () => {
  const page = await openPosts();
  serve((url) => url.includes('ListOfComment'));
  await page.pullDown();
  expect([shown(page), page.pageIndex]).toEqual([['post 1'], 1]);
  serve();
  await page.pullDown();
  expect([shown(page), page.pageIndex]).toEqual([['post 1', 'post 2'], 2]);
  const ords = posted.mock.calls.findLast(([url]) => url.includes('ListOfComment'))!;
  expect(ords[0]).toBe('http://erp/sysn/json/officeManage/interaction/ListOfComment.ashx');
  expect(ords[1]).toContain(JSON.stringify({ id: 'ords', val: '["2"]' }));
});

test('a reply goes out once, and shows among the comments', async () => {
  const page = await openPosts();
  const [card] = page.list;
  page.comment(card!);
  expect(page.sheets.replyBox!.showComment).toHaveBeenCalledWith('1');
  serve((url) => url.includes('replysave'));
  await page.reply('来');
  expect(page.sheets.replyBox!.clear).not.toHaveBeenCalled();
  posted.mockReset();
  posted.mockResolvedValueOnce(done).mockResolvedValueOnce(comments(1, '好', '来') as never);
  await Promise.all([page.reply('来'), page.reply('来')]);
  expect(posted).toHaveBeenCalledTimes(2);
  expect(lastRequest().pairs).toEqual([
    ['pagecount', 5],
    ['ords', '[7]'],
  ]);
  expect([page.threads[1]!.total, page.sheets.replyBox!.clear]).toEqual([2, expect.anything()]);
  expect(page.sheets.replyBox!.clear).toHaveBeenCalledWith('来');
});

test.each([
  ['<a url="../sysn/a.ashx?ord=1"><b>采购单</b></a>', { name: '采购单', url: '../sysn/a.ashx?ord=1' }],
  ['采购单', undefined],
  ['url=', undefined],
])('the document that a post speaks of: %s', (markup, linked) => {
  expect(linkedDocument(markup)).toEqual(linked);
});

test.each(['../sysn/a.ashx?ord=1', '../../sysn/a.ashx?ord=1', '/sysn/a.ashx?ord=1'])(
  'it opens below the root of the application: %s',
  async (url) => {
    openFakePage({}, { hosturl: 'http://erp/app/sysa' });
    posted.mockResolvedValueOnce(undefined as never);
    await openLinked({ name: '采购单', url });
    expect(lastRequest().url).toBe('http://erp/app/sysn/a.ashx?ord=1');
  },
);

// One post

const texts = (values: Record<string, string>): Field[] =>
  Object.entries(values).map(([id, text]) => ({ id, text }));

function bill(member: string, tools: BillRecord['tools'] = []): PageDocument {
  const table = {
    cols: ['id', 'name', 'callname', 'intro', 'Photos', 'date7'].map((id) => ({ id })),
    rows: [
      [5, '赵', '', '好', '', '2026-01-02 08:09:10'],
      [6, '钱 回复', '赵', '谢谢', '', ''],
    ],
    layout: {
      fields: [
        { url: 'x', action: 'no' },
        { url: 'reply.asp?id={@id}', action: '{@url}' },
      ],
    },
  };
  const groups = [
    { fields: texts({ '@num': '评论(12)', date7: '2026-01-02 08:09:10' }) },
    { fields: [{ source: { table } }, ...texts({ member })] },
  ];
  return {
    header: {},
    body: { model: 'bill', bill: { value: 3, tools, groups } },
  } as unknown as PageDocument;
}

function openPost(document: PageDocument, url = `${root}/content.asp?keyword=4&ord=3&x=1`): PostDetail {
  openFakePage({ qvml: document, url }, { hosturl: root, session: 's1' });
  info.hosturl = root;
  app.sendMessage = vi.fn();
  currentWindow()!.close = vi.fn();
  const page = new PostDetail();
  page.sheets.replyBox = replyBox();
  page.onPageLoad();
  return page;
}

test('a post is read from its bill, anew after each change', async () => {
  const tools = [
    { caption: '删除', url: 'delete.asp' },
    { caption: '修改', url: 'edit.asp' },
  ];
  const page = openPost(bill('私密', tools));
  expect(page.post).toMatchObject({ comments: '12', time: '2026-01-02 08:09', isPrivate: true });
  expect([page.editUrl, page.deleteUrl]).toEqual(['edit.asp', 'delete.asp']);
  expect(page.comments.map(({ name, callname, intro }) => [name, callname, intro])).toEqual([
    ['赵', '', '好'],
    ['钱', '赵', '回复：谢谢'],
  ]);
  let answerLate!: (document: PageDocument) => void;
  posted.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve as typeof answerLate)));
  posted.mockResolvedValue(bill('公开'));
  const reloads = [page.reload(), page.reload()];
  await reloads[1];
  answerLate(bill('私密', tools));
  await Promise.all(reloads);
  expect([page.post!.isPrivate, page.editUrl]).toEqual([false, '']);
});

test('a comment goes to the post that the address names; a failed one stays, and what is written since', async () => {
  const page = openPost(bill('公开'));
  page.comment();
  posted.mockRejectedValueOnce(new Error('lost'));
  await page.saveComment();
  expect([page.isCommenting, vi.mocked(app.sendMessage).mock.calls]).toEqual([true, []]);
  let written = '好';
  window.editorMap[page.editor.id] = {} as never;
  window.getEditorContents = () => written;
  posted.mockImplementationOnce(async () => ((written = '再来'), done) as never);
  await page.saveComment();
  expect(page.isCommenting).toBe(true);
  posted.mockResolvedValueOnce(done);
  await page.saveComment();
  expect(lastRequest().pairs.slice(0, 2)).toEqual([
    ['ord', '3'],
    ['__msgid', 'reply'],
  ]);
  expect(page.isCommenting).toBe(false);
  const other = openPost(bill('公开'), `${root}/content.asp?keyword=4`);
  other.comment();
  expect(other.isCommenting).toBe(false);
});

test('an answer goes where the server wants it for that comment', async () => {
  const page = openPost(bill('公开'));
  posted.mockResolvedValueOnce({
    header: {},
    body: { bill: { tools: [{ url: 'save.asp?id={@id}' }] } },
  } as never);
  await page.answer(page.comments[0]!);
  expect(posted.mock.lastCall![0]).toBe(`${root}/reply.asp?id=5`);
  posted.mockResolvedValueOnce(done);
  await page.reply('好');
  expect(lastRequest()).toMatchObject({ url: `${root}/save.asp?id=5`, pairs: [['intro', '好']] });
  expect(app.sendMessage).toHaveBeenCalledWith('onRefreshMessage');
});

test('the page closes only when the post has been deleted', async () => {
  const page = openPost(bill('公开', [{ caption: '删除', url: 'delete.asp' }]));
  posted.mockResolvedValueOnce(done);
  await page.delete();
  expect(currentWindow()!.close).not.toHaveBeenCalled();
  posted.mockResolvedValueOnce({ header: {}, body: { message: { text: '删除成功！' } } });
  await page.delete();
  expect(currentWindow()!.close).toHaveBeenCalled();
});

// The form

const options = (...values: number[]) => ({ options: values.map((v) => ({ n: `${v}`, v })) });

function openForm(
  fields: Record<string, Field> = {},
  share: Field[] = [{ id: 'share', value: '0|3,5|7', url: 'people.asp' }],
) {
  const usual: Record<string, Field> = {
    title: { text: '' },
    sort2: { source: options(1, 2), value: 2 },
    intro: { value: '' },
    member: { source: options(7, 8, 9), value: 9, caption: '可见范围' },
    ...fields,
  };
  const form = {
    tools: [{ url: 'save.asp' }],
    groups: [{ fields: Object.entries(usual).map(([id, field]) => ({ id, ...field })) }, { fields: share }],
  };
  openFakePage({ qvml: { body: { model: 'bill', bill: form } } as never }, { hosturl: root, session: 's1' });
  info.hosturl = root;
  ui.toast = vi.fn();
  app.sendMessage = vi.fn();
  ui.CQVMLPageHandle = vi.fn();
  currentWindow()!.close = vi.fn();
  const page = new PostForm();
  page.dialog = { creatDialog: vi.fn() };
  page.onPageLoad();
  return page;
}

const sent = () => lastRequest().pairs;

test('a post is published once it has a topic and a text', async () => {
  const page = openForm({ intro: { value: '' } });
  await page.publish();
  page.topic = ' ';
  await page.publish();
  expect(vi.mocked(ui.toast).mock.calls).toEqual([['请输入互动主题'], ['请输入互动内容']]);
  page.content.html = '<p><img src="//a.png"></p>';
  posted.mockRejectedValueOnce(new Error('lost'));
  await page.publish();
  expect(currentWindow()!.close).not.toHaveBeenCalled();
  posted.mockResolvedValueOnce(done);
  await Promise.all([page.publish(), page.publish()]);
  expect(posted).toHaveBeenCalledTimes(2);
  expect(sent()).toEqual([
    ['title', ' '],
    ['sort2', 2],
    ['share', '0|3,5|7'],
    ['intro', '<p><img src="/a.png"></p>'],
    ['member1', 9],
  ]);
  expect(currentWindow()!.close).toHaveBeenCalledTimes(1);
});

test('some may see a post when people have been chosen', async () => {
  const page = openForm();
  posted.mockResolvedValueOnce({ header: {}, body: {} });
  page.choose(1);
  await vi.waitFor(() => expect(ui.CQVMLPageHandle).toHaveBeenCalled());
  expect(ui.CQVMLPageHandle).toHaveBeenCalledWith(
    expect.objectContaining({
      defaultVal: [3, 5, 7],
      defaultNodes: [
        { id: 'w2', value: 3 },
        { id: 'w2', value: 5 },
        { id: 'w3', value: 7 },
      ],
    }),
    `${root}/people.asp`,
    { cbName: 'filteEvent_work' },
  );
  receive('filteEvent_work', { selectData: [] });
  expect([page.visibility, page.shareValue]).toEqual([2, '0||']);
  receive('filteEvent_work', { selectData: [{ id: 'w3', value: 4 }] });
  expect([page.member1, page.shareValue]).toEqual([8, '0||4']);
  page.choose(0);
  expect([page.member1, page.shareValue]).toEqual([7, '0||4']);
});

test.each([
  [{ source: options(1, 2) }, 1],
  [{ source: options(1, 2), value: '' }, ''],
  [{ source: options(1, 2), value: 5 }, 5],
])('the category at the start: %o', (sort2, chosen) => {
  const page = openForm({ sort2, member: { source: options(1), caption: '可见范围' } }, []);
  expect([page.selectSort, page.scopeText, page.member1, page.shareValue]).toEqual([
    chosen,
    '可见范围',
    '',
    '0|0|0',
  ]);
});

test('who has written something is asked before the page closes', () => {
  const empty = openForm();
  empty.backConfirm();
  expect(currentWindow()!.close).toHaveBeenCalled();
  const page = openForm({ title: { text: '旧' } });
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
  expect(page.dialog!.creatDialog).toHaveBeenCalled();
  page.answer(false);
  expect(currentWindow()!.close).not.toHaveBeenCalled();
  page.answer(true);
  expect(currentWindow()!.close).toHaveBeenCalled();
});
