/** What the companies of a group have sold, earned and spent. The analysis opens at `/?open=view/analysis/fx.html`. */
import { Random } from '../company/random.ts';
import type { PageRequest, Pages, ServiceAnswer } from '../framework/page.ts';

/**
 * The ids run from 46 to 50. Sizes are matched to titles by place, so a further company needs a
 * further size.
 */
const companies = ['远岫精工制造', '远岫传动科技', '远岫自动化', '远岫国际贸易', '远岫物流'].map(
  (title, place) => ({
    CompanyId: 46 + place,
    CompanyName: `${title}有限公司`,
    /** Beside the others. */
    size: [1, 0.62, 0.41, 0.28, 0.12][place]!,
  }),
);

/** An amount in ten thousands of yuan that grows over the years; the same at every look. */
const amount = (year: number, subject: number, size: number) =>
  Math.round(size * (420 + 46 * (year - 2015) + new Random(year * 31 + subject).whole(-60, 60)));

/**
 * An id of 0 takes the whole group, whose sizes add up to 2.43; an id that no company has gives 0.
 */
const sizeOf = (id: number) =>
  companies.filter(({ CompanyId }) => !id || CompanyId === id).reduce((sum, { size }) => sum + size, 0);

/** The last five years of a subject, up to the chosen one: amounts, and how they have changed. */
function years(request: PageRequest, subject: number, part = 1) {
  // Reads the leading digits only, so a full date such as 2024-06-07 gives 2024 as well.
  const last = Number.parseInt(request.text('CurrYear'), 10);
  // The part makes one subject a share of another's scale. For 2024 and size 1 the middle value is
  // 420 + 46 × 9 = 834; with a part of 0.31 it is about 259.
  const of = (year: number) => amount(year, subject, part * sizeOf(request.number('CompanyId')));
  // Oldest first: 2024 gives 2020 to 2024.
  const all = [4, 3, 2, 1, 0].map((back) => last - back);
  // Rates are in percent with one decimal: from 834 to 880 is 5.5. The first of them needs the
  // year before the five, which is worked out but not listed among the amounts.
  return {
    total: of(last),
    amounts: all.map((Year) => ({ Year, Value: of(Year) })),
    rates: all.map((Year) => ({ Year, Value: Math.round((of(Year) / of(Year - 1) - 1) * 1000) / 10 })),
  };
}

/**
 * Gives each month a twelfth of the total, swayed by a random factor, so the months needn't add up
 * to the total. The seed holds subject and month but no year, which gives a subject the same shape
 * every year.
 */
const byMonth = (total: number, subject: number) =>
  Array.from({ length: 12 }, (_, month) => ({
    Month: `${month + 1}月`,
    Value: Math.round((total / 12) * (0.7 + new Random(subject * 12 + month).next() * 0.6)),
  }));

/**
 * A share in percent with one decimal: 259 of 834 is 31.1.
 */
const rate = (part: number, whole: number) => Math.round((part / whole) * 1000) / 10;

function yearData(request: PageRequest) {
  // The first number seeds the swings, the second sets the scale beside contracts. Comparison uses
  // 1, 3 and 4 with the same parts, so by contract its amounts agree with these for the same
  // company and year; changing one side alone would set them apart.
  const [contracts, received] = [years(request, 1), years(request, 2, 0.86)];
  const [gross, net] = [years(request, 3, 0.31), years(request, 4, 0.12)];
  const [costs, wages] = [years(request, 5, 0.14), years(request, 6, 0.18)];
  // With 0 chosen the test holds for every company, otherwise for the one with that id.
  const chosen = companies.filter(({ CompanyId }) => [0, CompanyId].includes(request.number('CompanyId')));
  // Depends on size alone, not on the year: 318 for the first company, 197 for the second.
  const accounts = chosen.map(({ CompanyName, size }) => ({
    Title: CompanyName,
    Value: Math.round(size * 318),
  }));
  // Money going out, at nine tenths of what is received and with a seed of its own. Cash_flow
  // joins it to the incoming money by the place of the month.
  const out = byMonth(received.total * 0.9, 8);
  return {
    Sales_Htmoney: contracts.total,
    Sales_HtYeaMoney: contracts.amounts,
    Sales_HtYearRates: contracts.rates,
    Sales_HtMonthData: byMonth(contracts.total, 1),
    Sales_Hkmoney: received.total,
    Sales_Hk_YeaMoney: received.amounts,
    Sales_HkYearRates: received.rates,
    Sales_HkMonthData: byMonth(received.total, 2),
    Profit_SumMl: gross.total,
    Profit_SumMlRate: rate(gross.total, contracts.total),
    Profit_YearMl: gross.amounts,
    Profit_YearMlRates: gross.rates,
    Profit_SumJl: net.total,
    Profit_SumJlRate: rate(net.total, contracts.total),
    Profit_YearJl: net.amounts,
    Profit_YearJlRates: net.rates,
    Cash_SumMoney: sum(accounts),
    Cash_ChindrenCompany: { Nodes: accounts },
    Cash_flow: byMonth(received.total, 7).map((month, place) => ({ ...month, Value2: out[place]!.Value })),
    Cost_SumMoney: costs.total,
    Cost_YearMoneys: costs.amounts,
    Cost_YearRates: costs.rates,
    Wages_SumMoney: wages.total,
    Wages_YearMoneys: wages.amounts,
    Wages_YearRates: wages.rates,
  };
}

/**
 * Adds values that are already rounded, so a total agrees exactly with the parts shown beside it.
 */
const sum = (list: { Value: number }[]) => list.reduce((total, { Value }) => total + Value, 0);

/** What is to come in and go out, by how soon. */
function receivables(request: PageRequest) {
  // The year plays no part. If only a year is sent, month and day both count as 1.
  const [, month = 1, day = 1] = request.text('CurrYear').split('-').map(Number);
  // The seed comes from the date, so a day shows the same amounts at each look. Month and day
  // reach 403 at most and the place adds up to 4, so the 500 for outgoing money keeps its seeds
  // clear of the incoming ones.
  const parts = (subject: number) =>
    ['逾期', '30天内', '60天内', '90天内', '更晚'].map((Title, place) => ({
      Title,
      Value: new Random(month * 31 + day + subject + place).whole(8, 90),
    }));
  const [WillInData, WillOutData] = [parts(0), parts(500)];
  return { SumWillInMoney: sum(WillInData), SumWillOutMoney: sum(WillOutData), WillInData, WillOutData };
}

/** By contract, or by money received. */
function comparison(request: PageRequest) {
  const year = request.number('CurrYear');
  // By money received, amounts shrink to 0.86, the part that yearData uses for it.
  const isReceived = request.text('ProfitType') === '1';
  // Amounts are in ten thousands, so the factor turns them into yuan. The largest company comes
  // first here, while the rates below keep the order of the companies.
  const yuan = (subject: number, part: number) =>
    companies
      .map(({ CompanyName, size }) => ({
        CompanyName,
        MoneyV: amount(year, subject, size * part * (isReceived ? 0.86 : 1)) * 10_000,
      }))
      .toSorted((a, b) => b.MoneyV - a.MoneyV);
  // Adds 0 to 10 points to the base, apart from the amounts above. For 2024 and a base of 25 the
  // five get 25, 30, 35, 29 and 34.
  const rates = (from: number) =>
    companies.map(({ CompanyName }, place) => ({ CompanyName, Rate: from + ((year + place * 5) % 11) }));
  return {
    ChdrenPerformance: yuan(1, 1),
    ChdrenMl: yuan(3, 0.31),
    ChdrenMlL: rates(isReceived ? 22 : 25),
    ChdrenMJl: yuan(4, 0.12),
    ChdrenMJlL: rates(isReceived ? 7 : 9),
    ChdrenRx: yuan(9, 0.05),
  };
}

/**
 * The keys are the values of actionName in the request. For a name not listed here, the page
 * answers with an empty object.
 */
const actions: Record<string, ((request: PageRequest) => object) | undefined> = {
  GetChdrenCompany: () => ({
    Companlists: companies.map(({ CompanyId, CompanyName }) => ({ CompanyId, CompanyName })),
  }),
  CharData: yearData,
  PayinAndPayOutData: receivables,
  ChdrenCompanyData: comparison,
};

export const pages: Pages = {
  'SYSC/view/home/mobile/CentersChartApi.ashx': (request) =>
    (actions[request.text('actionName')]?.(request) ?? {}) as ServiceAnswer,
};

export const english = {
  分析页面: 'Analysis',
  全集团: 'Whole group',
  选择公司: 'Choose a company',
  选择年份: 'Choose a year',
  上一年: 'Year before',
  下一年: 'Next year',
  销售业绩分析: 'Sales',
  回款总额: 'Received',
  月度走势: 'By month',
  毛利: 'Gross profit',
  毛利率: 'Gross margin',
  净利: 'Net profit',
  净利率: 'Net margin',
  资产分析: 'Assets',
  银行账户总额: 'In the bank',
  资金分析: 'Accounts',
  资金情况: 'Cash flow',
  费用总额: 'Expenses',
  工资总额: 'Wages',
  当前应收: 'To receive',
  当前应付: 'To pay',
  预收: 'To receive',
  预付: 'To pay',
  同比: 'Change',
  亿元: '100m yuan',
  查看子公司对比数据: 'Compare the subsidiaries',
  子公司对比: 'Subsidiaries',
  按合同: 'By contract',
  按回款: 'By money received',
  人效: 'Output per person',
};
