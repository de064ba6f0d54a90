/*
 * Opens each sample model with a document of tabs, waits until its answer has been taken in, and
 * compares what it would show with the counts and names in the sample data. The post of the
 * request module is a mock throughout, so one check at the end covers all the models. Each test
 * starts on a new fake page.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { BarSample, expenseRanking, PeriodSample, RankingSample, RingSample } from './samples';
import { contractTabs, dataObj, fiveTrends, oneTab } from './samples-data';

// Vitest moves this above the imports, so the models get the mock too. Everything else in the
// module stays real.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

// The void matters: Vitest would run a function returned from here as clean-up.
beforeEach(() => void openFakePage());

async function open<Model extends { onPageLoad(document: PageDocument): void }>(
  model: Model,
  tabs: object[],
) {
  model.onPageLoad(dataObj('统计', tabs));
  // A timer fires after the promises already settled have run their callbacks, and the samples
  // answer with such promises.
  await new Promise((resolve) => setTimeout(resolve));
  return model;
}

test('models of statistics show their samples, and ask no server', async () => {
  const bars = await open(new BarSample(), oneTab);
  expect(bars.chartObj.xdata).toHaveLength(134);
  expect([bars.chartObj.xdata[0], bars.unit, bars.chartObj.barUrl]).toEqual(['初步接触1', '', '']);
  bars.typeClick(2);
  expect([bars.tabIndex, bars.chartObj.xdata.length]).toEqual([1, 134]);

  const periods = await open(new PeriodSample(), contractTabs);
  const shown: [count: number, first: string][] = [];
  // Ends with the first period again, to see that going back replaces the years.
  for (const period of [1, 2, 3, 4, 1]) {
    await periods.typeClick(period);
    shown.push([periods.chartObj.xdata.length, periods.chartObj.xdata[0]!]);
  }
  expect(shown).toEqual([
    [18, '22/1/1'],
    [35, '2022/1周'],
    [15, '2022/1'],
    [2, '2022'],
    [18, '22/1/1'],
  ]);

  const rings = await open(new RingSample(), oneTab);
  // Amounts of zero make no slice, which leaves 15, 8 and 3.
  expect(rings.chartObj.map(({ bzCode, data }) => [bzCode, data.length])).toEqual([
    ['RMB', 15],
    ['USD', 8],
    ['EUR', 3],
  ]);

  const ranking = await open(new RankingSample(expenseRanking), fiveTrends);
  expect([ranking.topArr.length, ranking.downArr.length]).toEqual([3, 17]);
  expect(post).not.toHaveBeenCalled();
});
