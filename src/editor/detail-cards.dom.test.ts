import { beforeEach, expect, test, vi } from 'vitest';
import { toRaw } from 'vue';
import type { CardField, DetailCard } from '@/document/detail-rows';
import type { Cell, ColumnHeader } from '@/shell/page-document';
import type { EditorPage } from './editor-page';
import { detailGroup, openEditor } from './fake-editor';
import { keepField } from './kept-fields';

beforeEach(() => vi.unstubAllGlobals());

const readonly = { display: 'readonly' };
const editable = { display: 'editable' };

/** Where a card shows a column, as "place: value (text)". */
function shown(card: DetailCard, name: string): string {
  const { pName, pNum, pImg, pInfos } = card.infos;
  const places: Record<string, CardField[]> = {
    name: [pName],
    quantity: [pNum],
    picture: [pImg ?? {}],
    line: pInfos,
    field: card.details,
  };
  for (const [place, fields] of Object.entries(places)) {
    const field = fields.find(({ dbname }) => dbname === name);
    if (field) return `${place}: ${field.value}${field.text === field.value ? '' : ` (${field.text})`}`;
  }
  return 'nowhere';
}

const options = {
  options: [
    { n: 'A', v: 1 },
    { n: 'B', v: '2' },
  ],
};
const link = '__json:{fieldvalue:"699",text:"",links:[{title:"3332",url:"x"}]}';

test.each<[name: string, header: Omit<ColumnHeader, 'dbname'>, cell: Cell, expected: string, title?: string]>(
  [
    ['title', {}, '茶叶', 'name: 茶叶'],
    ['ProductPhoto', {}, '/a.png', 'picture: /a.png'],
    ['num1', { numbit: 1 }, '', 'quantity: 0.0 ()'],
    ['num1', {}, '48.000000000000', 'quantity: 48.00 (48.000000000000)'],
    ['num1', {}, '1,234.5', 'quantity: 1234.50 (1,234.5)'],
    ['price', { ...readonly, uitype: 'numberbox', numbit: 3 }, 3, 'line: 3.000 (3.00)'],
    ['price', { ...readonly, uitype: 'numberbox' }, '', 'line: 0.00'],
    ['price', { ...readonly, uitype: 'numberbox' }, '无', 'line:  (无)'],
    ['kind', { ...readonly, uitype: 'selectbox', source: options }, 2, 'line: B (2)'],
    ['kind', { ...readonly, uitype: 'selectbox', source: options }, 9, 'line:  (9)'],
    ['kind', { ...editable, uitype: 'selectbox', source: options }, 2, 'field: 2'],
    ['money', { ...editable, uitype: 'moneybox', numbit: 4 }, '12.5', 'field: 12.5000 (12.5)'],
    ['money', { ...editable, uitype: 'moneybox', typejson: '{"numbit":1}' }, '12.5', 'field: 12.5'],
    ['money', { ...editable, uitype: 'moneybox', numbit: 4 }, '12,5', 'field: 12,5'],
    ['store', { ...editable, uitype: 'linkbox' }, link, 'field: 699 (3332)'],
    ['store', { ...editable, uitype: 'linkbox' }, '0', 'field: 0 ()'],
    ['store', { ...editable, uitype: 'linkbox' }, '__json:{broken', 'field: __json:{broken'],
    ['remark', { ...editable, defvalue: '无' }, '', 'field: 无'],
    ['zdNum1', readonly, 3, 'line: 3 (已指定3)'],
    ['LineTag', editable, '<p><span class="a">明细1</span></p>', 'field: 明细1'],
    ['CarUseOrderNUmber', editable, '', 'field: 车辆1'],
    ['other', {}, 'x', 'nowhere'],
    ['xlh', { ...readonly, unit: '@unit' }, 'S1', 'field: S1'],
    ['xlh', { ...readonly, unit: '@nounit' }, 'S1', 'nowhere'],
  ],
)('the column %s (%o) with the cell %s', (name, header, cell, expected) => {
  const group = detailGroup({ [name]: header, '-unit': {}, '-nounit': {} }, [[cell, '个', '']]);
  const page = openEditor({ groups: [group] });
  expect(shown(page.detailList[0]!, name)).toBe(expected);
});

test('attributes of a column depend on the row', () => {
  const attribute = (v: string) => ({ ...editable, dynattributes: [{ n: 'display', v }] });
  const page = openEditor({
    groups: [
      detailGroup(
        {
          price: attribute("code:@state==1||@state=='x'?'readonly':'editable'"),
          remark: attribute("@missing==1?'readonly':'editable'"),
          num1: { ...editable, dynattributes: [{ n: 'max', v: '@stock' }] },
          '-state': {},
          '-stock': {},
        },
        [
          ['1', 'a', 1, 1, 7],
          ['2', 'b', 1, '', ''],
        ],
      ),
    ],
  });
  const [first, second] = page.detailList as [DetailCard, DetailCard];
  expect([shown(first, 'price'), shown(second, 'price')]).toEqual(['line: 1', 'field: 2']);
  expect(shown(first, 'remark')).toBe('nowhere');
  expect(first.infos.pNum.max).toBe(7);
});

test('what is only read stands in the order of the columns, as the row was when its card was made', () => {
  const rule = [{ n: 'display', v: "code:@state==1?'readonly':'editable'" }];
  const columns = {
    type: readonly,
    price: { ...editable, dynattributes: rule },
    note: readonly,
    '-state': {},
  };
  const page = openEditor({ groups: [detailGroup(columns, [['M8', 2, 'a', 1]])] });
  const [row] = toRaw(page.lvwData.listview!.rows);
  Object.assign(
    row!,
    [...row!].map((cell) => (cell === 1 ? 0 : cell)),
  );
  const { infos, details } = page.detailList[0]!;
  expect(infos.pInfos.map(({ dbname }) => dbname)).toEqual(['type', 'price', 'note']);
  expect(details).toEqual([]);
});

test('a script completes the quantity of each row once', () => {
  const dealList = vi.fn();
  vi.stubGlobal('dealList', dealList);
  const group = detailGroup({ title: readonly, num1: editable }, [['bolt', 2], ['nut', 3]]); // prettier-ignore
  const names = openEditor({ groups: [group] }).detailList.map(({ infos }) => infos.pName.value);
  expect([names, dealList.mock.calls.map(([, , position]) => position)]).toEqual([['bolt', 'nut'], [0, 1]]); // prettier-ignore
});

test('in a list of parts, the rows of whole products have columns of their own', () => {
  const kind = { ...readonly, dynattributes: [{ n: 'kind', v: "@isParentNode==1?'父件产品':'子件产品'" }] };
  const columns = {
    title: {},
    protitle: kind,
    num0: readonly,
    num1: {},
    '-isParentNode': {},
    '-unitname': {},
  };
  const page = openEditor({
    groups: [
      detailGroup(columns, [
        ['整机', '整机', 1, 5, 1, '台'],
        ['', '螺丝', 1, 8, 0, '个'],
      ]),
    ],
  });
  const places = page.detailList.map((card) =>
    Object.keys(columns)
      .map((name) => shown(card, name))
      .slice(0, 4),
  );
  expect(places).toEqual([
    ['name: 整机', 'line: 整机', 'quantity: 1', 'nowhere'],
    ['nowhere', 'name: 螺丝', 'line: 1', 'quantity: 8'],
  ]);
  const [parent, part] = page.detailList as [DetailCard, DetailCard];
  expect([parent.isParentNode, part.isParentNode, part.infos.pNum.unitname]).toEqual([true, false, '个']);
  expect(parent.infos.pInfos[0]!.dynattributes![0]!.v).toBe('父件产品');
});

test('the arrow of a parent row hides its own parts only, and shows them again', () => {
  const rows = [['p', 1], ['a', 0], ['q', 1], ['b', 0], ['c', 0], ['r', 1], ['d', 0]]; // prettier-ignore
  const page = openEditor({ groups: [detailGroup({ id: {}, '-isParentNode': {} }, rows)] });
  const [, , parent] = page.detailList as DetailCard[];
  const hidden = () =>
    page.detailList.flatMap(({ isShow, timeStamp }) => (isShow ? [] : [timeStamp])).join('');
  const turned = () => page.detailList.filter(({ srcImg }) => srcImg.includes('uparrow')).length;
  page.contractAndExpand(parent!);
  expect([hidden(), turned()]).toEqual(['bc', 1]);
  page.contractAndExpand(parent!);
  expect([hidden(), turned()]).toEqual(['', 0]);
});

const threeLines = () =>
  detailGroup({ '-id': {}, title: {}, price: { ...editable, uitype: 'moneybox' } }, [
    ['7', '茶叶', '1'],
    ['8', '瓷器', '2'],
    ['9', '丝绸', '3'],
  ]);

const addresses = () => ({
  ...detailGroup({ '-id': {}, price: editable }, [['a', 'b']], { dbname: 'addresslist' }),
  title: '地址',
  dbname: 'addresses',
});

const prices = (page: EditorPage) => page.detailList.map(({ details }) => details[0]!.value);
const rows = (page: EditorPage) => page.lvwData.listview!.rows;
const update = (row: number, column: string, value: string) =>
  `window.ListView.SVR_UpdateCellsValue("lines",[${row}],"${column}","${value}",false);`;
const answer = (page: EditorPage, scripttext: string) =>
  window.dealListview!(page, page.bill.groups!, { scripttext });

test('an answer sets cells of the list that is shown, and adds rows that it lacks', () => {
  const page = openEditor({ groups: [addresses(), threeLines()] });
  page.detailList[0]!.details[0]!.value = '1.5';
  answer(page, update(1, 'price', '2.5') + update(4, 'price', '5') + update(4, 'title', '纸'));
  expect(prices(page)).toEqual(['1.5', '2.5', '3', '5']);
  expect([...rows(page)[3]!]).toEqual([null, '纸', '5']);
  expect(page.bill.groups![0]!.fields[0]!.listview!.rows).toHaveLength(1);
});

test('an answer counts the lines that were posted: gaps between the rows are none', () => {
  const group = threeLines();
  group.fields[0]!.listview!.rows.splice(1, 0, null as never);
  const page = openEditor({ groups: [group] });
  answer(page, update(1, 'price', '2.5'));
  expect(prices(page)).toEqual(['1', '2.5', '3']);
  page.showsOnlyChanged = true;
  answer(page, update(1, 'price', '5'));
  expect(prices(page)).toEqual(['5']);
});

test('the cards follow the rows that stand after an answer, with what was typed on them', () => {
  const page = openEditor({ groups: [threeLines()] });
  const posted = () => {
    const rows = Bill.GetLvwData(page.lvwData.listview!)!.split('\u0002\u0004').slice(1);
    return [prices(page), rows.map((row) => row.split('\u0001\u0003').pop())];
  };
  const type = (position: number, value: string) => (page.detailList[position]!.details[0]!.value = value);
  const take = (script: string, rows = threeLines().fields[0]!.listview!.rows) => {
    const groups = [threeLines()];
    const list = groups[0]!.fields[0]!.listview!;
    list.rows = rows;
    for (const header of list.headers) header.cansave = 1;
    const callback = { scripttext: script, newbill: { groups } };
    window.dealListview!(page, groups, callback);
    window.dealPageData(callback);
  };
  type(0, '5');
  take(update(1, 'price', '2.5'));
  type(2, '9');
  expect(posted()).toEqual([
    ['5', '2.5', '9'],
    ['5', '2.5', '9'],
  ]);
  take(update(1, 'price', '3'), [['9', '丝绸', '4'], ['10', '纸', '6']]); // prettier-ignore
  expect(posted()).toEqual([
    ['4', '6'],
    ['4', '6'],
  ]);
  take("$('#NextProc');");
  expect(page.detailList).toEqual([]);
  take('');
  expect(page.detailList).toHaveLength(3);
  take(update(1, 'price', '3'), []);
  expect(page.detailList).toEqual([]);
});

test('a choice keeps its text when its card is made anew, though its cell is plain', () => {
  const choice = { ...editable, uitype: 'linkbox' };
  const page = openEditor({
    groups: [detailGroup({ '-id': {}, store: choice, price: editable }, [[1, 7, 2]])],
  });
  Object.assign(page.detailList[0]!.details[0]!, { value: 8, text: '主仓库' });
  answer(page, update(0, 'price', '3'));
  expect([rows(page)[0]![1], shown(page.detailList[0]!, 'store')]).toEqual([8, 'field: 8 (主仓库)']);
});

test('an answer that adds rows adds their cards after the others', () => {
  const page = openEditor({ groups: [threeLines()] });
  const [first] = page.detailList;
  answer(page, `Bill.ListViewAddRows;${update(0, 'price', '9')}`);
  expect(prices(page)).toEqual(['1', '2', '3', '9']);
  expect(page.detailList[0]).toBe(first);
  expect(page.detailList.map(({ index }) => index)).toEqual([0, 0, 0, 3]);
  expect(rows(page)).toHaveLength(4);
});

test.each([
  [([card]: DetailCard[]) => void (card!.infos.pName.value = '龙井'), ['龙井', '瓷器', '丝绸']],
  [(cards: DetailCard[]) => cards.slice(1), ['瓷器', '丝绸']],
])('a script may change the cards, or give others in their place', (dealDataAgain, names) => {
  const script = () => vi.stubGlobal('dealDataAgain', dealDataAgain);
  const page = openEditor({ groups: [threeLines()] }, { script });
  expect(page.detailList.map(({ infos }) => infos.pName.value)).toEqual(names);
});

test('a script may take new cells into the rows itself', () => {
  const page = openEditor({ groups: [threeLines()] });
  vi.stubGlobal('updateListviewRow', ([, , price]: Cell[]) => {
    for (const row of rows(page)) row[2] = price;
    // It may give other rows to show.
    return price === '4' ? rows(page) : undefined;
  });
  for (const price of ['4', '5']) {
    answer(page, update(0, 'price', price));
    expect(prices(page)).toEqual([price, price, price]);
  }
});

test.each([
  ['an answer without a detail list', [{ fields: [{ dbname: 'title' }] }], '', 3],
  ['a script whose rows come as a message', [threeLines()], 'var __js_v_vr1={};', 3],
  ['groups without a detail list', [{ fields: [] }], undefined, 0],
])('%s leaves or empties the cards', (_, groups, scripttext, count) => {
  const page = openEditor({ groups: [threeLines()] });
  window.dealListview!(page, groups, scripttext === undefined ? undefined : { scripttext });
  expect(page.detailList).toHaveLength(count);
});

test('fields on the screen keep their record while it says the same', () => {
  const page = openEditor({ groups: [threeLines()] });
  const fields = page.detailList.map(({ details }) => details[0]!);
  for (const field of fields) Object.assign(field, { eventMsgName: 'name', hint: '过高' });
  page.detailList[2]!.isChecked = true;
  const renewed = threeLines();
  renewed.fields[0]!.listview!.rows = [
    ['7', '茶叶', '1.00'],
    ['9', '丝绸', '4'],
  ];
  window.dealListview!(page, [renewed], {});
  expect(page.detailList[0]!.details[0]).toBe(fields[0]);
  expect(page.detailList[1]!.details[0]).not.toBe(fields[2]);
  expect(page.detailList[1]!.details[0]).toMatchObject({ value: '4', eventMsgName: 'name', hint: '过高' });
  expect(page.detailList.map(({ isChecked }) => isChecked)).toEqual([undefined, true]);
});

test('a field that the server has filled no longer says that it is empty', () => {
  const hint = '主题不可为空';
  const filled = keepField({ dbname: 'title', value: '', hint }, { dbname: 'title', value: '茶叶' });
  expect(filled.hint).toBeUndefined();
  expect(keepField({ dbname: 'title', value: '', hint }, { dbname: 'title', visible: 1 }).hint).toBe(hint);
});

const unstoredLines = () =>
  detailGroup({ '-id': {}, num1: {} }, [
    ['0', 1],
    ['0', 1],
  ]);

test('rows that are not stored yet have cards of their own, though they have the same number', () => {
  const page = openEditor({ groups: [unstoredLines()] });
  const quantities = () => page.detailList.map(({ infos }) => infos.pNum);
  for (const quantity of quantities()) quantity.eventMsgName = 'hint';
  window.dealListview!(page, [unstoredLines()], {});
  quantities()[0]!.value = '7';
  expect(quantities().map(({ value }) => value)).toEqual(['7', '1.00']);

  answer(page, `Bill.ListViewAddRows;${update(0, 'id', '0')}`);
  expect(new Set(page.detailList.map(({ timeStamp }) => timeStamp)).size).toBe(3);
});
