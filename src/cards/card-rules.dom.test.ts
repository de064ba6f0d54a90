import { beforeEach, expect, test } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { openFakePage } from '@/shell/fake-page';
import type { Cell, ColumnHeader } from '@/shell/page-document';
import type { CardHost } from './card-host';
import type { CardRule, Step } from './card-rules';
import * as steps from './card-steps';
import { rowCards } from './row-cards';

const { amount, line, status, title, unless, withUnit } = steps;

beforeEach(() => {
  openFakePage();
  installDocumentHelpers();
  Bill.dot = { money: 2 };
  window.getvirurl = (url) => `http://erp/${url}`;
});

const host = (more: Partial<CardHost> = {}): CardHost => ({
  list: [],
  testStatus: (word) => `class of ${word}`,
  liClick() {},
  toOtherPage() {},
  ...more,
});

/** The cells that stand beside the one that a case is about. */
const others = { id: 42, unit: '件', sign: '￥', yes: 1, no: '0', name: '张三' };

/** The card of a row whose first column is the one of the case. */
function cardOf(rules: CardRule[], cell: Cell, column: ColumnHeader = {}, page = host()) {
  const headers = [
    { dbname: 'link', mobileui: { linkurl: 'row' } },
    { dbname: 'a', ...column },
  ];
  const row = ['', cell, ...Object.values(others)];
  const list = {
    headers: [...headers, ...Object.keys(others).map((dbname) => ({ dbname }))],
    vheaders: [[{ text: '标题', colindex: 1 }]],
    rows: [row],
  };
  return rowCards(list, [row], rules, page)[0];
}

const posted = { url: 'callback', callback: 'sys.listview.handlebtnclick', itemId: 42, itemIdIndex: 2 };

test.each<[string, Step[], Cell, ColumnHeader, object]>([
  ['its text', [line], 'x', {}, { fields: [{ caption: '标题', text: 'x' }] }],
  ['nothing for a 0', [line], 0, {}, { fields: [{ text: '' }] }],
  ['the 0 that it is told to show', [steps.withZero, line], 0, {}, { fields: [{ text: '0' }] }],
  ['markup as such', [line], '<b>x</b>', {}, { fields: [{ text: '<b>x</b>', type: 'html' }] }],
  [
    'an amount behind its sign',
    [amount, line],
    3,
    { dbtype: 'money', fronttext: '@sign' },
    { fields: [{ text: '￥ 3.00' }] },
  ],
  ['an amount that is no number', [amount, line], '面议', {}, { fields: [{ text: '面议' }] }],
  ['a number with its unit', [withUnit, line], 0, { unit: '@unit' }, { fields: [{ text: '0 件' }] }],
  [
    'the link of its column',
    [steps.ownLink, line],
    'x',
    { mobileui: { linkurl: 'b?id={@id}' } },
    { fields: [{ text: 'x', url: 'b?id=42' }] },
  ],
  [
    'no link where it is that of the row',
    [steps.ownLink, line],
    'x',
    { mobileui: { linkurl: 'row' } },
    { fields: [expect.not.objectContaining({ url: 'row' })] },
  ],
  [
    'a title out of a link',
    [steps.markupLink, title],
    `<a onclick="event.stop();app.OpenUrl('c.ashx?ord=1', 2)">茶<b>杯</b></a>`,
    {},
    { headers: [{ text: '茶杯', url: 'http://erp/c.ashx?ord=1' }] },
  ],
  ['two titles', [steps.titleWith('name')], 'x', {}, { headers: [{ text: 'x' }, { text: '张三' }] }],
  ['nothing in some rows', [unless('none'), line], 'x', hiddenWhen(`@yes==1?'none':''`), { fields: [] }],
  ['a line in the others', [unless('none'), line], 'x', hiddenWhen(`@no==1?'none':''`), { fields: [{}] }],
  ['a line where the rule is empty', [unless('none'), line], 'x', hiddenWhen(null), { fields: [{}] }],
  [
    'all its status words',
    [status],
    'x|y',
    {},
    { status: [{ text: 'x' }, { className: 'list-status-class of y' }] },
  ],
  ['the first status word', [steps.furtherStatus], 'x|y', {}, { status: [{ text: 'x' }] }],
  [
    'a button of its column',
    [steps.linkButton],
    '审批',
    { mobileui: { linkurl: 'b' } },
    { buttons: [{ text: '审批', url: 'b' }] },
  ],
  [
    'the button in its text',
    [steps.jsonButtons],
    '{"text":"入库","url":"b"}',
    {},
    { buttons: [{ text: '入库', url: 'http://erp/b' }] },
  ],
  ['no button in an empty text', [steps.jsonButtons], '', {}, { buttons: [] }],
  [
    'the buttons whose conditions hold',
    [steps.rowButtons()],
    "button:[详情,@yes][修改,@no][审核,@yes&&'@name'][删除,@yes&&@none,1][改,@yes&&@name][停,@id%5][其他]",
    {},
    { buttons: [{ text: '详情', commitText: '详情', ...posted }, { text: '审核' }] },
  ],
])('a column shows %s', (_, rule, cell, column, card) => {
  expect(cardOf([[{}, ...rule]], cell, column)).toMatchObject(card);
});

function hiddenWhen(v: string | null): ColumnHeader {
  return { dynattributes: [{ n: 'display', v: v! }] };
}

const titleWhere = (which: CardRule[0]): CardRule[] => [
  [{}, steps.captioned('客户')],
  [which, title],
  [{}, line],
];

test('the first rule counts that puts the item in a place; of its conditions, all must hold', () => {
  const page = host({ topbar: { topbarTitle: '客户池' }, groupIndex: 1 });
  const isTitle = (which: CardRule[0]) => cardOf(titleWhere(which), 'x', {}, page)?.headers.length === 1;
  const all = { column: ['b', 'a'], at: 0, caption: '客', title: ['客户', '客户池'], tab: 1 };
  expect(
    [all, { column: 1 }, { caption: '标题' }, { ...all, tab: 0 }, { ...all, url: 'x' }].map(isTitle),
  ).toEqual([true, true, false, false, false]);
});

test('cells may be records, also the one that says whether the row can be opened', () => {
  const mobileui = { linkurl: 'x?{@id}', linkpower: 'may' };
  const headers = [{ dbname: 'a', mobileui }, { dbname: 'id' }, { dbname: 'may' }];
  const row = ['', { val: 7 }, { val: 0 }];
  const [card] = rowCards({ headers, vheaders: [[]], rows: [row] }, [row], [], host());
  expect(card!.sourceData).toMatchObject({ url: 'x?7', hasPower: 0 });
});
