import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { DateRequest } from '@/shell/services';
import { DateControl, DateRangeControl, ProductionDateControl } from './date-control';
import type { DateRecord } from './date-picker';
import { type FakeForm, openFakeForm } from './fake-form';

let form: FakeForm;
/** What the host's picker was last asked, and its answer. */
let asked: DateRequest | undefined;
let pick: (date: string) => void;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2025, 5, 7, 8, 30) });
  open();
});
afterEach(() => void vi.useRealTimers());

function open(page: PageRoot = {}): void {
  form = openFakeForm({}, page);
  asked = undefined;
  window.nativeDate.selectDate = (request, answer) => {
    asked = request;
    pick = answer;
  };
}

const show = (field: DateRecord, place = {}) => form.show(DateControl, { visible: true, ...field }, place);
const range = (field: DateRecord, place = {}) => form.show(DateRangeControl, field, place);
const term = (value: string) => ({ fields: [{ title: '有效期限', value }] });
const time = (...parts: [number, number, number?, number?, number?]) => new Date(...parts).getTime();

it.each<[field: DateRecord, format: string, onReports?: string]>([
  [{}, 'yyyy-MM-dd'],
  [{ type: 'date', dateui: 'datetime' }, 'yyyy-MM-dd'],
  [{ type: 'datetime' }, 'yyyy-MM-dd HH:mm:ss'],
  [{ dateui: 'time' }, 'HH:mm'],
  [{ type: 'month' }, 'yyyy-MM', 'yyyy-MM-dd'],
  [{ dateui: 'dateminute' }, 'yyyy-MM-dd HH:mm'],
  [{ type: 'month', typejson: '{"dateui":"DateTime"}' }, 'yyyy-MM-dd HH:mm:ss'],
  [{ typejson: '{"dateui":"DateMinute"}' }, 'yyyy-MM-dd HH:mm'],
  [{ typejson: '{"dateui":"time"}' }, 'HH:mm'],
  [{ typejson: '{"dateui":"Time"}' }, 'yyyy-MM-dd'],
  [{ type: 'time', typejson: '{}' }, 'yyyy-MM-dd'],
])('a date field with %j has the format %s', (field, format, onReports = format) => {
  const formats = [show(field), form.show(ProductionDateControl, field)].map((control) => control.format);
  expect(formats).toEqual([format, onReports]);
});

describe('the picker of a date', () => {
  const birth = { uitype: 'bill.action.setage({@age})' };
  const earliest = -2208988800000;

  it.each<[field: DateRecord, request: Partial<DateRequest>]>([
    [{ value: '2024-06-07' }, { value: time(2024, 5, 7), start: '', end: '' }],
    [{ defvalue: '2024-06-07 10:20:30', type: 'datetime' }, { value: time(2024, 5, 7, 10, 20) + 30000 }],
    [{ value: '10:20', type: 'time' }, { value: time(2025, 5, 7, 10, 20) }],
    [{ value: 'soon' }, { value: time(2025, 5, 7, 8, 30) }],
    [
      { startV: '2024-01-02', endV: '2024-03-04', title: '日期' },
      { start: time(2024, 0, 2), end: time(2024, 2, 4), title: '日期' },
    ],
    [birth, { start: earliest }],
    [{ ...birth, startV: '1950-01-01' }, { start: time(1950, 0, 1) }],
    [{ id: 'Field_1', title: '日期' }, { title: '时间设置' }],
    [{ display: 'disedit' }, {}],
  ])('of %j is asked for %j', (field, request) => {
    show(field).openDateBox();
    expect(asked).toMatchObject(request);
  });

  it('knows months and parts of seconds, which iPhones don’t read', () => {
    const { parse } = Date;
    const read = (text: string) => (/^\d+\/\d+$|\.\d+$/.test(text) ? NaN : parse(text));
    vi.spyOn(Date, 'parse').mockImplementation(read);
    show({
      type: 'month',
      value: '2024-06',
      startV: '2024/1',
      endV: '2024-12-31 23:59:59.997',
    }).openDateBox();
    const end = time(2024, 11, 31, 23, 59) + 59000;
    expect(asked).toMatchObject({ value: time(2024, 5, 1), start: time(2024, 0, 1), end });
  });

  it('leaves the limits out on production reports', () => {
    form.show(ProductionDateControl, { ...birth, endV: '2024-03-04' } as DateRecord).openDateBox();
    expect(asked).toMatchObject({ start: earliest, end: '' });
  });

  it.each(['readonly', 'disabled'])('stays closed for a field that is %s', (display) => {
    show({ display }).openDateBox();
    expect(asked).toBeUndefined();
  });

  it('gives the date to the field, the age to the form, and tells the page', () => {
    open({ bill: { groups: [{ fields: [{ dbname: 'age' }] }] } });
    const callback = [{ procname: 'Change' }];
    const control = show({ ...birth, dbname: 'born', text: 'old', callback }, { index: 2 });
    const emit = (control.emit = vi.fn());
    control.openDateBox();
    pick('1990-07-15');
    expect(control.datas).toMatchObject({ value: '1990-07-15', text: 'old' });
    expect(newApp!.bill!.groups![0]!.fields[0]).toMatchObject({ value: 35, text: 35 });
    expect(emit.mock.calls).toEqual([
      ['applytimecallback', { dbname: 'born', n: 'born', v: '1990-07-15', callback: callback[0] }],
      ['inputtextchange', control.datas, 2],
    ]);
  });
});

describe('a range of dates', () => {
  it.each<[field: DateRecord, value: string]>([
    [{}, ','],
    [{ value: '2024-01-02,' }, '2024-01-02,'],
    [{ value: ',', startV: '2024-01-02' }, '2024-01-02,'],
    [{ defvalue: ',2024-01-02' }, ',2024-01-02'],
  ])('starts from %j with "%s"', (field, value) => expect(range(field).datas.value).toBe(value));

  it('limits each date by the other; one beyond it is pointed out and kept', () => {
    const control = range({ title: '期限', value: '2024-01-02,' });
    control.openDateBox('endV');
    expect(asked).toEqual({
      type: 'yyyy-MM-dd',
      title: '期限',
      value: time(2025, 5, 7, 8, 30),
      start: time(2024, 0, 2),
      end: '',
    });
    pick('2024-03-04');
    control.openDateBox('startV');
    expect(asked).toMatchObject({ value: time(2024, 0, 2), start: '', end: time(2024, 2, 4) });
    expect(form.toasts()).toEqual([]);
    pick('2024-05-06');
    expect(form.toasts()).toEqual(['开始时间不能晚于结束时间']);
    const [startV, endV] = ['2024-05-06', '2024-03-04'];
    expect(control.datas).toMatchObject({ startV, endV, value: `${startV},${endV}` });
  });

  it.each<[display: string, opens: boolean]>([
    ['readonly', false],
    ['disabled', false],
    ['disedit', true],
  ])('that is %s opens the picker: %s', (display, opens) => {
    range({ display }).openDateBox('startV');
    expect(Boolean(asked)).toBe(opens);
  });

  it('is required unless the group says that the term has no end', () => {
    open({ bill: { groups: [term('0'), term('1')] } });
    const field: DateRecord = { title: '期限', notnull: 1 };
    const problems = [undefined, 0, 1].map((index) => range({ ...field }, { index }).problem());
    expect(problems).toEqual(['期限不可为空', '期限不可为空', '']);
    expect(range({ ...field, value: '2024-01-02,' }).problem()).toBe('');
  });
});

it.each<[field: DateRecord, problem: string, onReports?: string]>([
  [{ title: '日期', notnull: 1, visible: 1 }, '日期不可为空'],
  [{ title: '日期', notnull: 1, visible: undefined }, '', '日期不可为空'],
  [{ title: '日期', notnull: 1, visible: 1, value: '2024-01-02' }, ''],
  [{ title: '日期', notnull: 1, visible: 1, dbname: 'FeeDate' }, '多期间不可为空'],
])('a save finds in the date %j: %s', (field, problem, onReports = problem) => {
  open({ bill: { groups: [{ fields: [{ dbname: 'IsMultiplePeriods_Html', title: '多期间' }] }] } });
  expect([show(field).problem(), form.show(ProductionDateControl, field).problem()]).toEqual([
    problem,
    onReports,
  ]);
});
