import { beforeEach, expect, test, vi } from 'vitest';
import { reactive } from 'vue';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { readEnvelope } from '@/shell/fake-post';
import { post } from '@/shell/requests';
import { axisBounds } from './axis-bounds';
import { ManagementAnalysis } from './management';
import { pieData } from './management-charts';
import { amountText, SubsidiaryComparison } from './subsidiaries';
import { valueLabel } from './subsidiaries-charts';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

let fake: FakePage;
/** Answers a question by its values; a promise holds the answer back. */
let answer: (values: Record<string, unknown>) => unknown;

beforeEach(() => {
  fake = openFakePage({}, { hosturl: 'http://erp.example/sysa', session: 's1' });
  posted.mockReset().mockImplementation(async (_, body) => answer(readEnvelope(body).values));
});

const settle = () => new Promise((resolve) => setTimeout(resolve));

async function open<Page extends ManagementAnalysis | SubsidiaryComparison>(state: Page): Promise<Page> {
  const page = reactive(state) as Page;
  page.onPageLoad();
  await settle();
  return page;
}

/** The values of what was asked since the last look. */
const asked = () => posted.mock.calls.splice(0).map(([, body]) => readEnvelope(body).values);

const thisYear = new Date().getFullYear();
const companies = { Companlists: [{ CompanyId: 7, CompanyName: '甲公司' }] };
const byYear = ({ actionName, CurrYear }: Record<string, unknown>) =>
  actionName === 'GetChdrenCompany' ? companies : { Sales_Htmoney: CurrYear };

test.each([
  [[0, 50, 123], { min: 0, max: 125, interval: 25 }],
  [[0, 0], { min: 0, max: 5, interval: 1 }],
  [[], { min: 0, max: 5, interval: 1 }],
  [[3.1, 8.2], { min: 0, max: 10, interval: 2 }],
  // What is below 0 has its place, too.
  [[-37, 12], { min: -40, max: 15, interval: 10 }],
  [[-3, 0], { min: -3, max: 0, interval: 1 }],
  [[Number.NaN, 123], { min: 0, max: 125, interval: 25 }],
])('the axis for %j', (values, bounds) => expect(axisBounds(values)).toEqual(bounds));

test('the whole group comes first; a company and a day are asked for as the service wants it', async () => {
  answer = byYear;
  const page = await open(new ManagementAnalysis());
  const [url, body] = posted.mock.calls[1]!;
  expect(url).toBe('http://erp.example/SYSC/view/home/mobile/CentersChartApi.ashx');
  expect(JSON.stringify(body)).toBe(
    `{"action":"","cmdkey":"","datas":[{"id":"CurrYear","val":${thisYear}},{"id":"ProfitType","val":0},` +
      '{"id":"actionName","val":"CharData"},{"id":"CompanyId","val":0},{"id":"SaleMoneyValueType","val":0}],' +
      '"model":"","session":"s1"}',
  );
  expect([page.curComp, page.isL, page.isR]).toEqual(['全集团', true, false]);
  asked();

  page.compSelect(page.Companlists[1]!);
  await settle();
  page.selectMonth();
  fake.answer(fake.sent()[0], { message: '01-05' });
  await settle();
  expect(asked()).toMatchObject([
    { actionName: 'CharData', CompanyId: 7 },
    { actionName: 'PayinAndPayOutData', CompanyId: 7 },
    { actionName: 'PayinAndPayOutData', CurrYear: `${thisYear}-1-5` },
  ]);
});

test('of quick taps on the years, only the last one is shown, and a failure leaves the figures', async () => {
  answer = byYear;
  const page = await open(new ManagementAnalysis());
  const held: (() => void)[] = [];
  answer = (values) =>
    values.actionName === 'CharData'
      ? new Promise((resolve) => held.push(() => resolve(byYear(values))))
      : byYear(values);
  page.yearLeft();
  page.yearLeft();
  page.yearLeft();
  for (const give of held.toReversed()) {
    give();
    await settle();
  }
  expect([page.curYear, page.orgData?.Sales_Htmoney]).toEqual([thisYear - 3, thisYear - 3]);

  answer = () => Promise.reject(new Error('lost'));
  page.yearRight();
  await settle();
  expect([page.curYear, page.orgData?.Sales_Htmoney, page.loading.hasFailed]).toEqual([
    thisYear - 2,
    thisYear - 3,
    true,
  ]);

  answer = (values) =>
    values.actionName === 'CharData' ? byYear(values) : Promise.reject(new Error('lost'));
  await page.loading.retry();
  await settle();
  expect([page.loading.hasFailed, page.loadingReceivables.hasFailed]).toEqual([false, true]);
  answer = ({ CurrYear }) => ({ SumWillInMoney: CurrYear });
  await page.loadingReceivables.retry();
  expect(page.orgFaffData.SumWillInMoney).toMatch(`${thisYear - 2}-`);
  for (let year = thisYear - 2; page.isL; year -= 1) page.yearLeft();
  expect(page.curYear).toBe(thisYear - 10);
});

test('the end of the session is told by the list of companies', async () => {
  answer = () => ({ ...companies, header: { message: '会话异常，请登录' } });
  const page = await open(new ManagementAnalysis());
  expect([asked().length, page.Companlists]).toEqual([1, []]);
  expect(fake.asked()).toContainEqual(['logOut']);
});

interface Drawn {
  legend: { formatter(name: string): string };
  series: { data: unknown[] };
  tooltip: { formatter(touched: unknown): HTMLElement };
}

test('subsidiaries are compared by contract or by money received', async () => {
  const ChdrenPerformance = [123456, '100000'].map((MoneyV) => ({ CompanyName: '甲', MoneyV }));
  const ChdrenMl = [{ CompanyName: '甲', MoneyV: 1, UserRate: 25000 }];
  const ChdrenMlL = [{ CompanyName: '甲', Rate: 12.5 }];
  answer = () => ({ ChdrenPerformance, ChdrenMl, ChdrenMlL });
  const page = await open(new SubsidiaryComparison());
  page.radioChange('1');
  await settle();
  expect(asked()).toMatchObject([{ ProfitType: 0, CompanyId: 46 }, { ProfitType: '1' }]);
  expect(page.sumSale).toBe('22.35');
  const [bars, ring] = page.charts.map(({ options }) => options as unknown as Drawn);
  expect(bars!.series.data).toEqual([2.5]);
  expect(bars!.tooltip.formatter([{ name: '甲', value: 2.5 }]).textContent).toBe('甲\n2.50 万元');
  expect(ring!.series.data).toEqual([{ name: '甲', value: '12.50' }]);

  answer = () => Promise.reject(new Error('lost'));
  page.yearLeft();
  await settle();
  expect([page.loading.hasFailed, page.charts.length]).toEqual([true, 5]);
  answer = () => ({ ChdrenPerformance: null });
  await page.loading.retry();
  expect(page.charts).toEqual([]);
});

test('what has no number has no figure, and the others keep theirs', async () => {
  const sales = [123456, '无', '1,200,000', null, undefined];
  const ChdrenPerformance = sales.map((MoneyV) => ({ CompanyName: '甲', MoneyV }));
  const ChdrenMlL = ['无', '1,200', null].map((Rate) => ({ CompanyName: '甲', Rate }));
  answer = () => ({ ChdrenPerformance, ChdrenMl: ChdrenPerformance, ChdrenMlL });
  const page = await open(new SubsidiaryComparison());
  expect(page.sumSale).toBe('132.35');
  expect(sales.map(amountText)).toEqual(['12.35万元', '', '120.00万元', '0.00万元', '']);
  const [bars, ring] = page.charts.map(({ options }) => options as unknown as Drawn);
  const { NaN: none } = Number;
  expect(bars).toMatchObject({ xAxis: { max: 120 }, series: { data: [12.35, none, 120, 0, none] } });
  expect(bars!.tooltip.formatter([{ name: '甲', value: none }]).textContent).toBe('甲');
  expect(ring!.series.data).toMatchObject([{ value: '-' }, { value: '1200.00' }, { value: '0.00' }]);
});

test('a company below 0 is no part of a ring; the legend says its figure', () => {
  const slices = ['318', -120.5].map((value, place) => ({ name: `${place}号精密传动有限公司`, value }));
  const { series, legend } = pieData('', slices) as unknown as Drawn;
  expect(series.data).toEqual([
    { name: '0号精密传动有限公司', value: '318' },
    { name: '1号精密传动有限公司', value: '-' },
  ]);
  expect(slices.map(({ name }) => legend.formatter(name))).toEqual([
    '0号精密传动有限公...',
    '1号精密传动有限公... -120.5',
  ]);
});

test.each([
  [2500, '2500万元'],
  [25000, '2.5亿元'],
  [-12345678, '-1234.57亿元'],
])('%s ten thousands of yuan', (value, text) => expect(valueLabel(value)).toBe(text));
