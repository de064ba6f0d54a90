/*
 * Takes text controls through their life on a fake form: the value they start with, what typing
 * leaves, what is shown and what the check before a save reports. Most cases are table rows that
 * give a record and the expected result, so a new rule usually needs just one more row. The form
 * is made anew before each test, with two decimals for money and numbers. Reading form.events()
 * also empties it, so a second look within a test sees what came since the first.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { Field } from '@/shell/page-document';
import { edit, type FakeForm, openFakeForm } from './fake-form';
import { EmailControl, HiddenControl, TextareaControl } from './plain-controls';
import { TextControl } from './text-control';
import type { TextRecord } from './text-kinds';

let form: FakeForm;

beforeEach(() => {
  form = openFakeForm({ moneybit: 2, numberbit: 2 });
});

/**
 * A name that isCustomField accepts; a number field called this starts empty instead of with 0.00.
 */
const custom = '!B__SysCusmf_1';

describe('a text field starts', () => {
  // The text is given only where it differs from the value. The rows also fix an order: a value of
  // the record's own comes before defaultVal, and that before defvalue. An open number starts as
  // 0.00 even with numbit 3.
  it.each<[field: Field, value: Field['value'], text?: Field['text']]>([
    [{}, ''],
    [{ defvalue: 'b' }, 'b'],
    [{ defvalue: 'b', defaultVal: 'a' }, 'a'],
    [{ value: 'c', defvalue: 'b' }, 'c'],
    [{ value: 'c', defvalue: 'b', text: 'd' }, 'c', 'd'],
    [{ dbtype: 'number', numbit: 3 }, '0.00'],
    [{ dbtype: 'number', dbname: custom }, ''],
    [{ title: '产品属性1', value: '0' }, '0', ''],
    [{ dbname: 'xlh', value: '{"SerialNumbers":"S1,S2"}' }, 'S1,S2'],
    [{ dbname: 'xlh', value: '__json', defvalue: '__json:{"SerialNumbers":"S3"}' }, 'S3'],
    [{ dbname: 'xlh', value: '123,456' }, '123,456'],
  ])('%j', (field, value, text = value) => {
    const { datas } = form.show(TextControl, field);
    expect([datas.value, datas.text]).toEqual([value, text]);
  });
});

it('a text that the user has cleared stays so when an answer puts a copy of its record in its place', () => {
  const control = form.show(TextControl, { defaultVal: 'b' });
  edit(control, '');
  // The copy still carries defaultVal "b" beside the emptied value, so applying the default again
  // would undo what the user did.
  const { datas } = form.show(TextControl, { ...control.datas });
  expect([datas.value, datas.text]).toEqual(['', '']);
});

describe('typing into a text field', () => {
  // The texts are typed one after another and then the input is left; any further items are the
  // toasts expected. A number's input is emptied on focus, so a row without texts, or with an
  // unusable last one such as "1.2.", gets its former value back. In the maxv row 150 is refused
  // and the accepted 15 stays. Money is cut, not rounded: 12.345 gives 12.34.
  it.each<[field: TextRecord, texts: string[], value: Field['value'], ...toasts: string[]]>([
    [{ maxl: 3 }, ['abcd'], 'abc'],
    [{ max: 2, maxl: 3 }, ['abcd'], 'ab'],
    [{}, ['one\nline'], 'one line'],
    [{ dbtype: 'money', numbit: 2 }, ['12.345'], '12.34'],
    [{ dbtype: 'money', numbit: 2 }, ['12'], '12.00'],
    [{ dbtype: 'money' }, ['1.2.3x'], '1.23'],
    [{ dbtype: 'money', numbit: 2 }, ['.5'], '0.50'],
    [{ dbtype: 'money', value: '8.50' }, [], '8.50'],
    [{ dbtype: 'money', numbit: 2, value: '1,200.50' }, [], '1,200.50'],
    [{ dbtype: 'number', value: '5' }, ['1.2', '1.2.'], '5'],
    [{ dbtype: 'number', value: '5' }, ['.'], '5'],
    [{ dbtype: 'number', maxv: 100 }, ['15', '150'], '15', '不可高于上限:100'],
    [{ dbtype: 'number', maxv: '' }, ['150'], '150'],
    [{ dbtype: 'int' }, ['1a2'], '12'],
    [{ dbtype: 'int' }, ['12.50'], '12'],
    [{ dbtype: 'mobile' }, ['138 1234 56789'], '13812345678'],
    [{ dbtype: 'mobile' }, ['+86 138-1234-5678'], '13812345678'],
    [{ dbtype: 'mobile', title: '手 机' }, ['123'], '123', '手机不符合格式要求'],
    [{ id: 'phone1', dbtype: 'string' }, ['12'], '12'],
    [{ dbtype: 'email', title: '邮箱' }, ['a@b'], 'a@b', '邮箱不符合格式要求'],
    [{ id: 'url', title: '网址' }, ['erp'], 'erp', '网址不符合格式要求'],
    [{ dbname: 'url' }, ['erp'], 'erp'],
  ])('%j: %j gives %j', (field, texts, value, ...toasts) => {
    const control = form.show(TextControl, field);
    edit(control, ...texts);
    expect([control.datas.value, ...form.toasts()]).toEqual([value, ...toasts]);
  });

  it('is told to the page where the text is plain', () => {
    const place = { index: 2, rowindex: 1 };
    edit(form.show(TextControl, {}, place), 'a');
    expect(form.events()).toEqual([
      ['inputtextchange', 2],
      ['inputfocuschange', 2, 1],
    ]);
    // An address is a kind of its own: it reports each change but not the leaving of the input.
    // Money, below, reports neither.
    edit(form.show(TextControl, { dbname: 'address' }, place), 'a');
    expect(form.events()).toEqual([['inputtextchange', 2]]);
    edit(form.show(TextControl, { dbtype: 'money' }, place), '1');
    expect(form.events()).toEqual([]);
  });
});

describe('a text field shows', () => {
  // The third column is plainText where the field is plain and the typed content otherwise.
  // "locked" closes a plain text but leaves an address open. A number's unit goes when the field
  // is readonly, while money keeps its unit, or its remark when it has none.
  it.each<[field: TextRecord, isPlain: boolean, shown: Field['value'], unit?: string]>([
    [{ value: 'v', text: 't', display: 'readonly', unit: 'kg' }, true, 'v', 'kg'],
    [{ value: 'v', text: 't', display: 'locked' }, true, 'v'],
    [{ value: 'v', text: 't', edit: false }, true, 'v'],
    [{ value: 'v', text: 't', edit: false, dbname: 'productAttr1' }, true, 't'],
    [{ value: 'v', text: 't', display: 'disedit', dbname: 'address', unit: 'kg' }, true, 't'],
    [{ value: 'v', text: 't', display: 'locked', dbname: 'address' }, false, 't'],
    [{ value: 'S1', display: 'disedit', dbname: 'xlh', autocomplete: { barico: 1 } }, false, 'S1'],
    [{ value: '5', dbtype: 'money', onlyread: true, remark: '元' }, true, '5', '元'],
    [{ value: '5', dbtype: 'number', display: 'readonly', unit: 'kg' }, true, '5'],
    [{ value: 'v', unit: '<a onclick="getIntoExpressOrderScanfPage()">扫</a>' }, false, 'v'],
  ])('%j', (field, isPlain, shown, unit = '') => {
    const control = form.show(TextControl, field);
    expect([control.isPlain, isPlain ? control.plainText : control.typed, control.suffix]).toEqual([
      isPlain,
      shown,
      unit,
    ]);
  });
});

describe('the check before a save', () => {
  const missing = '名称不可为空';
  const malformed = '名称不符合格式要求';

  // An empty message means that the check passes. For a TextControl, readonly lifts the demand for
  // a value but not the one for the right format; the other two kinds demand a value even then.
  // The dbtype "string" switches off what a name such as mobile1 implies, and an expression that
  // can't be compiled, "(", lets everything through.
  it.each<
    [Kind: typeof TextControl | typeof EmailControl | typeof TextareaControl, field: Field, msg: string]
  >([
    [TextControl, { notnull: true }, missing],
    [TextControl, { notnull: true, value: ' ' }, missing],
    [TextControl, { notnull: true, display: 'readonly' }, ''],
    [TextControl, { value: '123', dbtype: 'mobile', display: 'readonly' }, malformed],
    [TextControl, { value: '123', dbname: 'mobile1' }, malformed],
    [TextControl, { value: '123', dbname: 'mobile1', dbtype: 'string' }, ''],
    [TextControl, { value: '010-12345678', dbtype: 'phone' }, ''],
    [TextControl, { value: 'x', dbname: 'fax' }, ''],
    [TextControl, { value: 'x', dbname: 'fax', verifregexp: '^\\d+$' }, malformed],
    [TextControl, { value: 'x', dbname: 'fax', verifregexp: '(' }, ''],
    [TextControl, { value: '12', dbname: 'fax', dbtype: 'phone', verifregexp: '^\\d+$' }, malformed],
    [TextControl, { value: 'a@b', dbname: 'email' }, malformed],
    [TextControl, { value: '-5', dbtype: 'money' }, malformed],
    [TextControl, { value: 'erp', id: 'url' }, ''],
    [EmailControl, { notnull: true, display: 'readonly' }, missing],
    [EmailControl, { value: 'a@b' }, ''],
    [EmailControl, { value: 'a@b', verifregexp: '\\.' }, malformed],
    [TextareaControl, { notnull: true, display: 'readonly' }, missing],
    [TextareaControl, { notnull: true, value: 'a' }, ''],
  ])('%o: %j %s', (Kind, field, msg) => {
    // Title and caption differ on purpose: the messages must name the caption.
    const control = form.show(Kind as typeof TextControl, { ...field, title: '标题', caption: '名称' });
    expect([control.submitValidate(true), control.msg, form.toasts()]).toEqual([!msg, msg, msg ? [msg] : []]);
  });
});

it('an e-mail address is taken when its field is left', () => {
  const started = form.show(EmailControl, { defaultVal: 'a@b.cn' });
  expect([started.datas.value, started.datas.text]).toEqual(['a@b.cn', 'a@b.cn']);
  expect(form.show(EmailControl, { value: 'a@b.cn', text: '' }).typed).toBe('a@b.cn');
  edit(started, 'a');
  // The record has no title, so the message starts without one. The malformed value is kept.
  expect([started.datas.value, form.toasts()]).toEqual(['a', ['不符合格式要求']]);
});

it('lines of text start and change as a whole, and take what is dictated', () => {
  const control = form.show(TextareaControl, { text: 'old', defvalue: 'new', max: 10 });
  const { datas } = control;
  expect([datas.value, datas.text]).toEqual(['new', 'new']);
  control.startVoice();
  edit(control, '123\n5678');
  form.answer('9ABCD');
  // The line break is kept, unlike in a TextControl. Dictation is added to the text as it stands
  // when the answer comes: 8 characters and 5 more are cut to the 10 that max allows, which drops
  // "BCD".
  expect([datas.value, datas.text]).toEqual(['123\n56789A', '123\n56789A']);
  edit(control, '');
  expect([datas.value, datas.text]).toEqual(['', '']);
});

it('a hidden field has its default', () => {
  const { datas } = form.show(HiddenControl, { text: 'old', defvalue: 'new' });
  expect([datas.value, datas.text]).toEqual(['new', 'new']);
});
