import { beforeEach, expect, test, vi } from 'vitest';
import type { LayoutField } from '@/cards/card';
import { pictureAddress } from '@/cards/pictures';
import { rowCards } from '@/cards/row-cards';
import { openFakePage } from '@/shell/fake-page';
import type { Cell, ColumnHeader } from '@/shell/page-document';
import { listOf } from './fake-list';
import { ListPage } from './list-page';
import { reportRules } from './report-cards';

beforeEach(() => void openFakePage({}, { hosturl: 'http://erp/sysa' }));

const page = new ListPage();

const cardOf = (columns: ColumnHeader[], row: Cell[]) =>
  rowCards(listOf([row], columns), [row], reportRules.listview, page)[0]!;

/** Where the second column of a row ends up; the third is called "sign", the fourth "kind". */
test.each<[string, ColumnHeader, Cell, object]>([
  ['a title', { title: '申请人' }, '张三', { headers: [{ caption: '申请人', text: '张三' }] }],
  ['a picture', { title: '产品图片' }, 'http://p', { avatar: [{ text: 'http://p' }] }],
  ['the company', { dbname: 'SubSysCompanyName', title: '公司' }, 'A', { company: { text: 'A' } }],
  [
    'statuses',
    { title: '审批状态' },
    '待审批|已完成',
    { status: [{ text: '待审批', className: 'list-status-ing' }, { className: 'list-status-success' }] },
  ],
  [
    'a button',
    { title: '审批', mobileui: { linkurl: 'a.ashx?ord={@ord}' } },
    '审批',
    { buttons: [{ caption: '审批', text: '审批', url: 'a.ashx?ord=5%266' }] },
  ],
  [
    'no button without a text',
    { title: '审批', mobileui: { linkurl: 'a' } },
    '',
    { buttons: [], fields: [] },
  ],
  [
    'an amount behind its sign',
    { title: '金额', typejson: '{"numbit":2}', fronttext: '@sign' },
    3,
    { fields: [{ text: '￥3.00', isNumber: true }] },
  ],
  [
    'a word in a column of numbers',
    { title: '金额', typejson: '{"numbit":2}' },
    '面议',
    { fields: [{ text: '面议' }] },
  ],
  ['markup', { title: '备注' }, '<b>急</b>', { fields: [{ type: 'html', text: '<b>急</b>' }] }],
  ['nothing where its attributes say so', hiddenWhen(`@kind=='x'?'none':''`), 1, { fields: [] }],
  ['a field where they do not', hiddenWhen(`@kind=='y'?'none':''`), 1, { fields: [{ text: '1' }] }],
  ['a field where they cannot be read', hiddenWhen(`5%2==1?'none':''`), 1, { fields: [{ text: '1' }] }],
  ['a field without any', { title: 'a', dynattributes: null } as object, 1, { fields: [{ text: '1' }] }],
  ['a field where they cannot be read', hiddenWhen(`window.none()`), 1, { fields: [{ text: '1' }] }],
])('a column of a list view becomes %s', (_, column, cell, card) => {
  const columns = [{ dbname: 'ord' }, column, { dbname: 'sign' }, { dbname: 'kind' }];
  expect(cardOf(columns, ['5&6', cell, '￥', 'x'])).toMatchObject(card);
});

function hiddenWhen(v: string): ColumnHeader {
  return { title: 'a', dynattributes: [{ n: 'display', v }] };
}

test('the first column has the link of a row, and names the column with the right to it', () => {
  const link = { dbname: 'title', mobileui: { linkurl: 'a?ord={@ord}&b={@none}', linkpower: 'power' } };
  const columns = [link, { dbname: 'ord' }, { dbname: 'power' }];
  expect(cardOf(columns, ['a', 7, 0]).sourceData).toMatchObject({
    url: 'a?ord=7&b=',
    hasPower: 0,
    row: ['a', 7, 0],
  });
  expect(cardOf([link], ['a']).sourceData.hasPower).toBe(true);
});

test('the fields of a source table find their places by what they hold', () => {
  const inner = { type: 'table', table: { cols: [{ id: 'a' }], rows: [['1']], layout: { fields: [
    { caption: '数量', text: '{@a}件', visible: true }, { text: '{@a}' },
  ] } } }; // prettier-ignore
  const fields: LayoutField[] = [
    { text: '{@name}' },
    { text: '{@code}' },
    { text: '{@memo}' },
    { text: '{@name}', type: 'link', url: 'b?id={@id}', action: '{@can}' },
    { text: '{@name}', url: 'b?id={@id}', action: '{@cannot}', caption: '{@code}' },
    { text: '{@none}', type: 'link', caption: '空' },
    { text: '{@state}', caption: '状态' },
    { text: '{@pic}', caption: '产品图片' },
    { text: '{@cklist}', type: 'listview' },
  ];
  const cells = {
    id: 3,
    name: '阀门',
    code: 'V1',
    memo: '备用',
    can: '_url',
    cannot: '',
    none: '',
    state: '<font>作废</font>',
    pic: 'sysn/a.png',
    cklist: JSON.stringify({ source: inner }),
  };
  const cols = Object.keys(cells).map((id) => ({ id }));
  const layout = { url: 'c?id={@id}', action: '{@can}', fields };
  const row = Object.values(cells);
  const [card] = rowCards({ cols, layout }, [row], reportRules.source, page);
  expect(card).toMatchObject({
    headers: [{ text: '阀门', dbname: '{@name}' }, { text: 'V1' }],
    fields: [{ text: '备用' }, { text: '阀门', caption: 'V1' }],
    buttons: [{ text: '阀门', url: 'b?id=3' }],
    status: [{ className: 'list-status-failed' }],
    avatar: [{ text: 'http://erp/sysn/a.png' }],
    table: { data: { cap: ['数量'], rows: [['1件']] } },
    sourceData: { url: 'c?id=3', hasPower: '_url' },
  });
  const told = vi.spyOn(console, 'log').mockReturnValue();
  const [bare] = rowCards({ cols, layout }, [[...row.slice(0, -1), '{']], reportRules.source, page);
  expect([bare!.table, told.mock.calls]).toEqual([undefined, [['解析列表里的listview报错,要解析的值:{']]]);
  expect(pictureAddress('')).toBe('../assets/img/product-noimg.png');
  expect(page.addlistviewShowtop({ source: { type: 'link' } })).toEqual({});
});

test('a text that the server leaves out is an empty one, and so is that of a column that the list lacks', () => {
  const list = { ...listOf([], [{}]), vheaders: [[{ text: null as never, colindex: 0 }]] };
  const fields = [null, '{@memo}'].map((text) => ({ text, caption: '备注' }) as object);
  const table = { cols: [], layout: { fields } };
  expect([
    rowCards(list, [['5']], reportRules.listview, page)[0]!.fields,
    rowCards(table, [[]], reportRules.source, page)[0]!.fields,
  ]).toMatchObject([
    [{ caption: '', text: '5' }],
    [
      { caption: '备注', text: '' },
      { caption: '备注', text: '' },
    ],
  ]);
});
