import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { listScript } from '@/cards/list-script';
import type { Report } from '@/list/report';
import { openList, posted, receive, summary } from '@/list/fake-list';
import { lastRequest } from '@/shell/fake-post';
import type { Cell, ColumnHeader, ListView } from '@/shell/page-document';
import { documentCards, DocumentList } from './document-list';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => void posted.mockReset());

const headers = (action: string): ColumnHeader[] => [
  { dbname: 'title', mobileui: { linkurl: 'Detail.ashx?ord={@id}' } },
  ...['number', 'user', 'category', 'secrecy', 'validity', 'state'].map((dbname) => ({ dbname })),
  { title: action, mobileui: { linkurl: '../../../sysn/Approve.ashx?ord={@id}' } },
  { dbname: 'id' },
];
const row: Cell[] = ['手册', 'WD1', '李娜', '制度', '内部', '长期', '未审批', '<a>审批</a>', 7];
const answer = (rows: Cell[][], action = '审批', pageindex = 1): ListView => ({
  headers: headers(action),
  rows,
  page: { pagecount: 2, pageindex, pagesize: 1, recordcount: 2 },
});

const report: Report & { defultsortkey: string } = {
  title: '文档列表',
  commandbuttons: [{ url: '../../sysn/view/document/addDocument.ashx' }],
  searchs: [{ dbname: 'key' }],
  orderfields: '{"added":"添加时间","number":"文档编号","__defaultsortkey":"-x"}',
  defultsortkey: '-added',
  adsearchs: [
    { dbname: 'type', drformat: 'text', uitype: 'textbox', defvalue: '制度' },
    { dbname: 'day', drformat: 'range', uitype: 'rangefield' },
  ],
  listview: {
    headers: [{ dbname: 'title', title: '主题' }],
    rows: [],
    viewstate: 'V',
    page: { pagesize: 1 },
  },
};

async function open(first: ListView = answer([row])) {
  const list = openList(Promise.resolve(first), { page: new DocumentList(), report });
  listScript({ cards: documentCards });
  info.hosturl = 'http://erp/sysa';
  await flushPromises();
  return list;
}
const asked = () => {
  const values = lastRequest().values as Record<string, string>;
  return [
    values.__SortKey,
    JSON.parse(values.__SearchDatas!),
    JSON.parse(values.__ListViewPageInfo!).pageindex,
  ];
};

test('the list is asked for with the state that the page came with, in the order of the server', async () => {
  const { page } = await open();
  const { model, action, pairs } = lastRequest();
  expect({ model, action, pairs }).toEqual({
    model: 'home',
    pairs: [
      ['__msgid', 'ReportCallBack'],
      ['__Command', ''],
      ['__ViewState', 'V'],
      ['__ListViewPageInfo', '{"pagesize":1,"pageindex":1}'],
      ['__SortKey', '-added'],
      ['__SearchDatas', '[]'],
      ['__UrlAttributes', '[{"n":"SearchMode","v":"0","t":""}]'],
      ['__HeadersConfig', '[{"dbname":"title","title":"主题"}]'],
    ],
  });
  expect(page.sortData.sorts.map(({ name, selVal }) => [name, selVal])).toEqual([
    ['添加时间', 1],
    ['文档编号', ''],
  ]);
});

test('a card opens the document, and its button the approval; without that name, the button has the card', async () => {
  const { page, effects } = await open();
  expect(summary(page.list[0]!)).toEqual({
    titles: ['手册', '李娜'],
    status: ['未审批 ing'],
    lines: { 文档分类: '制度', 文档编号: 'WD1', 有效期限: '长期', 机密级别: '内部' },
    buttons: [['审批', 'http://erp//sysn/Approve.ashx?ord=7']],
    url: 'http://erp/sysn/json/officeManage/document/Detail.ashx?ord=7',
  });
  effects();
  posted.mockResolvedValue({ header: {}, body: {} });
  await page.liClick(page.list[0]!);
  await page.addDoucmentData();
  expect(effects()).toEqual([
    ['page', 'http://erp/sysn/json/officeManage/document/Detail.ashx?ord=7'],
    ['page', 'http://erp/sysn/view/document/addDocument.ashx'],
  ]);
  await page.itemClickFun('Detail.ashx');
  expect(effects()).toEqual([]);

  const { page: other } = await open(answer([row], '查看'));
  expect(other.list[0]!.sourceData.url).toContain('Approve.ashx?ord=7');
  expect(other.list[0]!.buttons[0]!.url).toBeUndefined();
});

test('a keyword and the filter replace each other; order and filter stay for further pages', async () => {
  const { page } = await open();
  posted.mockImplementation(async () => answer([row]));
  await page.search('手册');
  expect(asked()).toEqual(['-added', [{ n: 'searchkey', v: '手册', t: 'none' }], 1]);

  const filter = [
    { n: 'type', v: '', t: 'text' },
    { n: 'day', v: '2024-01-01,2024-01-31', t: 'range' },
  ];
  await page.conditionChange({ type: '', day_0: '2024-01-01', day_1: '2024-01-31' });
  expect([asked(), page.searchData.val]).toEqual([['-added', filter, 1], '手册']);
  await page.sortChange('+number');
  await page.pullDown();
  expect([asked(), page.list.length]).toEqual([['+number', filter, 2], 2]);
  receive('onSearchkeyChange', {});
  await flushPromises();
  expect([asked(), page.list.length]).toEqual([['+number', [], 1], 1]);
});
