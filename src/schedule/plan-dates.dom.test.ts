import { beforeEach, expect, test } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { getDiffTime, getWeekTime, periodLine } from './plan-dates';

beforeEach(() => void openFakePage());

test.each([
  ['2023-05-02 18:30', '2023-05-01 09:00', '1天9小时30分'],
  ['2023-05-01 09:00', '2023-05-01 09:00', '0天0小时0分'],
  ['2023-05-01 07:30', '2023-05-01 09:00', '0天-1小时-30分'],
  ['2023-05-03', '2023-05-01', '2天0小时0分'],
  ['morgen', '2023-05-01', ''],
])('from %2$s to %1$s it is %3$s', (later, earlier, span) => {
  expect(getDiffTime(later, earlier)).toBe(span);
});

test.each([
  ['周计划详情', '2023-05-10', '2023年 5月 第2周（5.8-5.12）'],
  ['周计划详情', '2023/05/10', '2023年 5月 第2周（5.8-5.12）'],
  ['周计划详情', '2023-10-01', '2023年 10月 第0周（10.2-10.6）'],
  ['周计划详情', '2023-05-31', '2023年 5月 第5周（5.29-6.2）'],
  ['月计划详情', '2023-05-10', '2023年 05月'],
  ['年计划详情', '2023-05-10', '2023年'],
  ['周计划详情', '', ''],
  ['计划', '2023-05-10', ''],
])('on the page "%s", %s stands for %s', (title, date, line) => {
  expect(periodLine(title, date)).toBe(line);
});

test('a day has its weekday', () => {
  expect(['2023-05-01', '2023/05/07', ''].map(getWeekTime)).toEqual(['周一', '周日', '']);
});
