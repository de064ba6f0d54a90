/*
 * Tests the calendar in two ways: the date functions directly, and the mounted component through
 * clicks, touches and the events that its page hears. The clock stands at 12 June 2024, a
 * Wednesday, and the expected dates are counted from there. The helper open mounts the calendar
 * and returns what a test needs to act on it and to read it; heard empties its record, so each
 * look covers only what has happened since the last.
 */
import { mount } from '@vue/test-utils';
import { nextTick } from 'vue';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type FakePage, languageText, openFakePage } from '@/shell/fake-page';
import type { CalendarMethods, DayMark } from './calendar';
import { monthGrid, monthWeeks, weekRow } from './calendar-dates';
import Calendar from './Calendar.vue';

let fake: FakePage;
beforeEach(() => {
  // The clock has to be set before a calendar is mounted, because it starts from today. Month 5 is
  // June.
  vi.useFakeTimers({ now: new Date(2024, 5, 12, 10) });
  fake = openFakePage();
  Element.prototype.scrollIntoView = vi.fn();
});
afterEach(() => void vi.useRealTimers());

/**
 * Takes the month from 1. The 9th stands for any day, as the grid depends on the month alone.
 */
const rowsOf = (year: number, month: number) =>
  monthGrid(new Date(year, month - 1, 9)).map((week) => week.map(({ day }) => day).join(' '));

test('a month is always six weeks, with the days around it', () => {
  // This February starts on a Sunday and fills exactly four weeks, so two whole rows of March
  // follow. They begin after the month's end, which is why their first day is a plain 1.
  expect(rowsOf(2026, 2)).toEqual([
    '2月 2 3 4 5 6 7',
    '8 9 10 11 12 13 14',
    '15 16 17 18 19 20 21',
    '22 23 24 25 26 27 28',
    '1 2 3 4 5 6 7',
    '8 9 10 11 12 13 14',
  ]);
  expect(rowsOf(2024, 6)[0]).toBe('26 27 28 29 30 31 6月');
  // The 30th is a Sunday still in June, so this row gives the first of July its name.
  expect(rowsOf(2024, 6)[5]).toBe('30 7月 2 3 4 5 6');
  const types = monthGrid(new Date(2024, 5, 1)).map((week) => week.map(({ type }) => type).join(''));
  expect([types[0], types[5]]).toEqual(['-1-1-1-1-1-10', '0111111']);
  expect(weekRow(new Date(2024, 5, 30)).map(({ day }) => day)).toEqual([30, '7月', 2, 3, 4, 5, 6]);
});

// A first day on Monday to Friday keeps its week, one at the weekend leaves it to the month
// before: 1 October 2025 is a Wednesday and starts on 29 September, 1 November is a Saturday and
// starts on the 3rd.
test.each([
  [2025, 10, 5, '2025-09-29', '2025-11-02'],
  [2025, 11, 4, '2025-11-03', '2025-11-30'],
  [2025, 12, 5, '2025-12-01', '2026-01-04'],
  [2025, 6, 5, '2025-06-02', '2025-07-06'],
  [2026, 1, 5, '2025-12-29', '2026-02-01'],
])('the weeks of %i-%i', (year, month, count, first, last) => {
  const weeks = monthWeeks(new Date(year, month - 1, 20));
  expect([weeks.length, weeks[0]!.start_date, weeks[count - 1]!.end_date]).toEqual([count, first, last]);
});

async function open(startarr?: DayMark[]) {
  const events: unknown[][] = [];
  // Notes the kind before the period, and leaves out the grid that comes with a day.
  const note = (name: string) => (period: unknown, kind: unknown) => void events.push([name, kind, period]);
  const props = { startarr, onChangedate: note('changedate'), onChangejson: note('changejson') };
  const view = mount(Calendar, { props, attachTo: document.body });
  await nextTick();
  await nextTick();
  /** What the page has heard since the last look. */
  const heard = () => events.splice(0);
  // Leaves out the sides that wait beside the strip, where the same numbers occur again.
  const shown = () => view.findAll('.calendar-side:not(.beside) .calendar-day');
  // The first match counts: in the grid of June "30" is the 30th of May.
  const day = (text: string) => shown().find((one) => one.text() === text)!;
  const tap = async (text: string) => {
    await view
      .findAll('button')
      .find((one) => one.text() === text || one.attributes('aria-label') === text)!
      .trigger('click');
    await nextTick();
  };
  // No touchmove is sent, so the strip waits for a possible tap before it turns; tests have to let
  // that time pass.
  const touch = async (from: number, to: number) => {
    const strip = view.find('.calendar-window');
    await strip.trigger('touchstart', { touches: [{ clientX: from }] });
    await strip.trigger('touchend', { touches: [], changedTouches: [{ clientX: to }] });
  };
  return { view, heard, shown, day, tap, touch, title: () => view.find('.calendar-period').text() };
}

test('a day is chosen, and the calendar goes along; arrows choose nothing', async () => {
  const { heard, shown, day, tap, title } = await open();
  expect(heard()).toEqual([['changedate', 'day', expect.objectContaining({ name: '2024-06-12', month: 5 })]]);
  // Choosing today stores 'day', and the start then overwrites it with 'days'.
  expect([fake.store.curType, shown().length]).toEqual(['days', 7]);
  // An arrow moves the single week by seven days, from the 12th to the 19th, and tells the page
  // nothing.
  await tap('下一个');
  expect([title(), day('16').exists(), heard()]).toEqual(['2024/6/19', true, []]);

  await tap('展开月');
  // Opening the month goes back to today and chooses it again, hence the one event.
  expect([title(), shown().length, heard().length]).toEqual(['2024/6/12', 42, 1]);
  await day('7月').trigger('click');
  expect(heard()).toEqual([['changedate', 'day', expect.objectContaining({ name: '2024-07-01', days: 1 })]]);
  expect([title(), fake.store.curType, day('7月').classes()]).toEqual([
    '2024/7/1',
    'day',
    expect.arrayContaining(['chosen']),
  ]);
  // The click moved the calendar to July, so two steps back lead to May.
  await tap('上一个');
  await tap('上一个');
  expect([title(), heard()]).toEqual(['2024/5/1', []]);
});

const week = (start_date: string) => expect.objectContaining({ start_date });

test('weeks, months and years are told of as they are shown, and as they are picked', async () => {
  const { heard, tap, title } = await open();
  heard();
  await tap('周');
  // 1 June 2024 is a Saturday, so the first week starts on the 3rd. It is marked first, and then
  // told of as shown.
  expect(heard()).toEqual([
    ['changejson', 'week', week('2024-06-03')],
    ['changedate', 'week', week('2024-06-03')],
  ]);
  await tap('第二周');
  // Picking a week only marks it: no changedate follows.
  expect([heard(), fake.store.curType]).toEqual([[['changejson', 'week', week('2024-06-10')]], 'week']);

  await tap('月');
  await tap('2月');
  await tap('下一个');
  // Another year begins with the month of today.
  expect(heard().pop()).toEqual(['changedate', 'month', { name: '6', month: 5, year: 2025 }]);
  await tap('年');
  await tap('上一个');
  // Choosing years returns to today's year, though the months stood at 2025; the arrow then goes
  // back twelve months.
  expect([heard(), title()]).toEqual([
    [
      ['changedate', 'year', 2024],
      ['changedate', 'year', 2023],
    ],
    '2023年',
  ]);
});

const mark = (day: number, status: string) => ({ date1: `2024-6-${day}`, status });

// The order of the marks in the list doesn't matter, and an unknown status counts as still to do.
test('a day has one mark: done before late, late before what is still to do', async () => {
  const { day, view } = await open([
    mark(12, '已延误'),
    mark(12, '已完成'),
    mark(13, '待完成'),
    mark(13, '已延误'),
    mark(14, '?'),
  ]);
  expect(day('11').find('i').exists()).toBe(false);
  expect([12, 13, 14].map((one) => day(String(one)).find('i').classes()[0])).toEqual([
    'plan-done',
    'plan-delayed',
    'plan-pending',
  ]);
  // They also change after the calendar has moved.
  await view.find('[aria-label=下一个]').trigger('click');
  await view.setProps({ startarr: [mark(20, '已完成')] });
  expect(day('20').find('i').exists()).toBe(true);
});

test('a push turns the page, and a trembling tap does not', async () => {
  const { day, touch, title, heard } = await open();
  // One pixel is no push, but two are; to the right they lead to the week before. The 100 ms
  // outlast the strip's wait of 50 ms.
  await touch(100, 101);
  vi.advanceTimersByTime(100);
  expect(title()).toBe('2024/6/12');
  await touch(100, 102);
  vi.advanceTimersByTime(100);
  await nextTick();
  expect(title()).toBe('2024/6/5');
  heard();
  // The click comes within that wait and has to cancel the turn, or the title would go on to the
  // 12th.
  await touch(102, 100);
  await day('4').trigger('click');
  vi.advanceTimersByTime(100);
  expect([title(), heard().length]).toEqual(['2024/6/4', 1]);
});

test('the page sets what it follows; English has names of its own', async () => {
  fake = openFakePage({}, { language: languageText({ 日: 'Day' }) });
  const { view, day } = await open();
  const calendar = view.vm as unknown as CalendarMethods;
  // Set from outside as a page does it: the whole month is shown, then moved to July without a
  // choice.
  calendar.isWeekDay = false;
  calendar.generateMonth(new Date(2024, 6, 3));
  await nextTick();
  expect(day('Jul').exists()).toBe(true);
  expect(view.find('.calendar-weekdays').text()).toBe('SMTWTFS');
});
