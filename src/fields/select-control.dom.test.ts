import { nextTick } from 'vue';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { fakeCard } from '@/document/fake-card';
import type { Field } from '@/shell/page-document';
import { type FakeForm, openFakeForm } from './fake-form';
import { SelectControl } from './select-control';
import { specialSelect } from './special-selects';

let form: FakeForm;
beforeEach(() => {
  form = openFakeForm();
});

/** A source with the options A, B and C, whose values are 1, "2" and 3. */
const source = () => ({
  options: [
    { n: 'A', v: 1 },
    { n: 'B', v: '2' },
    { n: 'C', v: 3 },
  ],
});
const encoded = (record: object) => `__json:${JSON.stringify(record)}`;
const show = (field: Field, place = {}) =>
  form.show(specialSelect(field) ?? SelectControl, { source: source(), ...field }, place);

/** Chooses the option at a place; gives what was emitted. */
function choose(control: SelectControl, place: number) {
  const emit = (control.emit = vi.fn());
  control.changeStatus(true);
  expect(control.showOptions).toBe(true);
  control.select(control.datas.source!.options![place]!);
  expect(control.showOptions).toBe(false);
  return emit.mock.calls;
}

function send(name: string, data?: unknown): void {
  app.sendMessage(name, data);
  app.MessagePoll.TryRecSystemMessage();
}

/** What the page opened last: its path and what it was given. */
function watchPages() {
  const create = vi.fn();
  window.host!.webview.create = create;
  return () => {
    const [path, id, , extras] = create.mock.lastCall ?? [];
    return { path, id, extras };
  };
}

const custom = '!B__SysCusmf_1';

describe('a single choice starts', () => {
  it.each<[field: Field, text: Field['text'], value: Field['value']]>([
    [{ value: 2 }, 'B', 2],
    [{ defvalue: '3' }, 'C', '3'],
    [{ defvalue: '3', defaultVal: '1' }, 'A', '1'],
    [{ value: '1', defvalue: '3' }, 'A', '1'],
    [{ value: '9', defvalue: '3', text: 'x' }, 'C', '9'],
    [{ value: '0', text: '0' }, '', '0'],
    [{ dbname: 'AcceptanceSort', value: '0', defvalue: '2' }, 'B', '2'],
    [{ isSetUp: true, value: '', defaultVal: '2' }, 'B', '2'],
    [{ dbname: custom, value: '9' }, 'A', 1],
    [{ dbname: custom, value: '2' }, 'B', '2'],
    [{ dbname: 'ProductAttr1', value: '0', text: '0', source: {} }, '', '0'],
    [{ defvalue: encoded({ fieldvalue: 5, source: { options: [{ n: 'E', v: 5 }] } }), value: 5 }, 'E', 5],
  ])('%j', (field, text, value) => {
    const { datas } = show(field);
    expect([datas.text, datas.value]).toEqual([text, value]);
  });
});

it('the text of a choice follows when the page changes the value or the options', async () => {
  const { datas } = show({ value: 1 });
  datas.value = 3;
  await nextTick();
  expect(datas.text).toBe('C');
  datas.source = { options: [{ n: 'D', v: 3 }] };
  await nextTick();
  expect(datas.text).toBe('D');
});

describe('choosing an option', () => {
  const callback = [{ procname: 'Change' }];
  const typejson = '{"callback":[{"procname":"a.Change"}]}';

  it.each<[field: Field, place: object, events: unknown[][]]>([
    [{}, {}, [['applytypecallback', 'field', undefined]]],
    [{ typejson: '{}' }, { index: 0 }, [['applytypecallback', 'field', 0]]],
    [{ callback }, {}, [['applytypecallback', 'option']]],
    [
      { callback, typejson },
      { index: 2 },
      [
        ['applytypecallback', 'option'],
        ['changefeildcallback', 'field', 2],
      ],
    ],
    [{ callback: [{ procname: 'OnCateidCallBack' }] }, { index: 2 }, [['gongxucallback', 'field']]],
    [{ typejson }, { index: 0, position: 0 }, [['lvwcallback', 'field']]],
    [{ dbname: 'Field_1', callback }, {}, []],
    [{ dbname: 'AcceptanceType', value: '2' }, {}, []],
  ])('of %j on %j', (field, place, events) => {
    const control = show(field, place);
    const { datas } = control;
    const option = datas.source!.options![1];
    const emitted = choose(control, 1);
    expect([datas.text, datas.value]).toEqual(['B', '2']);
    expect(emitted).toEqual(
      events.map(([event, record, ...more]) => [event, record === 'field' ? datas : option, ...more]),
    );
  });

  it('tells scripts what was chosen before, and the server which row it is', () => {
    const [[, option]] = choose(show({ dbname: 'bz', value: 1, callback }), 2) as [[string, object]];
    const originObj = { text: 'A', value: 1, dbname: 'bz' };
    expect(option).toEqual({ n: 'C', v: 3, originObj, callback: callback[0], dbname: 'bz' });
    const cell = show({ typejson }, { index: 0, position: 0 });
    choose(cell, 1);
    expect(cell.datas.rowindex).toBe('0');
  });

  it('writes it into the row of the card, which keeps its own options', () => {
    const headers = ['kind', 'unit'].map((dbname, index) => ({ dbname, index }));
    const unit = encoded({ fieldvalue: 1, source: source() });
    const lines: Field = { dbname: 'lines', uitype: 'listview', listview: { headers, rows: [['1', unit]] } };
    const groups = [{ title: '明细', fields: [lines] }];
    form = openFakeForm({}, { bill: { groups }, lvwData: lines, detailList: [fakeCard({})] });
    choose(show({ index: 0 }, { index: 0 }), 1);
    choose(show({ index: 1 }, { index: 0 }), 2);
    const [[kind, text]] = newApp!.lvwData!.listview!.rows as [[string, string]];
    const cell = JSON.parse(text.slice('__json:'.length));
    expect([kind, cell.fieldvalue, cell.source.options.length]).toEqual(['2', '3', 3]);
  });

  it('keeps an encoded unit encoded', () => {
    const unit = encoded({ fieldvalue: 1, rate: 12 });
    const control = show({ dbname: 'AssistUnit', value: unit, defvalue: unit });
    choose(control, 1);
    expect([control.datas.text, control.datas.value]).toEqual(['B', encoded({ fieldvalue: '2', rate: 12 })]);
  });
});

describe('a tap on a single choice', () => {
  it.each<[field: Field, toasts?: string[]]>([
    [{ edit: false }],
    [{ display: 'disabled' }],
    [{ visiblepredisplay: 'readonly' }],
    [{ dbname: 'WareHousePositionID' }, ['请先选择仓库']],
  ])('opens nothing with %j', (field, toasts = []) => {
    form = openFakeForm({}, { bill: { groups: [{ fields: [{ dbname: 'stage', text: '0' }] }] } });
    const control = show(field);
    control.changeStatus(true);
    expect([control.showOptions, form.toasts()]).toEqual([false, toasts]);
  });

  it('opens a page with a search for more than 50 options', () => {
    const options = Array.from({ length: 51 }, (_, v) => ({ n: `Option ${v}`, v }));
    const opened = watchPages();
    choose(show({ source: { options: options.slice(1) } }), 0);
    const control = show({ source: { options } });
    control.changeStatus(true);
    const { path, id, extras } = opened();
    expect([path, id, extras.datas]).toEqual([
      '../view/subpage/options-search.html',
      'h_optionssearch',
      control.datas,
    ]);
    send(extras.cbname, options[7]);
    expect([control.datas.text, control.datas.value]).toEqual(['Option 7', 7]);
    expect(form.events()).toEqual([['applytypecallback']]);
  });

  it('lets the user choose a printer', () => {
    const control = show({ dbname: 'defaultPrint', title: '打印机设置', source: {} });
    control.changeStatus(true);
    form.answer('P1');
    expect([control.showOptions, control.datas.text, control.datas.value]).toEqual([false, 'P1', 'P1']);
  });
});

it('the workflow of a project counts once its phases are saved', () => {
  const none = { n: '不需要流程', v: 0 };
  const options = [none, { ...none, v: '0' }, { n: '标准流程', v: 4, url: 'p.ashx' }];
  const control = show({ dbname: 'ProcId', title: '项目流程', source: { options } });
  const opened = watchPages();
  expect([choose(control, 0), control.datas.value, opened().path]).toEqual([[], '0', undefined]);
  choose(control, 1);
  expect(opened().path).toBe('../view/bill-phase.html');
  choose(control, 2);
  expect(control.datas.text).toBe('不需要流程');
  const { ProcId, eventName } = JSON.parse(opened().extras.phaseObj);
  send(eventName);
  expect([ProcId, control.datas.text, control.datas.value]).toEqual([4, '标准流程', 4]);
});

it('the rule of a wage share says what can be done about it', () => {
  const topbar = { topbarTitle: '工序汇报' };
  form = openFakeForm({}, { topbar });
  const control = show({ dbname: 'WageShareRole', value: '2' });
  expect(control.datas.remark).toBe('调整');
  choose(control, 2);
  expect(control.datas.remark).toBe('设置');
  newApp!.sharesWages = true;
  choose(control, 0);
  expect(control.datas.remark).toBe('设置');
});

it('a process that was scanned is told without its name', async () => {
  const { datas } = show({ remark: '<i onclick="getIntoGXScanfPage(this)">' });
  send('scanBillSelectBoxMessage', { id: 3 });
  await nextTick();
  expect([datas.text, datas.value]).toEqual(['C', 3]);
});

it.each<[field: Field, problem: string]>([
  [{ notnull: 1, title: '币种' }, '币种不可为空'],
  [{ notnull: 1, value: 1 }, ''],
  [{ notnull: 1, dbname: 'defaultPrint', visible: false }, ''],
  [{ notnull: 1, dbname: 'defaultPrint', title: '打印机', visible: true }, '打印机不可为空'],
])('a save finds in the choice %j: %s', (field, problem) => {
  expect(show(field).problem()).toBe(problem);
});
