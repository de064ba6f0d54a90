import { beforeEach, expect, test, vi } from 'vitest';
import type { Cell, DocumentHeader } from '@/shell/page-document';
import { detailGroup, openEditor } from './fake-editor';

beforeEach(() => vi.unstubAllGlobals());

const editable = { display: 'editable' };
const money = { ...editable, dbtype: 'money' };

interface Form {
  header?: DocumentHeader;
  /** Private scripts' functions that are there. */
  hooks?: string[];
  columns?: Parameters<typeof detailGroup>[0];
  /** The column that the server has the bar sum. */
  summed?: string;
}

const loadScript = () => void (window.newApp!.bottomTools = { info: { nums: '0', price: '0.00' }, btns: [] });

function open(rows: Cell[][], { header, hooks = [], columns, summed }: Form = {}) {
  const group = detailGroup(columns ?? { num1: {}, price: money }, rows);
  const ui = summed && { mobilebottomformathtml: `<div><span>数量</span><span>0</span>${summed}</div>` };
  Object.assign(group.fields[0]!.listview!, { ui });
  for (const hook of hooks) vi.stubGlobal(hook, vi.fn());
  return openEditor({ groups: [group] }, { header, script: () => void (window.loadScript = loadScript) });
}

const long = (count: number, row: Cell[]) => Array.from({ length: count }, () => [...row]);

test.each<[name: string, rows: Cell[][], nums: string, price: string | number, form?: Form]>([
  ['no rows', [], '0.00', '0.00'],
  ['rows', [[3, '10.5'], ['2', 5]], '5.00', '41.50'], // prettier-ignore
  ['an empty quantity is 0', [['', 9], [2, 5]], '2.00', '10.00'], // prettier-ignore
  ['thousands separators', [[2, '1,234.50']], '2.00', '2469.00'],
  [
    'no noise without places',
    long(3, [0.1, 1]),
    '0.3',
    '0.3',
    { header: { numberbit: undefined, moneybit: undefined } },
  ],
  ['halves, as they are on paper', [[1, 0.615], [1, 0.51]], '2.00', '1.13'], // prettier-ignore
  ['a negative amount is not shown', [[2, -5]], '2.00', ''],
  ['a form without prices', [[2, 5]], '2.00', 0, { hooks: ['hidePrice'] }],
  ['a form that sums up itself', [[2, 5]], '2.00', 0, { hooks: ['update'] }],
  ['parent rows', [[1, 4, 5]], '0.00', '20.00', { columns: { isParentNode: {}, num0: {}, price: money } }],
])('totals: %s', (_name, rows, nums, price, form) => {
  expect(open(rows, form).bottomTools.info).toEqual({ nums, price });
});

const order = {
  num1: {},
  priceAfterDiscountTax: editable,
  money1: { display: 'readonly', uitype: 'moneybox' },
};

test('the bar sums the column that the server names, and the rows hold their amounts', () => {
  const page = open([[3, 10, ''], [2, 5.05, '10.10']], { columns: order, summed: '@sumv("money1")' }); // prettier-ignore
  const amounts = () => page.detailList.map(({ infos: { pInfos } }) => pInfos[0]!.value);
  expect(page.bottomTools.info.price).toBe('40.10');
  expect(page.lvwData.listview!.rows.map((row) => row[2])).toEqual([30, '10.10']);
  expect(amounts()).toEqual(['30.00', '10.10']);

  const { pNum } = page.detailList[0]!.infos;
  pNum.value = '1.1';
  page.sumvUpdate(pNum, 0);
  expect(page.bottomTools.info).toEqual({ nums: '3.10', price: '21.10' });
  expect(amounts()).toEqual(['11.00', '10.10']);
});

test('the sum is that of the plain products, and is rounded once', () => {
  const page = open([[1.25, 8.65, ''], [1.25, 8.65, '']], { columns: order, summed: '@sumv("money1")' }); // prettier-ignore
  expect(page.bottomTools.info.price).toBe('21.63');
  expect(page.lvwData.listview!.rows.map((row) => row[2])).toEqual([10.8125, 10.8125]);
});

test.each<[summed: string, columns: string[], price: string | number]>([
  ['@sumv(MoneyAfterTax)', ['num1', 'priceAfterTax', 'MoneyAfterTax'], '6.00'],
  ['@sumv(money1)', ['num1', 'price', 'money1'], '0.00'],
  ['合计', ['num1', 'priceAfterDiscountTax', 'money1'], '0.00'],
  ['<i style="visibility:hidden;">@sumv(money1)', ['num1', 'priceAfterDiscountTax', 'money1'], 0],
])('with %s the columns %s count', (summed, [quantity, price, amount], expected) => {
  const columns = { [quantity!]: {}, [price!]: {}, [amount!]: {} };
  const page = open([[2, 3, 1]], { columns, summed });
  expect(page.bottomTools.info.price).toBe(expected);
  expect(page.lvwData.listview!.rows[0]![2]).toBe(expected === '6.00' ? 6 : 1);
  expect(page.isShowBottomCommitMoney).toBe(expected !== 0);
});

test('a discount is taken off what was typed on the cards', () => {
  const page = open([[2, 100]]);
  const typed = page.detailList[0]!.details[0]!;
  typed.value = '150.00';
  const discount = { dbname: 'yhdiv', children: [{ value: '0' }, { value: '50' }] };
  page.bottomTools.preferentialInfo = [discount];
  window.yhUpdateMoney();
  expect([page.detailList[0]!.details[0]!.value, page.bottomTools.info.price]).toEqual(['150.00', '250.00']);
  page.detailList[0]!.details[0]!.value = '100.00';
  page.sumvUpdate(page.detailList[0]!.details[0], 0);
  expect(page.bottomTools.info.price).toBe('150.00');
});

test('the functions of a script follow each change in their order, and may take it over', () => {
  const page = open([[1, 1]]);
  const called: string[] = [];
  const hooks = ['mesupdate', 'handleFieldFormul', 'inputCallback', 'updateFtData', 'dateTimeChange'];
  for (const hook of hooks) vi.stubGlobal(hook, () => void called.push(hook));
  page.sumvUpdate({ dbname: 'a' }, 0);
  page.sumvUpdate({ uitype: 'datetimebox' });
  page.sumvUpdate();
  vi.stubGlobal('sumDateData', () => void called.push('sumDateData'));
  page.sumvUpdate();
  expect(called).toEqual([
    'updateFtData',
    'inputCallback',
    'handleFieldFormul',
    'mesupdate',
    'updateFtData',
    'dateTimeChange',
    'mesupdate',
    'sumDateData',
  ]);
});
