import { beforeEach, expect, test, vi } from 'vitest';
import { openOlderPage } from './fake-older-page';
import { app, info, page } from './surface';

type OlderText = string & { ReplaceAll(find: string, replacement: string): string };
type OlderDate = Date & { format(pattern: string): string };

beforeEach(() => void openOlderPage({ url: 'http://erp/sysn/view/a/list.ashx?x=1' }));

test.each<[...Parameters<typeof info.FormatNumber>, string]>([
  [12.5, 2, false, '12.50'],
  [1000.5, 2, true, '1,000.50'],
  ['1,234,567.891', 2, true, '1,234,567.89'],
  [-1234567, 1, true, '-1,234,567.0'],
  [0.125, 2, false, '0.13'],
  [-0.125, 2, false, '-0.12'],
  [2.7, 0, false, '2'],
  ['1,234', 0, false, '1234'],
  ['abc', 2, false, '0'],
  ['abc', 0, false, 'NaN'],
  [5, 3, false, '5.000'],
  ['0.00000012', 8, false, '0.00000012'],
])('%s with %s places, grouped %s: %s', (value, places, grouped, text) => {
  expect(info.FormatNumber(value, places, grouped)).toBe(text);
});

test('dates are written by a pattern', () => {
  const date = new Date(2024, 2, 5, 14, 7, 9) as OlderDate;
  expect(date.format('yyyy-MM-dd hh:mm:ss')).toBe('2024-03-05 14:07:09');
  expect(date.format('yy/M/d q')).toBe('24/3/5 1');
  expect(page.ForamtDate_TimesTamps(date.getTime())).toBe('2024-03-05 14:07:09');
});

test('texts: markup is escaped and stripped, a search is half a pattern', () => {
  expect(app.HtmlConvert('a<b>c')).toBe('a&lt;b &gt;c');
  expect(page._cinnerText('<b>a</b> &amp; <i>b</i><img src=x onerror=alert(1)>')).toBe('a & b');
  expect(('a.b axb' as OlderText).ReplaceAll('a.b', '-')).toBe('- axb');
  expect(('aab' as OlderText).ReplaceAll('a+b', '-')).toBe('-');
});

test('addresses are resolved against the host and against the document', () => {
  info.hosturl = 'http://erp/sysa';
  info.curr.url = 'http://erp/own';
  expect(['HTTP://x/a', '', '/a.asp'].map(info.curr.mapurl)).toEqual([
    'HTTP://x/a',
    'http://erp/own',
    'http://erp/sysa//a.asp',
  ]);
  expect(['?b=2', 'b.ashx', '../c.ashx'].map(info.curr.getvirurl)).toEqual([
    'http://erp/sysn/view/a/list.ashx?x=1?b=2',
    'http://erp/sysn/view/a/b.ashx',
    'http://erp/sysn/view/c.ashx',
  ]);
});

test.each([
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 12_4 like Mac OS X)', true, 12],
  ['Mozilla/5.0 (iPhone; like Mac OS X)', true, 20],
  ['Mozilla/5.0 (Linux; Android 9)', false, 0],
])('%s', (agent, isApple, version) => {
  const spy = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(agent);
  expect([info.IsIOS, info.IOSVersion]).toEqual([isApple, version]);
  spy.mockRestore();
});
