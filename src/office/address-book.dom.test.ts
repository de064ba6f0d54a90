import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { question } from '@/frame/fake-bill';
import { openFakePage } from '@/shell/fake-page';
import { allRequests } from '@/shell/fake-post';
import type { Cell, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import type { WindowExtras } from '@/shell/surface';
import { AddressBook } from './address-book';
import { getTelArray, groupByLetter } from './address-book-groups';
import type { StaffNode } from './address-book-service';
import { StaffTree } from './address-book-tree';
import { FrequentContacts } from './frequent-contacts';
import { StaffDetail } from './staff-detail';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

const report = {
  caption: '通讯录',
  group: [
    { caption: '人员', url: 'staff.asp' },
    { caption: '组织', url: 'tree.asp' },
  ],
};
const extras: WindowExtras = {
  qvml: { header: {}, body: { report } },
  url: '',
  qvmodel: 'home',
  qvaction: '',
};

const person = (id: number, name: string): Cell[] => [id, name, '专员', '', '', '138', '采购部'];
const staffOf = (...rows: Cell[][]) => ({ header: {}, body: { source: { table: { rows } } } });

let opened: unknown[][];
function prepare(more: object = {}): void {
  openFakePage({ ...extras, ...more }, { hosturl: 'http://erp/sysa', session: 's1' });
  info.hosturl = 'http://erp/sysa';
  opened = [];
  window.host!.webview.create = ((...args: unknown[]) => void opened.push(args)) as never;
  app.sendMessage = vi.fn();
}
beforeEach(() => {
  posted.mockReset();
  prepare();
});

test('names stand under their letters, those with a number before all others', async () => {
  const names = ['白云', 'anna', '3号岗', '安然', '单晓岚', ''];
  const groups = await groupByLetter(names.map((name, id) => person(id, name)));
  expect(groups.map(({ letter, datas }) => [letter, ...datas.map(({ data }) => data[1])])).toEqual([
    ['#', '', '3号岗'],
    ['A', 'anna', '安然'],
    ['B', '白云'],
    ['S', '单晓岚'],
  ]);
  expect(await groupByLetter([])).toEqual([]);
  expect(getTelArray('13800000000,010-123, +86 ,1 2')).toEqual(['13800000000', '+86']);
});

test('the book asks for contacts and staff at once, and searches in the list of the open tab', async () => {
  const contact = { ord: 4, name: '李娜', photos: 'a.png' };
  posted.mockImplementation(async (url) => {
    if (url.includes('AddressBook')) return [contact];
    if (url.includes('tree'))
      return { header: {}, body: { source: { trees: { nodes: [{ text: '公司', nodes: null }] } } } };
    return staffOf(person(1, '王磊'));
  });
  const page = new AddressBook();
  page.onPageLoad();
  await flushPromises();
  await page.search('王');
  await page.tablineCur({ index: 1 });
  const requests = allRequests().map(({ url, session, model, action, cmdkey, cmdtxt, values }) => ({
    url,
    session,
    model,
    action,
    cmdkey,
    cmdtxt,
    values,
  }));
  expect(requests).toEqual([
    {
      url: 'http://erp/sysn/json/officeManage/AddressBook/AddressBook.ashx',
      session: 's1',
      values: { Action: 'Get' },
    },
    ...[
      ['staff', {}],
      ['staff', { isPost: 'True', searchKey: '王' }],
      ['tree', { isPost: 'True', searchKey: '王' }],
    ].map(([name, values]) => ({
      url: `http://erp/sysa/${name as string}.asp`,
      model: 'report',
      action: 'init',
      cmdkey: 'refresh',
      session: 's1',
      values,
    })),
  ]);
  expect([page.topContacts, page.rows[0]?.letter, page.tree.titleArray]).toEqual([[contact], 'W', ['公司']]);

  // What is there stays when the next answer fails.
  posted.mockRejectedValue(new Error('offline'));
  await Promise.all([page.requestTopContacts(), page.tablineCur({ index: 0 }), page.toDetailPage(4)]);
  expect([page.topContacts.length, page.rows.length, page.loading.hasFailed]).toEqual([1, 1, true]);
  expect(opened).toEqual([]);
});

test('contacts and colleagues open on pages that have no server page of their own', async () => {
  const page = new AddressBook();
  page.topContacts = [{ ord: 4, name: '李娜' }];
  page.addressBookAction();
  const card: PageDocument = { header: {}, body: { bill: {} } };
  posted.mockResolvedValueOnce(card);
  await page.toDetailPage(4);
  expect(allRequests()[0]).toMatchObject({
    url: 'http://erp/sysa/mobilephone/officemanage/businesscard/content.asp?ord=4',
    model: 'home',
  });
  const more = { url: '', qvmodel: 'home', qvaction: '', isback: 1, lmsrlTop: false, lMenuData: null };
  expect(opened).toEqual([
    [
      '../businesscard/list.html',
      'h_',
      { zindex: 1 },
      expect.objectContaining({ ...more, topContacts: ['4'] }),
    ],
    ['../businesscard/detail.html', 'h_', { zindex: 1 }, { ...more, qvml: card }],
  ]);
});

const node = (text: string, tag: string, ...nodes: StaffNode[]): StaffNode => ({ text, tag, nodes });

test('units stand before people, on each level but the first as it came', () => {
  const part = node('一组', 'tree', node('王磊', 'person'), node('仓库', 'tree'), node('?', 'other'));
  const tree = new StaffTree();
  tree.show([node('公司', 'tree', node('李娜', 'person'), part), node('工会', 'tree')]);
  const shown = () => [tree.titleArray.join('/'), ...tree.selectData.map(({ text }) => text)];
  expect(shown()).toEqual(['公司', '工会', '李娜', '一组']);
  tree.clickIndex(2);
  tree.clickTitleIndex(1);
  expect(shown()).toEqual(['公司/一组', '仓库', '王磊']);
  tree.clickIndex(0);
  tree.clickTitleIndex(0);
  expect(shown()).toEqual(['公司', '工会', '一组', '李娜']);
});

test('a contact changes when the server has taken it, and the address book hears of it', async () => {
  prepare({ topContacts: ['1'] });
  posted.mockResolvedValueOnce(staffOf(person(1, '王磊'), person(2, '李娜')));
  const page = new FrequentContacts();
  page.onPageLoad();
  await flushPromises();
  posted.mockRejectedValueOnce(new Error('offline'));
  await page.addAction(person(2, '李娜'));
  vi.spyOn(ui, 'confirm').mockResolvedValueOnce('cancel');
  posted.mockResolvedValueOnce(question('继续吗？'));
  await page.addAction(person(2, '李娜'));
  expect([page.topContacts, vi.mocked(app.sendMessage).mock.calls]).toEqual([['1'], []]);
  posted.mockResolvedValue(undefined);
  // A second tap is none as long as the server is being told of the first one.
  await Promise.all([page.addAction(person(2, '李娜')), page.addAction(person(2, '李娜'))]);
  // The server need not say anything.
  expect(posted.mock.lastCall![2]).toEqual({ mayBeEmpty: true, onlyConfirms: true });
  await page.addAction(person(1, '王磊'));
  expect(page.topContacts).toEqual(['2']);
  expect(
    allRequests()
      .slice(-2)
      .map(({ values }) => values),
  ).toEqual([
    { Action: 'Add', ContactId: '2' },
    { Action: 'Delete', ContactId: '1' },
  ]);
  expect(app.sendMessage).toHaveBeenCalledTimes(2);
});

test('the data of a colleague have one order, whatever the server sends first', () => {
  const ids = ['username', 'mobile', 'own', 'title', 'name', 'sexname', 'Photos', 'other'];
  const page = new StaffDetail();
  page.pageReady({
    header: {},
    body: { bill: { groups: [{ fields: ids.map((id) => ({ id, text: id })) }] } },
  });
  expect(page.fields.map(({ id }) => id)).toEqual(['own', 'other', 'sexname', 'mobile', 'username']);
  expect([page.namefield.text, page.titlefield.text, page.photofield.text]).toEqual([
    'name',
    'title',
    'Photos',
  ]);
});
