/** What a server answers about statistics, for the model pages to show. */
import type { DocumentHeader, PageDocument, SourceTable } from '@/shell/page-document';
import { getYearWeek } from './bar-charts';

/** A table as servers send it, with what it means in its layout. */
export interface SampleSource {
  type: 'table';
  table: SourceTable & { layout: { uitype: string; action: string; url?: string; fields: object[] } };
}

const header: DocumentHeader & { language: string } = { status: 0, message: 'ok', language: 'cn' };

const label = (caption: string, text: string, more: object = {}) => ({
  caption,
  type: 'label',
  source: {},
  text,
  post: '0',
  notnull: false,
  onlyread: false,
  minl: 0,
  maxl: 0,
  edit: false,
  visible: true,
  canset: false,
  ...more,
});

/**
 * Cells belong to columns by their place, so each row needs its texts in the order of cols.
 * Numbers are texts here too.
 */
interface Contents {
  kind: string;
  url?: string;
  fields: object[];
  cols: [id: string, dbtype: string][];
  rows: string[][];
  page?: SourceTable['page'];
}

/**
 * The address decides the action: with one it is _url, without one _none. Where no page is given,
 * all rows count as a single page, so 134 rows make a recordcount of 134 and a pagecount of 1.
 */
function source({ kind, url, fields, cols, rows, page }: Contents): SampleSource {
  const layout = { uitype: `report.chart.${kind}`, action: url ? '_url' : '_none', url, fields, buttons: [] };
  const whole = { recordcount: rows.length, pagesize: 100000, pagecount: 1, pageindex: 1 };
  const columns = cols.map(([id, dbtype]) => ({ id, dbtype }));
  return { type: 'table', table: { layout, page: page ?? whole, cols: columns, rows } };
}

/**
 * A fixed text, which isn't worked out from the days in the rows.
 */
const remark = label('remark', '自 2022-1-1 至 2023-4-1');

/** Amounts that look like those of a company, and are the same each time. */
const amount = (place: number) => 29034 + ((place * 7919 + 4243) % 828) * 1000;
/**
 * The locale is fixed so that the commas don't depend on the browser's language. For example,
 * amount(0) is 29034 + 103 * 1000 = 132034, and an eighth of it reads 16,504.25.
 */
const withCommas = (value: number) => value.toLocaleString('en', { minimumFractionDigits: 2 });

// Periods

type Days = [from: Date, to: Date];

/** Contracts by periods, each from one day to another. */
function periods(count: number, daysOf: (place: number) => Days, nameOf: (last: Date) => string) {
  const rows = Array.from({ length: count }, (_, place) => {
    const days = daysOf(place);
    // The Swedish form of a date is year-month-day, as in 2022-01-01, and stays in local time;
    // toISOString would go over to UTC and could land on the day before.
    return [nameOf(days[1]), String(amount(place)), ...days.map((day) => day.toLocaleDateString('sv'))];
  });
  return {
    header,
    body: {
      action: 'table',
      model: 'source',
      source: source({
        kind: 'bar',
        url: 'mobilephone/salesManage/contract/billlist.asp?checktype=1&ly=stat43',
        fields: [label('unit', ''), remark, label('{@date1}', '{@money1}')],
        cols: [
          ['date1', 'string'],
          ['money1', 'number'],
          ['tdate1', 'date'],
          ['tdate2', 'date'],
        ],
        rows,
      }),
    },
  };
}

/**
 * The month counts from 1 here, while getMonth counts from 0.
 */
const partsOf = (date: Date): [year: number, month: number, day: number] => [
  date.getFullYear(),
  date.getMonth() + 1,
  date.getDate(),
];

/**
 * Each period begins and ends on the same day. The century is cut off the name: 2022/1/1 becomes
 * 22/1/1.
 */
export const dayData = () =>
  periods(
    18,
    (place) => [new Date(2022, 0, 1 + place), new Date(2022, 0, 1 + place)],
    (day) => partsOf(day).join('/').slice(2),
  );
/**
 * Weeks run from Monday to Sunday, and Date carries days beyond the month over into the next ones.
 * The name comes from the Sunday, so the week from 27 December 2021 to 2 January 2022 counts as
 * the first of 2022.
 */
export const weekData = () =>
  periods(
    35,
    (place) => [new Date(2021, 11, 27 + place * 7), new Date(2022, 0, 2 + place * 7)],
    (sunday) => `${sunday.getFullYear()}/${getYearWeek(...partsOf(sunday))}`,
  );
/**
 * Day 0 of the next month is the last day of this one: place 1 runs from 1 to 28 February. Places
 * from 12 on carry over into 2023.
 */
export const monthData = () =>
  periods(
    15,
    (place) => [new Date(2022, place, 1), new Date(2022, place + 1, 0)],
    (day) => partsOf(day).slice(0, 2).join('/'),
  );
export const yearData = () =>
  periods(
    2,
    (place) => [new Date(2022 + place, 0, 1), new Date(2022 + place, 11, 31)],
    (day) => String(day.getFullYear()),
  );

// Stages of projects

const stages = ['初步接触', '需求确认', '方案报价', '商务谈判', '合同签订'];

/**
 * The counts lie between 1 and 96 and begin with 1, 38, 75, 16. Each share is taken of their sum.
 * The five stages repeat, and the number behind the name keeps the rows apart: place 5 is 初步接触6.
 */
export function hordata() {
  const counts = Array.from({ length: 134 }, (_, place) => 1 + ((place * 37) % 96));
  const all = counts.reduce((sum, count) => sum + count, 0);
  return {
    action: 'table',
    model: 'source',
    source: source({
      kind: 'hopper',
      url: 'mobilephone/salesManage/chance/list.asp?checktype=1&ly=stat59',
      fields: ['sort1', 'money1', 'persent'].map((column) => label('', `{@${column}}`)),
      cols: [
        ['sort1', 'string'],
        ['money1', 'int'],
        ['persent', 'string'],
        ['tdate1', 'int'],
        ['tdate2', 'string'],
      ],
      rows: counts.map((count, place) => [
        `${stages[place % stages.length]}${place + 1}`,
        String(count),
        `${((count / all) * 100).toFixed(12)}%`,
        String(place + 1),
        '',
      ]),
    }),
  };
}

// Expenses by currency

const kinds =
  '直接出账 账间转出 费用报销 费用借款 采购付款 退预收款 预付款 整单委外 工资支出 销售退款 工序委外 委外付款 承兑出账 手续费 供应商付款';
/**
 * Pairs by place with the fifteen names in kinds, so a column added here needs a name there. The
 * numbers have gaps and can't be counted through.
 */
const expenseColumns = [26, 27, 28, 29, 30, 31, 32, 33, 34, 61, 62, 63, 65, 66, 67].map((id) => `V_${id}`);

export function piedata() {
  /** What was spent in a currency: on every so manieth kind, of which the last was given back. */
  const expenses = (name: string, code: string, step: number) => [
    name,
    code,
    ...expenseColumns.map((_, place) => {
      // The steps used are 1, 2 and 7, and each divides 14, the last place, so every currency has
      // its negative amount. They leave 15, 8 and 3 amounts that aren't zero.
      const isLast = place === expenseColumns.length - 1;
      return withCommas(place % step ? 0 : (amount(place) / 8) * (isLast ? -1 : 1));
    }),
  ];
  return {
    action: 'table',
    model: 'source',
    source: source({
      kind: 'pie',
      fields: [
        label('unit', '元'),
        remark,
        ...kinds.split(' ').map((kind, place) => label(kind, `{@${expenseColumns[place]}}`)),
      ],
      cols: [
        ['bzName', 'string'],
        ['bzCode', 'string'],
        ...expenseColumns.map((id): [string, string] => [id, 'number']),
      ],
      rows: [expenses('人民币', 'RMB', 1), expenses('美元', 'USD', 2), expenses('欧元', 'EUR', 7)],
    }),
  };
}

// Departments

const departments =
  '销售一部 销售二部 生产部 采购部 技术部 财务部 行政部 人事部 仓储部 质检部 市场部 售后部 工程部 物流部 设备部 信息部 法务部 审计部 研发部 计划部';

/**
 * Amounts fall with the square of the rank: the second is a quarter of the first, the third a
 * ninth. Shares are taken of the sum over the names given, before rounding, so with twenty names
 * the first has about 62.65%.
 */
const ranked = (names: string[], fields: object[], url: string, page: SourceTable['page']) => {
  const amounts = names.map((_, place) => 614383046 / (place + 1) ** 2);
  const all = amounts.reduce((sum, one) => sum + one, 0);
  return source({
    kind: 'list',
    url,
    fields,
    cols: [
      ['sort1', 'string'],
      ['money1', 'number'],
      ['persent', 'string'],
      ['tdate1', 'int'],
      ['tdate2', 'int'],
    ],
    rows: names.map((name, place) => [
      name,
      withCommas(Math.round(amounts[place]!)),
      `${((amounts[place]! / all) * 100).toFixed(6)}%`,
      '1',
      String(place + 1),
    ]),
    page,
  });
};

/**
 * The twenty departments are the first of two pages, with 23 records in all. RankingSample shows
 * them as a whole, since answerWith leaves the page out.
 */
export const rankdata = () =>
  ranked(
    departments.split(' '),
    [
      label('unit', '元'),
      label('remark', ' ', { id: '费用类型：使用' }),
      label('bm', '{@sort1}'),
      label('persent', '{@persent}'),
      label('money1', '{@money1}'),
    ],
    'mobilephone/financeManage/employ/list.asp?checktype=1&ly=stat58',
    { recordcount: 23, pagesize: 20, pagecount: 2, pageindex: 1 },
  );

/**
 * Has no remark. With only four names the first one's share is about 70.24%.
 */
export const objData = () =>
  ranked(
    ['客户跟进', '项目洽谈', '合同回访', '售后服务'],
    [
      label('unit', ''),
      label('bm', '{@sort1}'),
      label('persent', '{@persent}'),
      label('money1', '{@money1}'),
    ],
    'mobilephone/systemmanage/replylist.asp?datatype=stat&tjord=42',
    { recordcount: 15, pagesize: 20, pagecount: 1, pageindex: 1 },
  );

// What the router hands to a statistic

const trend = {
  caption: '合同金额走势',
  value: '1',
  action: '_none',
  url: 'mobilephone/Statistics/chart.asp?ord=45',
  method: 'ico_45',
};
/**
 * Its value '0' is no kind that ReportStatistics has a view for, whereas the '1' of trend is a
 * chart.
 */
const comparison = {
  caption: '合同金额对比',
  value: '0',
  action: '_url',
  url: 'mobilephone/Statistics/compare_list.asp?ord=46',
  method: 'ico_46',
};

/**
 * A single tab, for which ReportStatistics shows no row of tabs.
 */
export const oneTab = [trend];
/**
 * The tabs differ only in how long their captions are.
 */
export const fiveTrends = ['', '22', '333', '555555', '999'].map((end) => ({
  ...trend,
  caption: trend.caption + end,
}));
/**
 * The three added tabs have the values 2, 3 and 4 and the methods ico_47 to ico_49; their address
 * stays that of comparison.
 */
export const contractTabs = [
  trend,
  comparison,
  ...['费用申请', '费用使用', '费用报销'].map((caption, place) => ({
    ...comparison,
    caption,
    value: String(place + 2),
    method: `ico_${place + 47}`,
  })),
];

/** The document of a statistic with a title and tabs. */
export const dataObj = (caption: string, group: object[]): PageDocument => ({
  header,
  body: {
    action: 'chart.bar',
    model: 'report',
    report: {
      id: 'sysamobilephoneStatisticschart_list',
      caption,
      tools: [{ caption: '高级检索', ico: 'adsearch', action: 'adsearch' }],
      group,
      sorts: { post: '0', sortoptions: [] },
      search: { keybox: { visible: 1, post: '0' } },
    },
  },
});
