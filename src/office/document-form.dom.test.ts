import { flushPromises, mount } from '@vue/test-utils';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openEditor } from '@/editor/fake-editor';
import GroupSection from '@/editor/GroupSection.vue';
import type { LinkRecord } from '@/fields/link-address';
import { lastRequest } from '@/shell/fake-post';
import { store } from '@/shell/native';
import type { BillRecord, Field, FieldLayout, Group, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { settleFields } from './document-fields';
import { DocumentForm } from './document-form';
import { LabelControl } from './document-label';
import { DocumentQuantity } from './document-quantity';
import { listenForReaders } from './document-readers';
import { DocumentTerm } from './document-term';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

let now = Date.now();
// Long after the last test, whose page may have been closing.
beforeEach(() => {
  vi.useFakeTimers({ now: (now += 100_000) });
  posted.mockReset();
});
afterEach(() => void vi.useRealTimers());

const options = [
  { n: '制度', v: '1' },
  { n: '合同', v: '2' },
];
const share = (query: string): LinkRecord => ({
  dbname: 'share',
  uitype: 'linkbox',
  autocomplete: { barevent: { callback: `url:Share.ashx?${query}&x=1` } },
});
const fields = (): Field[] => [
  { dbname: 'filecategory', uitype: 'selectbox', defvalue: '2', source: { options } },
  { dbname: 'title', uitype: 'textbox', defvalue: '手册', visible: true },
  { dbname: 'filedescription', uitype: 'textbox', value: '第二版', visible: true },
  { dbname: 'weight', uitype: 'numberbox', numbit: 2, visible: true },
  share('share1=&share2='),
  { dbname: 'share1', uitype: 'hiddenbox' },
  { dbname: 'share2', uitype: 'hiddenbox' },
  { dbname: 'fileupload', uitype: 'uploadbox' },
];
const answerWith = (callback: object): PageDocument => ({ header: {}, body: { callback } });

async function open(layout: FieldLayout[] = [], more: BillRecord = {}) {
  posted.mockResolvedValueOnce(answerWith({ layouts: layout.length ? [{ fields: layout }] : null }));
  const bill = {
    caption: '文档添加',
    groups: [{ dbname: 'base', visible: true, fields: fields() }],
    ...more,
  };
  const page = openEditor(bill, {
    page: new DocumentForm(),
    url: 'http://erp/view/addDocument.ashx?a=1',
  }) as DocumentForm;
  await flushPromises();
  const named = (name: string) => page.bill.groups![0]!.fields.find(({ dbname }) => dbname === name)!;
  return { page, named };
}

test('all fields are asked for at once; the layout has the last word, but for those of this form', async () => {
  const { page, named } = await open([
    { dbname: 'filecategory', nshow: true },
    { dbname: 'other', nshow: false },
    { dbname: 'filedescription', nshow: true },
    { dbname: 'weight', nshow: false, newattributes: [{ n: 'value', v: '3' }] },
  ]);
  expect(lastRequest()).toMatchObject({
    url: 'http://erp/view/addDocument.ashx?a=1',
    model: 'Bill',
    action: 'init',
    cmdkey: 'SYSBillFieldCallBack',
    cmdtxt: 'ShowBillMoreFields',
    values: { ismore: 1, title: '手册', filecategory: '2' },
  });
  expect(lastRequest().values).not.toHaveProperty('__billbackevent');
  expect([named('filecategory').uitype, named('title').visible, named('filedescription').visible]).toEqual([
    'labelbox',
    true,
    false,
  ]);
  expect(named('weight')).toMatchObject({ visible: false, value: '3.00', text: '3' });
  // Inputs show the text.
  expect(['title', 'filedescription'].map((name) => named(name).text)).toEqual(['手册', '第二版']);
  expect(page.saveButtons[0]!.text).toBe('保存');
});

test('a group shows unless the server hides it, also one that comes later', async () => {
  const groups = [
    { dbname: 'base', fields: fields() },
    { dbname: 'more', visible: false, fields: [] },
  ];
  const { page } = await open([], { groups });
  const isShown = (group: Group) => mount(GroupSection, { props: { page, group } }).isVisible();
  expect(page.bill.groups!.map(isShown)).toEqual([true, false]);
  const added = { dbname: 'files', fields: [] };
  const layouts = [...groups, added].map(({ dbname }) => ({ dbname, fields: [] }));
  page.updateBillDatasToDatas(answerWith({ layouts, newbill: { groups: [added] } }));
  expect(page.bill.groups!.map(isShown)).toEqual([true, false, true]);
});

test.each([
  [2, '有效时间不可为空'],
  [1, ''],
  ['1', ''],
])('a document needs its dates, unless it is valid without an end: %j', async (value, problem) => {
  await open();
  const pdatas = [{ title: '有效期限', value }];
  expect(new DocumentTerm({ title: '有效时间', notnull: 1, value: ',' }, { pdatas }).problem()).toBe(problem);
});

test('labels start with the default, or with the first where it is empty; each tap tells the page', () => {
  const chosen = (field: Field) => {
    const told = vi.fn();
    const control = new LabelControl({ source: { options }, ...field }, {}, told);
    control.created();
    return { control, told, value: control.datas.value };
  };
  expect([{ defvalue: '2' }, { defvalue: '' }, {}, { defvalue: '2', value: '1' }].map(chosen)).toMatchObject([
    { value: '2' },
    { value: '1' },
    { value: undefined },
    { value: '1' },
  ]);
  const { control, told } = chosen({ defvalue: '2' });
  expect(told).not.toHaveBeenCalled();
  control.labelClick(options[1]!, true);
  expect(told).toHaveBeenCalledWith('fieldscallback', control.datas);
});

test('a label asks the server by its action or its event, and the answer changes the form', async () => {
  const { page, named } = await open();
  await page.fieldsCallback({ dbname: 'filecategory' });
  expect(posted).toHaveBeenCalledTimes(1);

  posted.mockResolvedValueOnce(answerWith({}));
  await page.fieldsCallback({ dbname: 'x', action: 'sys.bill.action.callback.click:Changed:1' });
  expect(lastRequest()).toMatchObject({
    url: 'http://erp/view/addDocument.ashx?a=1&__msgid=sysfieldcallback',
    values: { __billbackevent: 'Changed', title: '手册' },
  });
  expect(lastRequest()).not.toHaveProperty('cmdkey');

  store('checkedShareData', 'x');
  window.productChange = settleFields;
  const renewed = [{ dbname: 'title', uitype: 'textbox', value: '合同' }, share('')];
  posted.mockResolvedValueOnce(
    answerWith({
      layouts: [
        { dbname: 'gone', deleted: true, fields: [] },
        { dbname: 'base', fields: [{ dbname: 'filecategory', nshow: false }] },
      ],
      newbill: { groups: [{ dbname: 'base', fields: renewed }] },
    }),
  );
  await page.fieldsCallback({ callback: [{ procname: 'Changed' }] });
  expect(lastRequest()).toMatchObject({ cmdkey: 'SYSBillFieldCallBack', cmdtxt: 'Changed' });
  expect([page.bill.groups!.length, named('title').value]).toEqual([1, '合同']);
  expect(window.host!.storage.getItem('checkedShareData')).toBeFalsy();
  window.productChange = undefined;
});

test('what the answer to a save leads to', async () => {
  const { page, named } = await open([], { url: 'Save.ashx' });
  const effects: unknown[] = [];
  app.sendMessage = (name) => void effects.push(name);
  ui.success = ui.error = ui.toast = (text) => void effects.push(text);
  ui.close = () => void effects.push('closed');
  const save = async (body: object) => {
    effects.length = 0;
    posted.mockResolvedValueOnce({ header: { status: 0 }, body });
    await page.publish();
    await vi.advanceTimersByTimeAsync(1000);
    return [...effects];
  };
  const closing = { message: { text: '保存成功', target: 'close' } };

  expect(await save({ message: { text: '已完成一半' } })).toEqual(['已完成一半']);
  expect(lastRequest()).toMatchObject({
    url: 'http://erp/view/Save.ashx',
    cmdkey: 'SysBillSave',
    values: { title: '手册' },
  });
  named('fileupload').value = 'a.pdf';
  const choice = { dbname: 'approver', uitype: 'selectbox' };
  const layers = [{ groups: [{ fields: [choice] }], commandbuttons: [] }];
  expect(await save({ callback: { newbill: { layers: [] } }, ...closing })).toEqual([]);
  expect(page.showSpLayer).toBe(false);
  expect(await save({ callback: { newbill: { layers } } })).toEqual([]);
  expect(page.showSpLayer).toBe(true);
  expect(page.layerData).toMatchObject({
    dbname: 'approver',
    isRadio: true,
    url: 'http://erp/view/Save.ashx?resulttype=json',
    params: posted.mock.lastCall![1],
  });
  expect(await save({ callback: { scripttext: 'ui.toast("好")' }, ...closing })).toEqual([
    'onRefreshMessage',
    '好',
  ]);
  expect(await save(closing)).toEqual(['保存成功', 'onRefreshMessage', 'onRefreshMessage', 'closed']);
});

test('those who may read the document come back from the page on which they are chosen', async () => {
  const { named } = await open();
  listenForReaders();
  const sent = vi.spyOn(app, 'sendMessage');
  store('shareCbName', 'linkEvent_1');
  const take = app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === 'returnShare')!.fun;
  const readers = [
    { ord: 7, name: '李娜', share1: '1', share2: '0' },
    { ord: 9, name: '王磊', share1: 1, share2: 1 },
  ];
  take({ Item: JSON.stringify(readers) } as never);
  expect(sent).toHaveBeenCalledWith('linkEvent_1', {
    selectData: readers,
    selectDataId: [7, 9],
    selectDataName: ['李娜', '王磊'],
    cbModel: 'shareCb',
  });
  expect([named('share1').value, named('share2').text]).toEqual(['7,9', '9']);
  expect(named('share')).toMatchObject(share('share1=7,9&share2=9'));
  expect(() => take({ Item: '?' } as never)).toThrow();
});

test('the quantity on a card keeps to its bounds, also to one of 0', async () => {
  await open();
  const told: unknown[] = [];
  ui.toast = (text) => void told.push(text);
  const control = new DocumentQuantity({ value: 6, min: 5, max: 8 });
  control.created();
  control.less();
  control.less();
  expect([control.datas.value, told]).toEqual([5, ['不可低于下限:5']]);
  const typed = (text: string) => {
    control.typed = text;
    return control.typed;
  };
  expect(['7', '1.', '12', 'x'].map(typed)).toEqual(['7', '7', '12', '7']);
  control.datas = { value: 0, max: 0 };
  control.more();
  expect([control.datas.value, told]).toEqual([0, ['不可低于下限:5', '不可高于上限:8', '不可高于上限:0']]);
});
