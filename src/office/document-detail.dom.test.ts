import { beforeEach, expect, test, vi } from 'vitest';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { showFormatted } from '@/shell/markup';
import type { Cell, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { currentWindow } from '@/shell/surface';
import { DocumentDetail, prepareFiles, tapFile } from './document-detail';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);
beforeEach(() => void posted.mockReset());

interface Sent {
  state?: string;
  readers?: string;
  files?: string;
  decisions?: Cell[][];
}

function documentOf({ state = '', readers = '', files = '', decisions = [] }: Sent): PageDocument {
  const values = ['手册', 'WD1', '制度', '内部', '长期', '', state, '', '', '', '李娜', '2024-01-02'];
  const headers = [{}, {}, {}, {}, {}, { dbname: 'signid' }];
  const groups = [
    { fields: values.map((value) => ({ value })) },
    { fields: [{ defvalue: readers }] },
    { fields: [{ defvalue: files }] },
    { title: '审批记录', fields: [{ listview: { headers, rows: decisions } }] },
  ];
  const cmdbuttons = [{ title: '共享', url: 'Share.ashx' }, { title: '编辑', visible: false }]; // prettier-ignore
  return { header: {}, body: { bill: { ui: { title: '文档详情' }, cmdbuttons, groups } } };
}

let fake: FakePage;
function open(sent: Sent = {}): DocumentDetail {
  const url = 'http://erp/sysn/json/Detail.ashx?ord=1';
  fake = openFakePage({ qvml: documentOf(sent), url }, { hosturl: 'http://erp/sysa', session: 's1' });
  const page = new DocumentDetail();
  page.onPageLoad();
  return page;
}

test('what is sent stands at certain places; each decision has its kind', () => {
  const decisions = ['通过', '未通过', '部分归档', '否决', '退回'].map((result, place) => [
    '',
    '王磊',
    '今天',
    result,
    '好',
    place ? '' : 'sign/1.png',
  ]);
  const page = open({ state: '审批未通过', readers: '没有信息', files: '<p>没有信息</p>', decisions });
  expect(page).toMatchObject({
    wTitle: '手册',
    wNo: 'WD1',
    wType: '制度',
    wLevel: '内部',
    wLimitTime: '长期',
    wState: 4,
    wAddUser: '李娜',
    wAddTime: '2024-01-02',
    wShareUser: '',
    hasFiles: false,
    docApprovalRecode: '审批记录',
  });
  expect(page.imgReflect(page.wState)).toBe('img/icon_not_appeal.png');
  expect(page.topbar.tools!.map(({ title }) => title)).toEqual(['共享']);
  expect(page.recodeList.map(({ type }) => type)).toEqual([1, 0, 1, 0, 4]);
  expect(page.recodeList[0]).toMatchObject({ id: 1, handleUser: '王磊', sign: 'http://erp/sysa/sign/1.png' });
});

test('only a long list of readers opens, without empty names', () => {
  const names = `李娜  ${'王'.repeat(36)}`;
  const page = open({ readers: names });
  page.showMoreShareUser();
  expect(page.names.isShow).toBe(false);
  const longer = open({ readers: `${names}磊` });
  longer.showMoreShareUser();
  expect([longer.names.isShow, longer.names.listData]).toEqual([true, ['李娜', `${'王'.repeat(36)}磊`]]);
});

test('a tap on a link to a file, and on nothing else, shows the file', () => {
  open();
  const element = document.createElement('div');
  showFormatted(
    element,
    '<p><img src="/a.png"><a href="/upload/a.pdf">报告</a></p><a href="http://x/b.pdf" title="B"><b>b</b></a><a href="#c">c</a>',
  );
  prepareFiles(element);
  fake.asked();
  for (const target of element.querySelectorAll('*')) tapFile({ target } as unknown as Event);
  expect(fake.asked()).toEqual([
    ['previewFile', 'http://erp//upload/a.pdf', '报告'],
    ['previewFile', 'http://x/b.pdf', 'B'],
  ]);
});

test('the document comes anew after a change elsewhere; a failure leaves what is there', async () => {
  const page = open({ state: '审批中' });
  posted.mockRejectedValueOnce(new Error('offline'));
  await page.getDetails();
  expect(page.wState).toBe(2);
  const renewed = documentOf({ state: '已归档' });
  posted.mockResolvedValueOnce(renewed);
  await page.getDetails();
  expect([page.wState, currentWindow()!.qvml]).toEqual([6, renewed]);
  page.init(documentOf({ state: '无需审批' }));
  expect(page.wState).toBe(6);
  expect(posted.mock.lastCall![0]).toBe('http://erp/sysn/json/Detail.ashx?ord=1');
});
