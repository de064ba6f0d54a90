import { expect, test, vi } from 'vitest';
import type { CardItem } from '@/cards/card';
import { wordsOf } from '@/shell/formatted-text';
import type { Cell, ColumnHeader, Field } from '@/shell/page-document';
import { listField, openDetail } from './fake-detail';
import type { ProductCard } from './product-cards';

vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));

const cardsOf = (field: Field, caption = '', group = '') =>
  openDetail({ caption }).page.dealProductMx(field, group);

type Column = [dbname: string, cell: Cell, more?: ColumnHeader];

/** What a row shows in a column behind its title. */
function lineOf(more: ColumnHeader, cell: Cell, others: Column[] = [], title = ''): CardItem | undefined {
  const columns: Column[] = [
    ['title', 'A', { title: '' }],
    ['carried', ''],
    ['x', cell, { title: 'X', ...more }],
    ...others,
  ];
  return cardsOf(listField(...columns), title)[0]!.fields[0];
}

const encoded = (record: object) => `__json:${JSON.stringify(record).replace(/"(\w+)":/g, '$1:')}`;
const link = (linkpower?: string) => ({ mobileui: { linkurl: 'a.ashx?ord={@ord}', linkpower } });

test.each<[what: string, column: ColumnHeader, cell: Cell, shown: object | undefined, others?: Column[]]>([
  [
    'a choice by its name',
    {},
    encoded({ fieldvalue: 5, source: { options: [{ v: '5', n: 'A' }] } }),
    { text: 'A' },
  ],
  ['links by their titles', {}, encoded({ links: [{ title: 'x' }, {}] }), { text: 'x, ' }],
  ['a row number', { title: '序号', uitype: 'lvwindexcol' }, 0, { text: '1' }],
  ['a number with its unit', { uitype: 'numberbox', unit: '@u' }, 3, { text: '3.00 箱' }, [['u', '箱']]],
  ['a number behind its sign', { fronttext: '@u' }, 3, { text: '￥ 3' }, [['u', '￥']]],
  ['a link', link(), 'a', { url: 'a.ashx?ord=7', type: 'html' }, [['ord', 7]]],
  [
    'a link that the row allows',
    link('p'),
    'a',
    { url: 'a.ashx?ord=7', type: 'x' },
    [
      ['ord', 7],
      ['p', '0'],
    ],
  ],
  [
    'no link that it forbids',
    link('p'),
    'a',
    { url: undefined, type: 'x' },
    [
      ['ord', 7],
      ['p', '2'],
    ],
  ],
  ['nothing', { dynattributes: [{ n: 'display', v: "code:@x==''?'none':''" }] }, '', undefined],
  ['nothing', { dynattributes: [{ n: 'display', v: "@missing==1?'':'none'" }] }, 'a', undefined],
  ['its text', { dynattributes: [{ n: 'display', v: 'alert(1)' }] }, 'a', { text: 'a' }],
])('a row shows %s', (_, column, cell, shown, others) => {
  const line = lineOf(column, cell, others);
  if (shown) expect({ url: undefined, ...line }).toMatchObject(shown);
  else expect(line).toBeUndefined();
});

const to = (linkurl: string) => ({ title: 'X', mobileui: { linkurl } });

test('the address of a row keeps a 0, which the links of its lines leave out', () => {
  const columns: Column[] = [['ord', 7, to('row.ashx?{@kind}')], ['kind', 0], ['x', 'a', to('x.ashx?@kind')]]; // prettier-ignore
  const [{ sourceData, fields }] = cardsOf(listField(...columns)) as [ProductCard];
  expect([sourceData.url, fields.at(-1)!.url]).toEqual(['row.ashx?0', 'x.ashx?']);
});

test('pictures of cells carry the session once, and to the own servers alone', () => {
  const paths = ['~/up/1.png', '~/up/2.png?MobTaken=x', 'http://other/3.png'];
  const text = String(lineOf({}, encoded({ files: paths.map((filepath) => ({ filepath })) }))?.text);
  expect(text.match(/(?<=src=")[^"]*/g)).toEqual([
    'http://erp/up/1.png?MobTaken=s1',
    'http://erp/up/2.png?MobTaken=x',
    'http://other/3.png',
  ]);
});

test('what tells a product comes first, and the document stays as it was', () => {
  const field = listField(
    ['num', 2, { title: '数量' }],
    ['title', '螺栓', { title: '产品名称' }],
    ['productPhoto', '/a.png', { title: '产品图片' }],
  );
  const [captions] = field.listview!.vheaders as { vindex: number }[][];
  captions!.forEach((caption, place) => (caption.vindex = 9 - place));
  const before = JSON.stringify(field);
  const [card] = cardsOf(field);
  expect(card!.avatar[0]!.text).toBe('/a.png');
  expect(card!.fields.map(({ text }) => text)).toEqual(['螺栓', '2']);
  expect(JSON.stringify(field)).toBe(before);
});

const checkedRow = (status: string): Column[] => [
  ['name', '螺栓', { title: '产品名称' }],
  ['checkstatus', status],
  ['who', '王芳', { title: '核验人员' }],
];
const captionsOf = (status: string) =>
  cardsOf(listField(...checkedRow(status)), '生产派工详情')[0]!.fields.map(({ caption }) => caption);

test('the name of a product keeps its angle brackets beside a mark', () => {
  const field = listField(['name', '管<DN50>', { title: '产品名称' }], ['checkstatus', '未核验']);
  const [name] = cardsOf(field, '生产派工详情')[0]!.fields;
  expect(wordsOf(String(name!.text))).toBe('管<DN50> 未核验');
});

test('until a row is checked, it hides who has checked it', () => {
  expect(captionsOf('未核验')).toEqual(['产品名称']);
  expect(captionsOf('已核验')).toEqual(['产品名称', '核验人员']);
});

test.each([
  [1, '关联客户'],
  [2, '关联供应商'],
  [3, undefined],
])('a company of the kind %i is captioned %s', (kind, caption) => {
  const columns: Column[] = [
    ['CompanyName', 'A', { title: '公司' }],
    ['CompanyShowName', kind],
  ];
  expect(cardsOf(listField(...columns))[0]!.fields[0]?.caption).toBe(caption);
});

test('rows of older pages: titles, quantities, states and links', () => {
  const layout = {
    url: 'row.asp?ord={@ord}',
    fields: [
      { text: '{@title}' },
      { text: '{@num}', caption: '数量' },
      { text: '{@num}', caption: '发货数量' },
      { text: '{@status}', url: 'state.asp?ord={@ord}', action: '{@link}' },
      { text: '{@sp_date}', caption: '审批日期' },
    ],
  };
  const cols = ['title', 'num', 'status', 'ord', 'link', 'url'].map((id) => ({ id }));
  const rows = [['A', 3, '已开票', 7, '_url', '_none']];
  const field = { id: '@invoice', source: { table: { cols, rows, layout } } };
  const page = openDetail({}, { version: '1' }).page;
  const [card] = page.dealProductMx(field);
  expect(card).toMatchObject({
    headers: [{ text: 'A' }],
    nums: { text: '3' },
    sourceData: { url: 'row.asp?ord=7', hasPower: '_none' },
  });
  expect(card!.fields.map(({ caption, url }) => [caption, url])).toEqual([
    ['发货数量', undefined],
    ['开票状态', 'state.asp?ord=7'],
  ]);
  expect([page.dealProductMx({}), page.dealProductMx()]).toEqual([[], []]);
});

test('warehouses stand together, but for one that leads somewhere', () => {
  const field = listField(
    ['title', 'A', { title: '' }],
    ['carried', ''],
    ['Ck1Name', '主仓库', { title: '调出', mobileui: { linkurl: 'store.ashx' } }],
    ['Ck2Name', '分仓库', { title: '调入' }],
  );
  const [{ headersFields, fields }] = openDetail({}).page.dealProductMx(field) as [ProductCard];
  expect([headersFields, fields].map((items) => items!.map(({ text }) => text))).toEqual([
    ['分仓库'],
    ['主仓库'],
  ]);
});

test('requests name the last list, also when the user scrolls back to another', () => {
  const { page } = openDetail({ groups: [] });
  const [first, last] = [listField(['title', '螺栓']), listField(['title', '螺母'])];
  for (const field of [first, last, first]) page.dealProductMx(field);
  expect(page.listview).toEqual(last.listview);
});
