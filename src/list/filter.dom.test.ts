import { beforeEach, describe, expect, it, test, vi } from 'vitest';
import { type FakeForm, openFakeForm } from '@/fields/fake-form';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import type { DateRequest } from '@/shell/services';
import {
  CheckFilter,
  DateRangeFilter,
  isDateRange,
  LinkFilter,
  NumberRangeFilter,
  RadioFilter,
  RadioSearchFilter,
  RangeFilter,
  SelectFilter,
  TextFilter,
} from './filter-controls';
import { filterComponent, filterMap, type FilterRecord, filterText, resetFilter } from './filter-records';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

let form: FakeForm;
beforeEach(() => {
  form = openFakeForm({ numberbit: 2, ratebit: 4 });
  Bill.dot.number = 2;
});

test('each kind of condition has its component, starts anew, and adds its own to the filter', () => {
  const range = '2026-01-01 00:00:00,2026-01-31 23:59:59';
  const records: FilterRecord[] = [
    { id: 'a', dbname: 'x', type: 'check', selVal: [3, '1'] },
    { dbname: 'b', uitype: 'textbox', value: 'text' },
    { dbname: 'c', type: 'source', uitype: 'other', value: 7 },
    { dbname: 'd', type: 'dates', title: '下单日期', defvalue: range, startV: '2025-01-01' },
    { dbname: 'e', uitype: 'rangefield', startV: '1', endV: '2' },
    { dbname: 'f', uitype: 'radioboxs', defvalue: '2', value: '1' },
    { dbname: 'g', uitype: 'radiosearch', value: '1' },
    { dbname: 'h', type: 'unknown', value: '1' },
  ];
  expect(records.map(filterComponent)).toEqual([
    'filter-check',
    'filter-text',
    'filter-link-box',
    'filter-date-box',
    'filter-date-box',
    'radio-group-check',
    'filter-radiosearch',
    undefined,
  ]);
  const map = { a: '3,1', b: 'text', c: 7, d_0: '2025-01-01', d_1: undefined, e_0: '1', e_1: '2', f: '1' };
  expect(filterMap(records)).toEqual(map);
  expect(records.map((record) => filterText(record, map)).slice(0, 6)).toEqual([
    '3,1',
    'text',
    '7',
    '2025-01-01,',
    '1,2',
    '1',
  ]);
  resetFilter(records);
  expect(filterMap(records)).toEqual({
    a: '',
    b: '',
    c: '',
    d_0: '2026-01-01',
    d_1: '2026-01-31',
    e_0: '',
    e_1: '',
    f: '2',
  });
});

describe('ranges', () => {
  it('turns what is no number into one when a bound is left', () => {
    const control = form.show(RangeFilter, { max: 0 });
    const leave = (text: string) => {
      control.type('startV', text);
      control.format('startV');
      return control.datas.startV;
    };
    expect(['12a', '12.', '1.25', '', '-1'].map(leave)).toEqual(['0.00', '12.', '1.25', '', '0.00']);
  });

  it.each<[what: string, field: FilterRecord, before: string, typed: string, kept: string]>([
    ['a number at the limit', { max: 3 }, '1', '1000', '1000'],
    ['nothing above it', { max: 3 }, '100', '1000.5', '100'],
    ['any size without a limit', { max: '' }, '', '1000', '1000'],
    ['no further decimals', {}, '1.23', '1.234', '1.23'],
    ['those of a rate', { title: '紧急程度' }, '1.234', '1.2345', '1.2345'],
    ['no signs', {}, '5', '-5', '5'],
    ['wide digits as plain ones', {}, '', '１２。５', '12.5'],
    ['anything without limits', { max: 0, min: '0' }, '', 'x', 'x'],
    ['numbers only by its looks', { max: 0, min: 0, uiskin: 'number' }, '7', 'x', '7'],
    ['an emptied bound', { uiskin: 'number' }, '7', '', ''],
    ['twelve digits', { max: 0, min: 0, uiskin: 'number' }, '123456789012', '1234567890123', '123456789012'],
    ['its decimals', { max: 0, min: 0, uiskin: 'number' }, '1.23', '1.234', '1.23'],
  ])('keeps %s', (_, field, before, typed, kept) => {
    const control = form.show(NumberRangeFilter, { ...field, startV: before } as FilterRecord);
    expect([control.type('startV', typed), control.datas.startV]).toEqual([kept, kept]);
  });

  it('has dates where the field says so, and warns of those in the wrong order', () => {
    const kinds: FilterRecord[] = [
      { uiskin: 'date' },
      { type: 'datetimes' },
      { uiskin: 'number' },
      { uitype: 'rangefield' },
    ];
    expect(kinds.map(isDateRange)).toEqual([true, true, false, false]);

    const requests: DateRequest[] = [];
    const days = ['2026-03-01', '2026-02-01'];
    window.nativeDate.selectDate = (request, answer) => {
      requests.push(request);
      answer(days.shift()!);
    };
    const control = form.show(DateRangeFilter, { title: '日期' });
    control.openDateBox('startV');
    control.openDateBox('endV');
    expect(requests[1]).toMatchObject({ type: 'yyyy-MM-dd', title: '日期', start: '', end: '' });
    expect([control.datas.startV, control.datas.endV]).toEqual(['2026-03-01', '2026-02-01']);
    expect(form.toasts()).toEqual(['开始时间不能晚于结束时间']);
  });
});

describe('options', () => {
  const [one, two] = [{ n: 'one', v: 1 }, { n: 'two', v: 2 }]; // prettier-ignore
  const source = { options: [one, two] };

  it('are ticked, or chosen one at a time', () => {
    const check = form.show(CheckFilter, { source });
    const ticks = [two, one, two].map((option) => (check.choose(option), check.datas.selVal));
    expect(ticks).toEqual([[2], [2, 1], [1]]);
    const select = form.show(SelectFilter, { source, uitype: 'selectbox' });
    const values = [one, two, two].map((option) => (select.choose(option), select.datas.value));
    expect(values).toEqual([1, 2, '']);
    const radio = form.show(RadioFilter, { source, uitype: 'radioboxs', defvalue: '2', discheckvalues: '1' });
    expect([radio.isChosen(two), radio.isDisabled(one), radio.isDisabled(two)]).toEqual([true, true, false]);
  });

  it.each<[what: string, field: FilterRecord, value: unknown]>([
    ['the default', { defvalue: 2 }, 2],
    ['the value that it has', { defvalue: 2, value: 1 }, 1],
    ['nothing', {}, ''],
    ['nothing in a field that the company defined', { dbname: '@sys_mforlist_1' }, ''],
    ['the value of such a field', { dbname: '@sys_mforlist_1', value: 2 }, 2],
  ])('starts with %s', (_, field, value) => {
    expect(form.show(SelectFilter, { ...field, source, type: 'select' }).datas.value).toBe(value);
  });

  it('filter by themselves at once', () => {
    const emit = vi.fn();
    new RadioSearchFilter({ id: 'due', dbname: 'x', source }, {}, emit).choose(two);
    expect(emit).toHaveBeenCalledWith('conditionchange', { due: 2 });
  });
});

test.each([
  [{}, 200],
  [{ max: 0 }, 200],
  [{ max: 30 }, 30],
  [{ max: 30, maxl: '10' }, 10],
])('a text with the limits %j has %i characters at most', (field, length) => {
  expect(form.show(TextFilter, field).maxlength).toBe(length);
});

const node = (value: number, ...nodes: unknown[]) => ({ value, text: '', nodes });

describe('what is picked on a page', () => {
  const open = vi.fn();
  beforeEach(() => {
    open.mockReset();
    vi.mocked(post)
      .mockReset()
      .mockImplementation(async () => ({ header: {}, body: {} }));
    ui.CQVMLPageHandle = open;
    app.MessagePoll.__evmsgfunStruct.length = 0;
  });

  /** Opens the picker; the function answers. */
  async function pick(control: LinkFilter): Promise<(answer: object) => void> {
    await control.openlink();
    const [, , { cbName }] = open.mock.lastCall as [unknown, string, { cbName: string }];
    const { fun } = app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === cbName)!;
    return (answer) => fun(answer as never);
  }

  it('is known by its names, and ticked again in the picker', async () => {
    const control = form.show(LinkFilter, {
      id: 'cate',
      title: '人员',
      links: [{ url: 'http://erp/tree.ashx?a={@a}' }],
    });
    (await pick(control))({ cbModel: 'radioCb', text: 'A', value: 7 });
    expect([control.shownText, control.datas.value]).toEqual(['A', '7']);
    (await pick(control))({ cbModel: 'checkCb', selectDataName: ['B', 'C'], selectDataId: [3, 5] });
    expect([control.shownText, control.datas.value]).toEqual(['B,C', '3,5']);
    const [document, address, given] = open.mock.lastCall as [PageDocument, string, object];
    expect([document.defaultVal, address]).toEqual([[7], 'http://erp/tree.ashx?a={@a}']);
    expect(given).toMatchObject({ cbName: expect.stringMatching(/^filteEvent_cate/), caption: '人员' });
    (await pick(control))({ cbModel: 'listCb' });
    expect(control.datas.value).toBe('3,5');
  });

  it('tells branches of customer categories from leaves, also when the filter is reset', async () => {
    const control = form.show(LinkFilter, { title: '客户分类', type: 'source', url: 'tree.asp' });
    const selectData = [node(4), node(1, node(2)), node(6)];
    const names = ['a', 'b', 'c'];
    (await pick(control))({ cbModel: 'checkCb', selectDataName: names, selectDataId: [4, 1, 6], selectData });
    expect(control.datas.value).toBe('1|4,6');
    resetFilter([control.datas]);
    await vi.waitFor(() => expect([control.datas.value, control.shownText]).toEqual(['|', '']));
  });
});
