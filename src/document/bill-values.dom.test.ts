/*
 * Pins down what an open bill posts: the order and text of its values, the rows of its lists, and
 * what cards add to those rows. Most tests build lists with `listOf`, put them on a fake page with
 * `open`, and then call the helpers on `Bill` or `app`. The page and its root are global, so each
 * of these tests opens its own page before it posts. Posted lists are compared through `lines`,
 * which turns the control characters between cells and rows into readable text.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { reactive } from 'vue';
import { openFakePage } from '@/shell/fake-page';
import { readEnvelope } from '@/shell/fake-post';
import type { Cell, Field, Group, ListView } from '@/shell/page-document';
import { installDocumentHelpers } from './document';
import { fakeCard } from './fake-card';
import { rowKey } from './row-key';

/** A posted list, its rows below each other and "|" between the cells. */
const lines = (text = 'nothing') =>
  text.split('\u0002\u0004').map((row) => row.split('\u0001\u0003').join('|'));

/**
 * A dash before a column name gives the column `cansave` 0: "-title" becomes `title`, and its
 * cells stay out of the posted text.
 */
function listOf(columns: string[], rows: Cell[][], more: Partial<ListView> = {}): ListView {
  const headers = columns.map((name, index) => ({
    dbname: name.replace('-', ''),
    cansave: name.startsWith('-') ? (0 as const) : (1 as const),
    index,
  }));
  return { id: 'lines', headers, rows, showmaps: columns.map((_, place) => place), ...more };
}

const listField = (listview: ListView, dbname = 'lines'): Field => ({ dbname, uitype: 'listview', listview });

/**
 * The root is set after the fake page is open and shares its bill, so values that cards write
 * reach the same rows. Without `root`, `window.newApp` stays as `openFakePage` leaves it.
 */
function open(groups: Group[], root?: Partial<PageRoot>): void {
  const bill = { ui: { title: '采购订单' }, groups };
  openFakePage({ qvml: { header: { version: 'net' }, body: { bill } } });
  installDocumentHelpers();
  if (root) window.newApp = reactive({ bill, ...root }) as PageRoot;
}

/**
 * The last part of `ui` is 1 for a shown field. A field without a `dbname` leaves `DBName`
 * undefined, which `JSON.stringify` drops.
 */
const layoutOf = (DBName?: string, shown = 0) => ({ DBName, ui: `1,1,1,${shown}` });

/**
 * The post is compared as text, so the order of the keys counts. `Num` is the count of the
 * numbers: 2 for "A1,A2", 0 for an empty text.
 */
const serialSet = (numbers: string, count: number) =>
  `{"CreateType":"2","IDs":null,"SerialNumbers":"${numbers}","RuleID":null,"Num":${count},"IsInherit":false,` +
  '"InheritBillType":"undefined","InheritlistType":"0","InheritBillIDs":"0","InheritListIDs":"0"}';

// The first test stubs `applyCommit`, which would otherwise stay in place for the tests after it.
beforeEach(() => vi.unstubAllGlobals());

test('posts each kind of field in its place', () => {
  // The page may still change a field while it is being posted: the value 1 goes out as "by the
  // page".
  vi.stubGlobal('applyCommit', (field: Field) => {
    if (field.dbname === 'changed') field.value = 'by the page';
  });
  const list = listOf(
    ['-title', 'ProductID', 'num1'],
    [
      ['茶叶', 12, 5],
      ['瓷器', '13', null],
    ],
  );
  // With `mobileonlysavechecked` the tick column decides which rows go out, even though its dash
  // keeps it from being posted. Row 1 stays and row 2, with "0", falls away.
  const chosen = listOf(
    ['id', 'name', '-@allselectcol'],
    [
      [1, '__json:{fieldvalue:"a",text:"张三"}', '1'],
      [2, 'b', '0'],
    ],
    { id: 'addresslist', ui: { mobileonlysavechecked: true } },
  );
  open([
    {
      dbname: 'base',
      visible: true,
      fields: [
        { dbname: 'title', value: 'A "1"', visible: true },
        { dbname: '2024', value: 0, nshow: 1, visible: false },
        { id: 'byId', value: '', text: 'shown', defvalue: 'never' },
        { dbname: 'changed', value: 1 },
        { dbname: 'gap', uitype: 'nullspace', value: 'x' },
        { dbname: 'sn', uitype: 'autosnbox', display: 'hidden', value: 'x' },
        { dbname: 'AcceptanceCode', uitype: 'autosnbox', display: 'hidden', value: 'YS-1' },
        {
          dbname: 'parent',
          value: 'x',
          children: [
            { dbname: 'child', value: 0, text: 'none' },
            { id: 'other', value: 0 },
          ],
        },
        { dbname: 'title', value: 'later' },
      ],
    },
    { visible: 0, fields: [listField(list), listField(chosen, 'addresses')] },
  ]);

  // These fields count as not shown. The layout lists them even where they post no value, such as
  // `gap` and `sn`, but it does not list the children of `parent`.
  const names = ['changed', 'gap', 'sn', 'AcceptanceCode', 'parent', 'title'];
  const fields = [
    layoutOf('title', 1),
    layoutOf('2024', 1),
    layoutOf(),
    ...names.map((name) => layoutOf(name)),
  ];
  // A repeated name keeps its first place and takes its last value, so `title` leads with "later".
  // A plain field posts 0 as "0", while a child with 0 posts its text, or nothing. A hidden
  // `autosnbox` is left out unless it is `AcceptanceCode`, and `parent` gives way to its children.
  expect([...Bill.NetVerGetBillCBParams()]).toEqual([
    ['__billuiinfo', '{"title":"采购订单"}'],
    ['title', 'later'],
    ['2024', '0'],
    ['byId', 'shown'],
    ['changed', 'by the page'],
    ['AcceptanceCode', 'YS-1'],
    ['child', 'none'],
    ['other', ''],
    ['lines', 'ProductID\u0001\u0003num1\u0002\u000412\u0001\u00035\u0002\u000413\u0001\u0003'],
    ['addresses', 'id\u0001\u0003name\u0002\u00041\u0001\u0003a'],
    [
      '__uilayout',
      JSON.stringify([
        { DBName: 'base', Visible: true, Fields: fields },
        { Visible: 0, Fields: [layoutOf('lines'), layoutOf('addresses')] },
      ]),
    ],
  ]);
  expect([...Bill.NetVerGetBillListCBParams().keys()]).toEqual(['lines', 'addresses']);
});

test('what separates cells and rows never stands inside a cell', () => {
  const list = listOf(['a', 'b'], [['x\u0001\u0003y\u0002\u0004z\u0002', 1]]);
  open([{ fields: [listField(list)] }]);
  expect(lines(Bill.NetVerGetBillCBParams().get('lines') as string)).toEqual(['a|b', 'x y z\u0002|1']);
});

test('writes cells of every form', () => {
  open([]);
  // Zero depends on the form of the cell: a plain 0 or a `val` of 0 gives "0", but an encoded
  // `fieldvalue` of 0 gives an empty text. Encoded cells are also read with bare keys or single
  // quotes, and 1e-7 is written without an exponent.
  const cells: [Cell, string][] = [
    [0, '0'],
    ['', ''],
    [null, ''],
    [undefined, ''],
    [1e-7, '0.0000001'],
    [false, 'false'],
    ['a "text"', 'a "text"'],
    [{ val: 'v' }, 'v'],
    [{ val: 0 }, '0'],
    [{ fieldvalue: 'f' } as Cell, 'f'],
    [{}, ''],
    ['__json:{"fieldvalue":"69914","text":"仓库, A: 1"}', '69914'],
    ['__json:{fieldvalue:12.5,text:"仓库, A: 1",links:[{title:"x"}]}', '12.5'],
    ["__json:{fieldvalue:'single'}", 'single'],
    ['__json:{"fieldvalue":0}', ''],
    ['__json:{}', ''],
  ];
  const rows = cells.map(([cell]) => [cell]);
  const list = listOf(['cell'], rows);
  expect(lines(Bill.GetLvwData(list))).toEqual(['cell', ...cells.map(([, text]) => text)]);
  // With 1 as second argument the text ends after the row at place 1, so the caption line and two
  // rows come out.
  expect(lines(Bill.GetListViewData(listField(list), 1))).toEqual(['cell', '0', '']);
  // A list with no column to save still gives one empty line for the captions and one for each
  // row.
  expect(lines(Bill.GetLvwData(listOf(['-none'], [[1], [2]])))).toEqual(['', '', '']);
});

test('an encoded cell that cannot be read stops the post and says so', () => {
  // The encoded text breaks off after the colon. The message names the column, `Ck`, and the throw
  // means that no values come back.
  open([{ fields: [listField(listOf(['Ck'], [['__json:{fieldvalue:']]))] }]);
  ui.error = vi.fn();
  expect(() => Bill.NetVerGetBillCBParams()).toThrow();
  expect(vi.mocked(ui.error).mock.calls).toEqual([['Ck 数据无法读取']]);
});

test('posts only ticked rows where the list says so', () => {
  open([]);
  const rows = [
    ['1', 'a', 1],
    ['0', 'b', '1'],
    ['', 'c', 0],
  ];
  const ui = { mobileonlysavechecked: true };
  expect(lines(Bill.GetLvwData(listOf(['id', 'name', '@allselectcol'], rows, { ui })))).toEqual([
    'id|name|@allselectcol',
    '1|a|1',
    '0|b|1',
  ]);
  // Without a tick column the first cell decides: "1" is kept, while "0" and the empty text are
  // dropped. In the list above, the row with "0" went out because it was ticked.
  expect(lines(Bill.GetLvwData(listOf(['id', 'name'], rows, { ui })))).toEqual(['id|name', '1|a']);
});

test('cards write into the rows that they show, and into no other list', () => {
  const stock = '__json:{"fieldvalue":"7","text":"主仓库"}';
  const list = listOf(
    ['id', 'ck', 'num1', 'xlh'],
    [
      [1, stock, 5, 's1'],
      [2, stock, 6, 's2'],
      [3, stock, 7, 's3'],
    ],
  );
  const other = listOf(['id', 'num1'], [[8, 80]], { id: 'other' });
  const [, second] = list.rows;
  // An empty place among the rows must neither stop the post nor add a line to it.
  list.rows.push(null as never);
  const groups: Group[] = [{ title: '明细', fields: [listField(list), listField(other, 'other')] }];
  // The key ties this card to the second row although it is the first card. Its empty `xlh` leaves
  // "s2" alone, and `hidden` has no column to go to.
  const card = fakeCard({ ck: '7', num1: '9.00', xlh: '', hidden: 'x' }, { rowKey: rowKey(second!) });
  open(groups, { topbar: { topbarTitle: '采购入库' }, detailList: [card] });

  const values = Bill.NetVerGetBillCBParams();
  expect(lines(values.get('lines') as string)).toEqual([
    'id|ck|num1|xlh',
    '1|7|5|s1',
    '2|7|9.00|s2',
    '3|7|7|s3',
  ]);
  expect(lines(values.get('other') as string)).toEqual(['id|num1', '8|80']);
  // Posting changes the row itself, not just the text. `ck` keeps its encoded cell, because the
  // card's "7" is the `fieldvalue` already there.
  expect([...second!]).toEqual([2, stock, '9.00', 's2']);

  // A card without a key stands for the row in its place, but only in the list that the cards show.
  open(groups, { detailList: [fakeCard({ num1: '1.00' }), fakeCard({ num1: undefined })] });
  const later = Bill.NetVerGetBillCBParams();
  // Row 2 still held "9.00" from the first post; `num1` as undefined empties it. Row 3 has no card
  // and keeps its 7.
  expect(lines(later.get('lines') as string).slice(1)).toEqual(['1|7|1.00|s1', '2|7||s2', '3|7|7|s3']);
  expect(lines(later.get('other') as string)).toEqual(['id|num1', '8|80']);
});

test('private scripts change the values as a record before they post them', () => {
  const fields: Field[] = [
    { dbname: 'company', value: 3 },
    { dbname: 'remark', value: 'x' },
  ];
  open([{ fields }]);
  // The values work as a map and as a plain record at once: assigning keeps the place of a known
  // name and adds a new one at the end, and `delete` takes the pair out of the post.
  const values = Bill.NetVerGetBillCBParams() as unknown as Record<string, unknown>;
  expect(values.company).toBe('3');
  Object.assign(values, { company: 4, addData: '[]' });
  delete values.remark;
  const names = ['__billuiinfo', 'company', '__uilayout', 'addData'];
  expect([Object.keys(values), 'company' in values, 'remark' in values]).toEqual([names, true, false]);
  const { pairs } = readEnvelope(window.getParams(values));
  expect(pairs.map(([name]) => name)).toEqual(['ClientHostUrl', ...names]);
  expect(pairs[2]![1]).toBe(4);
});

test('in edit mode only ticked cards are posted, while all keep what was typed', () => {
  const list = listOf(
    ['id', 'num1'],
    [
      [1, 5],
      [2, 6],
      [3, 7],
    ],
  );
  // The third card has no typed value, only `infos`. Its posted line, "3|7.00", comes from there,
  // while its row keeps the number 7.
  const shown = { pName: { dbname: 'id', value: 3 }, pInfos: [], pNum: { dbname: 'num1', value: '7.00' } };
  const cards = [fakeCard({ num1: 50 }), fakeCard({ num1: 60 }), fakeCard({}, { infos: shown })];
  const root = { detailList: cards, isEditModel: true, isNeedEditList: true };
  open([{ title: '明细', fields: [listField(list)] }], root);

  // With no card ticked there is no text at all, not even the captions.
  expect(Bill.GetLvwData(list)).toBeUndefined();
  cards[0]!.isChecked = cards[2]!.isChecked = true;
  expect(lines(Bill.GetLvwData(list))).toEqual(['id|num1', '1|50', '3|7.00']);
  // The second card is not ticked, so its 60 is not posted, yet it is written into its row.
  expect(list.rows.map((row) => row[1])).toEqual([50, 60, 7]);
  expect(lines(Bill.GetLvwData(listOf(['id'], [[9]], { id: 'other' })))).toEqual(['id', '9']);
});

test('stocktaking pages post serial numbers as a set', () => {
  const list = listOf(
    ['id', 'pyxlh'],
    [
      [1, ''],
      [2, ''],
    ],
  );
  open([{ title: '盘点明细', fields: [listField(list)] }], {
    topbar: { topbarTitle: '直接盘点' },
    detailList: ['', 'A1,A2'].map((pyxlh) => fakeCard({ pyxlh })),
  });
  expect(lines(Bill.GetLvwData(list))).toEqual([
    'id|pyxlh',
    `1|${serialSet('', 0)}`,
    `2|${serialSet('A1,A2', 2)}`,
  ]);
});

test('a page that has nothing but cards posts them with its list, but not with addresses', () => {
  open([]);
  window.newApp = { bill: { groups: [] }, detailList: [fakeCard({ num1: 8 })] };
  expect(lines(Bill.GetLvwData(listOf(['num1'], [[1]])))).toEqual(['num1', '8']);
  expect(lines(Bill.GetLvwData(listOf(['num1'], [[1]], { id: 'AddressList' })))).toEqual(['num1', '1']);
});

test('expense pages post one amount for each card', () => {
  const source = { table: { rows: [[101], [102]] } };
  open([{ fields: [{ id: '@payjk', type: 'listview', source }] }], {
    detailList: [fakeCard({ money: '5.00' }), fakeCard({})],
  });
  expect([...Bill.NetVerGetBillCBParams()].slice(1, 3)).toEqual([
    ['payjk_101', '5.00'],
    ['payjk_102', ''],
  ]);
});

test('a row is given back as cell callbacks post it', () => {
  open([]);
  // A `fieldvalue` stands for its whole cell, other objects become text, and a column beyond the
  // end of the row gives undefined.
  const row = ['a', 0, null, { fieldvalue: 5 }, { val: 'x', more: null }] as Cell[];
  const values = Bill.lvwGetBackRowData(listOf(['a', 'b', 'c', 'd', 'e', 'f'], [row]), 0);
  expect(values).toEqual(['a', 0, null, 5, '{val:"x",more:"null"}', undefined]);
});

test('reports the values of a form', () => {
  open(
    [
      {
        fields: [
          { dbname: 'company', value: 3, text: '远达贸易', uitype: 'linkbox' },
          { dbname: 'dates', drformat: 'range' },
          {
            uitype: 'htmlfield',
            children: [
              { dbname: 'cateid', value: null, uitype: 'source' },
              { dbname: 'term', drformat: 'range' },
            ],
          },
          listField(listOf([], [])),
        ],
      },
    ],
    {},
  );
  const report = vi.fn();
  app.getPostDatas(report, 'get');
  expect(report).not.toHaveBeenCalled();
  app.getPostDatas(report, 'post');
  // Range fields and the list are not reported, and the `htmlfield` is replaced by its children. A
  // missing value or text is reported as an empty text.
  expect(report.mock.calls).toEqual([
    ['company', 3, '远达贸易', 'linkbox'],
    ['cateid', '', '', 'source'],
  ]);
});

test('writes the text form of cell callbacks', () => {
  // Numbers and booleans are written in quotes, null and undefined as a bare null. Only the keys
  // with a dot or an @ are quoted here, and `parentNode` is left out.
  const value = { a: 1.5, 'b c': ['x\\"y', true, null], 'd.e': { parentNode: 1, f: undefined }, '@g': '' };
  expect(app.GetJSON(value)).toBe('{a:"1.5",b c:["x\\\\\\"y","true",null],"d.e":{f:null},"@g":""}');
  // An object that holds itself must end in an error that shows the chain of keys.
  const endless: Record<string, unknown> = {};
  endless.again = endless;
  expect(() => app.GetJSON(endless)).toThrow(/^GetJSON存在死递归,递归链: ->again->again.*->again\.\.\.$/);
});
