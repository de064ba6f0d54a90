import { beforeEach, expect, test, vi } from 'vitest';
import type { LanguageObject, Group, PageDocument } from '@/shell/page-document';
import { detailGroup, openEditor } from './fake-editor';
import { indexFields, setColumnVisibility } from './page-start';

beforeEach(() => vi.unstubAllGlobals());

const group = (title: string, ...names: string[]): Group => ({
  title,
  visible: true,
  fields: names.map((dbname) => ({ dbname, value: `${dbname} 1` })),
});

test('calls the hooks of the private script in their order, each with the page as far as it is', () => {
  const calls: string[] = [];
  const hooks = [
    'readonlyCallback',
    'bottomBtnContrl',
    'productChange',
    'updateProduct',
    'dealBxData',
    'DealInitPageData',
    'ShenPiData',
    'dealBxBtnData',
    'getSelectProductCallback',
    'dealFeildAttribute',
    'dealMobilePayBackSureBatchAdd',
    'mxIsSupportEdit',
    'dealFtData',
    'LoadZdyInfo',
  ];
  const script = () => {
    for (const name of hooks) vi.stubGlobal(name, () => void calls.push(name));
    vi.stubGlobal('loadScript', () => {
      calls.push(`loadScript ${newApp!.topbar!.topbarTitle || 'without a document'}`);
      newApp!.fromtype = 'caigoubill';
    });
  };
  const page = openEditor({ caption: '采购添加', groups: [detailGroup({ title: {} }, [['a']])] }, { script });
  expect(calls).toEqual(['loadScript without a document', ...hooks]);
  expect([page.fromtype, page.detailList.length, document.title]).toEqual(['caigoubill', 1, '采购添加']);
});

test.each([
  [
    { caption: '采购', ui: { title: '采购单' }, tools: [{ dbname: 'bill.dosave', title: '提交' }] },
    ['采购', true, '提交'],
  ],
  [{ ui: { title: '采购单' }, cmdbuttons: [{ dbname: 'bill.dosave', title: '' }] }, ['采购单', true, '保存']],
  [{}, ['', false, '保存']],
])('%o gives title and save button', (bill, expected) => {
  const page = openEditor({ ...bill, groups: [] });
  expect([page.topbar.topbarTitle, page.hasCfmBtn, page.cfmBtnText]).toEqual(expected);
});

test('the first field of a name is indexed', () => {
  expect(indexFields([group('a', 'x', 'ck'), group('b', 'ck', 'y')])).toEqual({
    x: [0, 0],
    ck: [0, 1],
    y: [1, 1],
  });
});

test.each([
  ["code:'none'", false],
  ["@num1==2?'readonly':'hidden'", true],
  ['window.hide()', true],
])('a column with the attribute %s is visible: %s', (v, visible) => {
  const header = {
    dbname: 'num1',
    dynattributes: [
      { n: 'display', v: "'none'" },
      { n: 'display', v },
    ],
  };
  setColumnVisibility({ headers: [header], rows: [], showmaps: [0] });
  expect(header).toMatchObject({ visible });
});

test('the budget is shown in the currency of the form', () => {
  const page = openEditor({ groups: [group('基本信息', 'BzName', 'BudMoney')] });
  expect(page.bill.groups![0]!.fields[1]!.fronttext).toBe('BzName 1');
});

test.each([
  [{}, ''],
  [{ languageType: null }, ''],
  [{ languageType: 'cn' }, ''],
  [{ languageType: 'en' }, 'en-'],
])('with the language %j the names of pictures begin with "%s"', (language, prefix) => {
  const page = openEditor({});
  window.languageObj = language as LanguageObject;
  expect(page.getLanguageType()).toBe(prefix);
});

/** Hands a message to the page as another page would send it. */
const receive = (name: string, data: unknown) =>
  app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === name)?.fun(data as never);

test('other pages send rows, answers and commands', () => {
  const page = openEditor({ groups: [detailGroup({ title: { display: 'editable' } }, [['a']])] });
  page.detailList[0]!.infos.pName.value = 'a';
  receive('mesSelectProduct', ['b']);
  expect(page.detailList.map(({ infos }) => infos.pName.value)).toEqual(['a', 'b']);

  const newbill = { groups: [detailGroup({ title: {} }, [['c']])] };
  receive('bingfa_refres_detailList', { header: {}, body: { callback: { newbill } } } satisfies PageDocument);
  receive('bingfa_refres_detailList', { header: {}, body: {} });
  expect(page.detailList.map(({ infos }) => infos.pName.value)).toEqual(['c']);

  receive('mes', 'jumpUrl("/a")');
  const jumpUrl = vi.fn();
  vi.stubGlobal('jumpUrl', jumpUrl);
  receive('mes', 'jumpUrl("/b");alert(1)');
  expect(jumpUrl.mock.calls).toEqual([['/b']]);
});
