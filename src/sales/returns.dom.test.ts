import { beforeEach, expect, test, vi } from 'vitest';
import type { CardHost } from '@/cards/card-host';
import { fieldNamed } from '@/document/form-fields';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { openFakePage } from '@/shell/fake-page';
import type { ColumnHeader, PageDocument } from '@/shell/page-document';
import { returnForm } from './return-form';
import { returnLine } from './return-line';

beforeEach(() => vi.unstubAllGlobals());

const header = { pricebit: { sale: 2 } } as PageDocument['header'];
const calls = (column: string) => [{ procname: `client:HandleFieldFormul("${column}",2)` }];

const column = (name: string): ColumnHeader => ({ display: 'editable', cansave: 1, callback: calls(name) });

test('the amount of a returned line follows its quantity and its price', () => {
  const columns = { title: {}, num1: column('num1'), PriceIncludeTax: column('PriceIncludeTax'), MoneyAfterTax: { display: 'readonly' } } as const; // prettier-ignore
  const page = openEditor(
    { caption: '销售退货添加', groups: [detailGroup(columns, [['螺栓', 1, 12.5, 12.5]])] },
    { header, script: () => editorScript(returnForm()) },
  );
  const { infos, details } = page.detailList[0]!;
  infos.pNum.value = '3';
  page.sumvUpdate(infos.pNum, 0);
  expect(page.details.rows[0]!.slice(1)).toEqual([1, 12.5, '37.50']);
  details[0]!.value = '';
  page.sumvUpdate(details[0], 0);
  expect(page.details.rows[0]!.slice(1)).toEqual([1, 12.5, '37.50']);
  expect(page.fromtype).toBe('ContractthBill');
});

test.each([
  ['price1', '113', { taxRate: 13, num1: 2 }, { InitPrice: '100.00', InitMoney: '200.00', money1: '226.00', taxValue: '26.00' }],
  ['InitPrice', '100', { taxRate: 13, num1: 2 }, { price1: '113.00', InitMoney: '200.00', money1: '226.00', taxValue: '26.00' }],
  ['taxRate', '6', { price1: 10, num1: 100 }, { InitPrice: '9.43', InitMoney: '943.00', money1: '1000.00', taxValue: '56.60' }],
  ['money1', '0.25', { taxRate: 0, num1: 2 }, { price1: '0.12', InitPrice: '0.12', InitMoney: '0.25', taxValue: '0.00' }],
  ['InitMoney', '210', { money1: 226, num1: 2, taxRate: 13 }, { price1: '113.00', InitPrice: '105.00', taxValue: '27.30', money1: 226 }],
  ['num1', '3.', { price1: 113, taxRate: 13 }, { num1: '3.', InitMoney: '300.00', money1: '339.00', taxValue: '39.00', InitPrice: 0 }],
] as const)('the other numbers of a returned line follow %s %s', (typed, value, given, expected) => {
  const names = ['num1', 'price1', 'InitPrice', 'taxRate', 'money1', 'InitMoney', 'taxValue'] as const;
  const start = given as Partial<Record<string, number>>;
  const fields = names.map((dbname) => ({ dbname, value: start[dbname] ?? '', callback: calls(dbname) }));
  const page = openEditor({ groups: [{ fields }] }, { header, script: () => editorScript(returnLine()) });
  const shown = page.bill.groups![0]!.fields;
  const field = fieldNamed(shown, typed)!;
  field.value = value;
  page.sumvUpdate(field);
  expect(Object.fromEntries(shown.map(({ dbname, value }) => [dbname, value]))).toMatchObject(expected);
}); // prettier-ignore

const linked = (linkurl: string) => ({ mobileui: { linkurl } });

test('a card of the list has its texts, its states and its button by their places', async () => {
  openFakePage();
  await import('./scripts/view/sales/contractth/list');
  const headers = Array.from({ length: 8 }, (_, place) => ({ dbname: `c${place}` }));
  Object.assign(headers[0]!, { mobileui: { linkurl: 'row?id={@c1}', linkpower: 'c6' } });
  Object.assign(headers[2]!, linked('company?id={@c1}'));
  Object.assign(headers[3]!, linked('row?id={@c1}'));
  Object.assign(headers[7]!, linked('approve?id={@c1}'));
  const captions = ['', '', '客户', '日期', '金额', '状态', '', ''];
  const row = ['退货', 9, '甲公司', '今天', 0, '待审批|已退款', '0', '<a href="x"> 审批 </a>'];
  const page = { list: [], testStatus: (word: string) => word } as Partial<CardHost> as CardHost;
  const vheaders = [captions.map((text, colindex) => ({ text, colindex }))];
  const { dealPageData } = window as unknown as ListHooks;
  dealPageData!({ headers, vheaders, rows: [row] } as never, page);
  const { headers: titles, fields, status, buttons, sourceData } = page.list[0]!;
  expect(titles.map(({ text }) => text)).toEqual(['退货', '9']);
  expect(fields).toMatchObject([
    { text: '甲公司', type: 'html', url: 'company?id=9' },
    { text: '今天' },
    { text: '0' },
    { text: '0' },
  ]);
  expect(fields[1]!.url).toBeUndefined();
  expect(status.map(({ text }) => text)).toEqual(['待审批', '已退款']);
  expect(buttons).toEqual([{ caption: '', text: '审批', url: 'approve?id=9' }]);
  expect(sourceData).toMatchObject({ url: 'row?id=9', hasPower: '0' });
});
