import { beforeEach, expect, test, vi } from 'vitest';
import { completeForm } from '@/document/form-changes';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { endTyping } from '@/fields/end-typing';
import { enterPage } from '@/fields/present-fields';
import { runScript } from '@/frame/reply-steps';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { Cell, ColumnHeader, DocumentHeader, Field } from '@/shell/page-document';
import { post } from '@/shell/requests';
import type { AddedLine } from './added-lines';
import { CountedQuantity } from './count-fields';
import { countForm } from './count-form';
import { StockCount } from './stock-count';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
  document.body.innerHTML = '';
});

const readonly = { display: 'readonly' };
const editable = { display: 'editable' };
const number = { uitype: 'numberbox' };
const columns: Record<string, ColumnHeader> = {
  '-ord': { cansave: 1 },
  '-IsNoKu': { cansave: 1 },
  title: {},
  num1: { ...readonly, ...number, cansave: 1 },
  num2: { ...editable, ...number, cansave: 1, title: '实盘数量' },
  num3: { ...readonly, ...number, cansave: 1, title: '盈亏数量' },
  ph: { ...editable, cansave: 1, title: '批号' },
  pyxlh: { ...editable, cansave: 1, title: '序列号' },
};

type Row = [ord: Cell, isUnknown: Cell, title: Cell, num1: Cell, num2: Cell, ...more: Cell[]];

interface Options {
  type?: string;
  more?: Record<string, ColumnHeader>;
  header?: DocumentHeader;
}

function open(rows: Row[], { type = '1', more = {}, header }: Options = {}): StockCount {
  const lines = detailGroup({ ...columns, ...more }, rows, { dbname: 'detailInfoListView' });
  const fields = [
    { dbname: 'sort1', value: type },
    { dbname: 'PdwarehouseId', value: '6' },
  ];
  return openEditor(
    {
      ui: { title: '直接盘点' },
      groups: [
        { dbname: 'base', title: '基本信息', fields },
        { ...lines, title: '盘点明细' },
      ],
    },
    {
      page: new StockCount(),
      header,
      url: 'http://erp/sysn/view/store/kupd/StocktakingAdd.ashx',
      script: () => editorScript(countForm()),
    },
  ) as StockCount;
}

const tabs = (page: StockCount) =>
  [page.notCountDetailList, page.countDetailList].map((cards) => cards.map(({ infos }) => infos.pName.value));
const cardOf = (page: StockCount, title: string) =>
  page.details.cards.find(({ infos }) => infos.pName.value === title)!;
const field = (page: StockCount, title: string, name: string) => {
  const { infos, details } = cardOf(page, title);
  return [...infos.pInfos, ...details].find(({ dbname }) => dbname === name)!;
};
/** The user enters something on a card, and leaves the input. */
function enter(page: StockCount, title: string, name: string, value: string): void {
  const entry = field(page, title, name);
  entry.value = entry.text = value;
  page.sumvUpdate(entry, cardOf(page, title).rowIndex);
}
const row = (page: StockCount, title: string) =>
  Object.fromEntries(
    page.details.list!.headers.map(({ dbname }, place) => [
      dbname,
      page.details.rows[page.details.place(cardOf(page, title))]![place],
    ]),
  );
const notice = () => document.querySelector('.toast-box')?.textContent;

test('books of thousands, with a comma in their number, stay in the books', () => {
  const page = open([['1', '0', 'a', '1,234.00', '']]);
  enter(page, 'a', 'num2', '1235');
  expect(row(page, 'a')).toMatchObject({ num1: '1234.00', num2: '1235', num3: '1.00' });
});

test('a line is counted as soon as its quantity is entered, and no longer when that is emptied', () => {
  const page = open([['1', '0', 'a', '5', ''], ['2', '0', 'b', '', '0'], ['3', '0', 'c', '4', ''], ['4', '0', 'd', '', '1,000']]); // prettier-ignore
  expect(tabs(page)).toEqual([
    ['a', 'c'],
    ['b', 'd'],
  ]);
  expect(page.tablineArr).toEqual([{ caption: '未盘点(2)' }, { caption: '已盘点(2)' }]);
  enter(page, 'c', 'num2', '6.5');
  expect(tabs(page)).toEqual([['a'], ['b', 'c', 'd']]);
  expect([field(page, 'c', 'num3').value, row(page, 'c').num3, row(page, 'b').num1]).toEqual(['2.50', '2.50', '']); // prettier-ignore
  enter(page, 'c', 'num2', '');
  expect(tabs(page)).toEqual([
    ['a', 'c'],
    ['b', 'd'],
  ]);
  expect(field(page, 'c', 'num3').value).toBe('0.00');
});

test('private scripts learn what is counted where, and hear of what is entered', () => {
  const made = vi.fn();
  vi.stubGlobal('dealPandianList', () => {
    made(window.newApp!.detailList!.length);
    Object.assign(window.newApp!, { isShowTab: false });
  });
  const page = open([['1', '0', 'a', '5', ''], ['2', '0', 'b', '5', '2']]); // prettier-ignore
  expect([made.mock.calls, page.isShowTab]).toEqual([[[2]], false]);
  expect([window.getCKId!(), window.getSort1!()]).toEqual(['6', '1']);
  const told = vi.fn();
  vi.stubGlobal('handleFieldFormul', told);
  enter(page, 'b', 'num2', '');
  enter(page, 'b', 'num2', '3');
  enter(page, 'b', 'ph', 'P1');
  expect(told.mock.calls).toEqual([[field(page, 'b', 'num2'), 1, 1], [field(page, 'b', 'ph'), 1, 1]]); // prettier-ignore
});

test.each([
  // Count type, whether the books lack the product, what was counted of 5, and whether its batch can be entered.
  ['1', '0', '6', 'editable'],
  ['1', '0', '5', 'readonly'],
  ['2', '0', '6', 'readonly'],
  ['2', '1', '4', 'editable'],
])(
  'in a count of type %s, a product with the mark %s of which there are %s',
  (type, mark, counted, display) => {
    const page = open([['1', mark, 'a', '5', '']], { type });
    enter(page, 'a', 'num2', counted);
    expect(field(page, 'a', 'ph').display).toBe(display);
  },
);

test('what a condition leaves out of one line is shown on the others', () => {
  const v = "@IsNoKu=='0'?'readonly':'none'";
  const more = {
    model: { ...readonly, dynattributes: [{ n: 'display', v }] },
    // One that can't be worked out leaves out nothing.
    maker: { ...readonly, dynattributes: [{ n: 'display', v: "@gone==1?'readonly':'none'" }] },
  };
  const page = open([['1', '0', 'a', '5', '', '', '', '', 'M8', 'X'], ['2', '1', 'b', '5', '', '', '', '', 'M9', 'Y']], { more }); // prettier-ignore
  const shown = page.details.cards.map(({ infos }) =>
    infos.pInfos.flatMap(({ dbname = '', value, visible }) => (dbname in more && visible ? value : [])),
  );
  expect(shown).toEqual([['M8', 'X'], ['Y']]);
});

test('serial numbers belong to a surplus', () => {
  const set = '{"SerialNumbers":"S1,S2"}';
  const page = open([['1', '0', 'a', '5', '7', '2', '', `__json:${set}`]]);
  expect(field(page, 'a', 'pyxlh').value).toBe('S1,S2');
  enter(page, 'a', 'num2', '4');
  expect(field(page, 'a', 'pyxlh').value).toBe('');
  expect(row(page, 'a').pyxlh).toContain('"SerialNumbers":""');

  const exact = open([['1', '0', 'a', '5', '', '', '', set]], { type: '2' });
  enter(exact, 'a', 'num2', '7');
  expect(notice()).toBe('实盘数量不能大于账面数量');
  expect([field(exact, 'a', 'num2').value, field(exact, 'a', 'num3').value]).toEqual(['', '']);
});

const assistUnit = (mode: string) => ({
  '-AssistUnit': {},
  '-ubl': {},
  '-abl': {},
  '-IsOpenAssistUnitConversion': { defvalue: mode },
  '-BookAssistNum': {},
  '-ConfirmAssistNum': {},
  '-AssistNum': {},
});

test('quantities follow in the assist unit; of a shortage nobody knows them where the ratio floats', () => {
  const line: Row = ['1', '0', 'a', '24', '', '', '', '', '__json:{"fieldvalue":"3"}', '1', '12'];
  const assist = (mode: string, ...counted: string[]) => {
    const page = open([line], { more: assistUnit(mode) });
    for (const quantity of counted) enter(page, 'a', 'num2', quantity);
    const { BookAssistNum, ConfirmAssistNum, AssistNum } = row(page, 'a');
    return [BookAssistNum, ConfirmAssistNum, AssistNum];
  };
  expect(assist('0', '30')).toEqual(['2.00', '2.50', '0.50']);
  expect(assist('0', '30', '')).toEqual(['2.00', '', '']);
  expect(assist('1', '20')).toEqual(['2.00', '', '']);
});

/** What the server says of a product. */
const offer = (ord: string, title: string, counted: Cell, refuses = false, batch = ''): AddedLine => [
  'ok',
  'detailInfoListView',
  {
    headers: ['title', 'ord', 'ph', 'num1', 'num2', 'IsNoKu'].map((name) => ({ name })),
    rows: [[title, ord, batch, '5', counted, '0']],
  },
  'ord,ph',
  'num2',
  refuses,
];

function sent(name: string): unknown[] {
  const data: unknown[] = [];
  app.addMessageEvent(name, (one) => data.push(one));
  return data;
}
const receive = () => app.MessagePoll.TryRecSystemMessage();

test('a scan counts a known product on, and another one joins', () => {
  // Servers leave gaps between rows.
  const page = open([['1', '0', 'a', '5', ''], null as never, ['2', '0', 'b', '5', '2']]); // prettier-ignore
  const reports = sent('refreshScanNum');
  for (const line of [offer('2', 'b', 1), offer('1', 'a', 1), offer('1', 'a2', 3, false, 'P1')]) {
    app.sendMessage('pandianlistViewAddRows', line);
    receive();
  }
  receive();
  expect(tabs(page)).toEqual([[], ['a', 'b', 'a2']]);
  expect(['a', 'b', 'a2'].map((title) => [row(page, title).num2, row(page, title).num3])).toEqual([
    ['1.00', '-4.00'],
    ['3.00', '-2.00'],
    ['3.00', '-2.00'],
  ]);
  expect(reports).toEqual([[1, '0', 'b'], [1, '0', 'a'], [3, '1', 'a2']]); // prettier-ignore
});

test('a product is never counted on the line of another when no column tells them apart', () => {
  const page = open([['1', '0', 'a', '5', '1']]);
  const [type, name, set] = offer('2', 'b', 4);
  window.ScanfResultAddList(type, name, set, '', 'num2', false);
  receive();
  expect([row(page, 'a').num2, row(page, 'b').num2]).toEqual(['1.00', '4.00']);
});

test('a product isn’t counted on a line whose batch is just being typed', () => {
  const page = open([['1', '1', 'a', '5', '2']]);
  const batch = field(page, 'a', 'ph');
  batch.value = batch.text = 'P9';
  window.ScanfResultAddList(...offer('1', 'a', 1));
  expect(page.details.rows.map(([, , , , counted, , ph]) => [counted, ph])).toEqual([['2.00', 'P9'], ['1.00', '']]); // prettier-ignore
});

const batches = (page: StockCount) => page.details.rows.map(([, , , , counted, , ph]) => [counted, ph]);

test('a surplus that is booked as a batch is scanned on, and the batch comes and leaves with it', () => {
  const page = open([['1', '0', 'a', '5', '', '', 'B1']]);
  enter(page, 'a', 'num2', '7');
  enter(page, 'a', 'ph', 'P9');
  for (const refuses of [false, true]) window.ScanfResultAddList(...offer('1', 'a', 1, refuses, 'B1'));
  expect(batches(page)).toEqual([['8.00', 'P9']]);
  const counted = ['4', '6', '5', '', '9'].map((quantity) => {
    enter(page, 'a', 'num2', quantity);
    return field(page, 'a', 'ph').value;
  });
  expect(counted).toEqual(['B1', 'P9', 'B1', 'B1', 'P9']);
  expect(batches(page)).toEqual([['9', 'P9']]);

  // The books have that batch, too.
  const both = open([['1', '0', 'a', '5', '7'], ['1', '0', 'b', '5', '', '', 'P9']]); // prettier-ignore
  enter(both, 'a', 'ph', 'P9');
  window.ScanfResultAddList(...offer('1', 'b', 1, false, 'P9'));
  expect(batches(both)).toEqual([['7.00', 'P9'], ['1.00', 'P9']]); // prettier-ignore
});

test('the batch of a surplus that was saved leaves with it, too, and hides no product that is scanned', () => {
  const page = open([['1', '0', 'a', '5', '7', '2', 'P9']]);
  window.ScanfResultAddList(...offer('1', 'a', 1));
  expect(batches(page)).toEqual([['8.00', 'P9']]);
  enter(page, 'a', 'num2', '4');
  expect(batches(page)).toEqual([['4', '']]);
});

test('the batch of a surplus also leaves when a choice has brought other books, and that of new books stays', async () => {
  const page = open([['1', '0', 'a', '5', '', '', 'B1']]);
  const bring = async (scripttext: string) => {
    vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback: { scripttext } } });
    await page.listCallback({ src: { dbname: 'keeper', callback: { procname: 'OnKeeper' } } });
    return field(page, 'a', 'ph').value;
  };
  enter(page, 'a', 'num2', '7');
  enter(page, 'a', 'ph', 'P9');
  expect([await bring(update(0, '9')), await bring(update(0, 'B2', 'ph'))]).toEqual(['B1', 'B2']);
  const counted = ['12', '3'].map((quantity) => {
    enter(page, 'a', 'num2', quantity);
    return row(page, 'a').ph;
  });
  expect(counted).toEqual(['P9', 'B2']);
});

test('what was counted on the page of a line says whether the batch from there holds', () => {
  const page = open([['1', '0', 'a', '5', '']]);
  const taken = [['7', 'P1'], ['8', 'P2'], ['4', 'P2'], ['3', 'P3'], ['6', '']].map(([num2, ph]) => {
    const fields = Object.entries({ num2, ph }).map(([dbname, value]) => ({ dbname, value, text: value }));
    page.takeLine(cardOf(page, 'a'), { groups: [{ fields }] });
    return [field(page, 'a', 'ph').text, row(page, 'a').ph];
  }); // prettier-ignore
  expect(taken).toEqual([['P1', 'P1'], ['P2', 'P2'], ['', ''], ['', ''], ['P2', 'P2']]); // prettier-ignore
});

/** The user has gone to an input of a card, and goes on typing. */
function use(page: StockCount, title: string): (typed: string) => void {
  const input = document.body.appendChild(document.createElement('input'));
  const told = (event: string, ...entry: unknown[]) =>
    event === 'inputtextend' && page.sumvUpdate(...(entry as [Field, number]));
  const control = new CountedQuantity(
    field(page, title, 'num2'),
    { index: cardOf(page, title).rowIndex },
    told,
  );
  Object.defineProperty(control, 'element', { value: input });
  enterPage(control);
  input.addEventListener('blur', () => control.format());
  input.focus();
  control.focus();
  return (typed) => (control.typed = typed);
}

test('a quantity can be typed to its end while others are scanned, and stands when its own product is', () => {
  const page = open([['1', '0', 'a', '5', ''], ['2', '0', 'b', '5', '']]); // prettier-ignore
  const type = use(page, 'a');
  type('1');
  window.ScanfResultAddList(...offer('2', 'b', 1));
  window.ScanfResultAddList(...offer('1', 'a', 1));
  expect(tabs(page)).toEqual([['a'], ['b']]);
  type('12');
  endTyping();
  expect([tabs(page), row(page, 'a').num2]).toEqual([[[], ['a', 'b']], '12.00']);

  use(page, 'b');
  for (let time = 0; time < 2; time++) window.ScanfResultAddList(...offer('2', 'b', 1));
  endTyping();
  expect(row(page, 'b').num2).toBe('3.00');

  use(page, 'b')('5');
  window.getResult('691');
  window.ScanfResultAddList(...offer('2', 'b', 1));
  expect(row(page, 'b').num2).toBe('6.00');
});

test('lines of one product are told apart: only the one that is meant leaves', async () => {
  const page = open([['1', '1', 'a', '5', '2']]);
  window.ScanfResultAddList(...offer('1', 'a', 1, false, 'P1'));
  vi.mocked(post).mockResolvedValue({ header: {}, body: { callback: {} } });
  const [, added] = page.details.cards;
  for (let time = 0; time < 2; time++) {
    page.deletePd(added!, 1);
    await page.sureDelete();
  }
  expect(page.details.rows.map(([, , , , counted]) => counted)).toEqual(['2.00']);
});

test('a picked product is still to be counted, and is there once', () => {
  const page = open([['1', '0', 'a', '5', '1']]);
  const answers = sent('pdplanIsAdd');
  for (const line of [offer('1', 'a', '', true), offer('2', 'b', 4, true)])
    window.ScanfResultAddList(...line);
  receive();
  expect(tabs(page)).toEqual([['b'], ['a']]);
  expect(answers).toEqual([true, false]);
});

test('an answer that brings no product leaves the lines as they are', () => {
  const page = open([['1', '0', 'a', '5', '1']]);
  app.sendMessage('pandian_add_row', { header: {}, body: {} });
  receive();
  expect(page.details.cards).toHaveLength(1);
});

test('an edited line comes back into its own row, whatever was tapped while it opened', async () => {
  const page = open([['1', '0', 'a', '5', ''], ['2', '0', 'b', '5', '']]); // prettier-ignore
  vi.spyOn(ui, 'CQVMLPageHandle').mockResolvedValue(true);
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  const opened = page.toEdit(cardOf(page, 'a'), 0);
  await page.toEdit(cardOf(page, 'b'), 1);
  await opened;
  app.sendMessage('refreshListItem', [{ groups: [{ fields: [{ dbname: 'num2', value: '7' }] }] }]);
  receive();
  expect([row(page, 'a').num2, row(page, 'b').num2]).toEqual(['7', '']);

  const takenBack = { num2: '', num3: '-5.00' };
  const fields = Object.entries(takenBack).map(([dbname, value]) => ({ dbname, value }));
  page.takeLine(cardOf(page, 'a'), { groups: [{ fields }] });
  expect([tabs(page), field(page, 'a', 'num3').value]).toEqual([[['a', 'b'], []], '0.00']);
});

test('a product that is scanned while all lines are cleared stays', async () => {
  const page = open([['1', '0', 'a', '5', '']]);
  const answers: ((document: object) => void)[] = [];
  vi.mocked(post).mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  page.billGbtnClick({ dbname: 'ClearAll', title: '清空' });
  const cleared = page.sureDelete();
  window.getResult('690');
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  answers[0]!({ header: {}, body: { callback: { scripttext: 'ui.toast("")' } } });
  await cleared;
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[1]!({ header: {}, body: { callback: { scripttext: scanned() } } });
  await vi.waitFor(() => expect(tabs(page)).toEqual([[], ['b']]));
});

const update = (place: number, value: string, column = 'num1') =>
  `window.ListView.SVR_UpdateCellsValue("detailInfoListView",[${place}],"${column}","${value}",false)`;

test('a choice brings new cells of lines, and further lines', async () => {
  const page = open([['1', '0', 'a', '5', ''], ['2', '0', 'b', '5', '']]); // prettier-ignore
  const choose = async (...scripttext: string[]) => {
    const callback = { scripttext: scripttext.join(';') };
    vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback } });
    await page.listCallback({ src: { dbname: 'keeper', callback: { procname: 'OnKeeper' } } });
  };
  await choose(update(1, '3', 'num2'));
  expect(tabs(page)).toEqual([['a'], ['b']]);
  await choose(update(0, 'c', 'title'), 'Bill.ListViewAddRows()');
  expect(tabs(page)).toEqual([['a', 'c'], ['b']]);
});

test('the books of a line are renewed wherever it stands by then', async () => {
  const rows: Row[] = [['1', '0', 'a', '5', '1'], null as never, ['2', '0', 'b', '5', ''], ['3', '0', 'c', '5', '']]; // prettier-ignore
  const page = open(rows, { more: { '-BookAssistNum': {} } });
  let answer!: (document: object) => void;
  vi.mocked(post).mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const button = { dbname: 'RefreshBookQuantity', title: '账面数量' };
  const refreshed = page.runButton(button);
  await vi.waitFor(() => expect(post).toHaveBeenCalled());
  await page.runButton(button);
  page.details.remove([cardOf(page, 'b')]);
  page.refreshDetailList();
  // The server knows another quantity.
  enter(page, 'a', 'num2', '7');
  const script = [update(0, '6'), update(0, '-5', 'num3'), update(1, '8'), update(2, '(9,5)'), update(2, '3', 'BookAssistNum')]; // prettier-ignore
  answer({ header: {}, body: { callback: { scripttext: script.join(';') } } });
  await refreshed;
  expect([row(page, 'a').num1, row(page, 'a').num3]).toEqual(['6.00', '1.00']);
  expect([row(page, 'c').num1, row(page, 'c').BookAssistNum]).toEqual(['(9,5)', '3']);
});

test('new books change the difference, and whether a batch can be entered', async () => {
  const page = open([['1', '0', 'a', '1000', '1']], { header: { numberbit: undefined } });
  const state = () => [row(page, 'a').num3, field(page, 'a', 'num3').value, field(page, 'a', 'ph').display];
  enter(page, 'a', 'num2', '1000.2');
  expect(state()).toEqual(['0.2', '0.2', 'editable']);
  vi.mocked(post).mockResolvedValue({ header: {}, body: { callback: { scripttext: update(0, '1000.25') } } });
  await page.runButton({ dbname: 'RefreshBookQuantity', title: '账面数量' });
  expect(state()).toEqual(['-0.05', '-0.05', 'readonly']);
});

test('the same while a line is being deleted', async () => {
  const page = open([['1', '0', 'a', '5', '4'], ['2', '0', 'b', '5', '1']]); // prettier-ignore
  const answers: ((document: object) => void)[] = [];
  vi.mocked(post).mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  page.deletePd(cardOf(page, 'b'), 1);
  const deleted = page.sureDelete();
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  const refreshed = page.runButton({ dbname: 'RefreshBookQuantity', title: '账面数量' });
  answers[0]!({ header: {}, body: { callback: {} } });
  await deleted;
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[1]!({ header: {}, body: { callback: { scripttext: update(0, '6') } } });
  await refreshed;
  expect(row(page, 'a').num3).toBe('-2.00');
});

/** What the server answers to the code of a product. */
function scanned(): string {
  const [, , set] = offer('2', 'b', 1);
  return `var __js_v_vr1=${JSON.stringify(set)};;window.ScanfResultAddList("ok","l",__js_v_vr1,"ord","num2",false)`;
}

test('the books are also renewed for a product that was still being scanned', async () => {
  const page = open([['1', '0', 'a', '5', '1']]);
  const script = scanned();
  for (const scripttext of [script, update(1, '8')]) {
    vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback: { scripttext } } });
  }
  window.getResult('690');
  await page.runButton({ dbname: 'RefreshBookQuantity', title: '账面数量' });
  expect([row(page, 'a').num1, row(page, 'b').num1]).toEqual(['5', '8']);
});

test('a line is edited with what was still being scanned for it', async () => {
  const page = open([['2', '0', 'b', '5', '1']]);
  vi.spyOn(ui, 'CQVMLPageHandle').mockResolvedValue(true);
  vi.mocked(post).mockResolvedValue({ header: {}, body: { bill: {} } });
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback: { scripttext: scanned() } } });
  window.getResult('690');
  await page.toEdit(cardOf(page, 'b'), 0);
  expect(valueOf('num2')).toBe('2.00');
});

test('a number that is typed after codes were read stands, and later codes count on top', async () => {
  const page = open([['2', '0', 'b', '5', '1']]);
  const answers: ((document: object) => void)[] = [];
  vi.mocked(post).mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  const scanAndType = async (codes: number, ...typed: string[]) => {
    for (let code = 0; code < codes; code++) window.getResult('690');
    typed.forEach(use(page, 'b'));
    for (let code = 0; code < codes; code++) {
      await vi.waitFor(() => expect(answers).toHaveLength(1));
      answers.pop()!({ header: {}, body: { callback: { scripttext: scanned() } } });
      await new Promise((resolve) => setTimeout(resolve));
      endTyping();
    }
    return row(page, 'b').num2;
  };
  expect(await scanAndType(2, '3', '37')).toBe('37.00');
  expect(await scanAndType(1)).toBe('38.00');
  // A count that is taken back begins with what is scanned.
  expect(await scanAndType(2, '5', '')).toBe('2.00');
});

test('a number that is typed after a code got lost stands when that is sent again', async () => {
  const page = open([['2', '0', 'b', '5', '1']]);
  vi.mocked(post)
    .mockRejectedValueOnce(new Error('no network'))
    .mockResolvedValue({ header: {}, body: { callback: { scripttext: scanned() } } });
  window.getResult('690');
  const again = await vi.waitUntil(() => document.querySelector<HTMLElement>('.missed-again'));
  use(page, 'b')('37');
  again.click();
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(2));
  await completeForm();
  expect(row(page, 'b').num2).toBe('37.00');
  window.getResult('690');
  await completeForm();
  expect(row(page, 'b').num2).toBe('38.00');
});

test('a count that begins anew takes nothing that was scanned before', async () => {
  const page = open([['1', '0', 'a', '5', '1']]);
  let answer!: (document: object) => void;
  vi.mocked(post).mockReturnValue(new Promise((resolve) => (answer = resolve)));
  window.getResult('690');
  await vi.waitFor(() => expect(post).toHaveBeenCalled());
  const choose = vi.fn();
  const switched = page.switchWarehouse(choose);
  expect(document.querySelector('.msg-body')?.textContent).toContain('切换盘点仓库将会清空');
  document.querySelectorAll<HTMLElement>('.msg-btns button')[1]!.click();
  await switched;
  expect([page.details.rows, page.isShowTab, choose.mock.calls.length]).toEqual([[], false, 1]);
  const script = scanned();
  answer({ header: {}, body: { callback: { scripttext: script } } });
  await new Promise((resolve) => setTimeout(resolve));
  expect(page.details.cards).toEqual([]);
  runScript(script);
  expect(tabs(page)).toEqual([[], ['b']]);
});

test('what is scanned for one warehouse is not counted in the next, even if nothing was counted yet', async () => {
  const page = open([]);
  let answer!: (document: object) => void;
  vi.mocked(post).mockReturnValue(new Promise((resolve) => (answer = resolve)));
  window.getResult('690');
  await vi.waitFor(() => expect(post).toHaveBeenCalled());
  page.bill.groups![0]!.fields[1]!.value = '8';
  const script = scanned();
  answer({ header: {}, body: { callback: { scripttext: script } } });
  await new Promise((resolve) => setTimeout(resolve));
  expect(page.details.cards).toEqual([]);
});

test('the products of a warehouse are not offered when another one is to be counted by then', async () => {
  const page = open([['1', '0', 'a', '5', '1']]);
  let answer!: (document: object) => void;
  vi.mocked(post).mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const route = vi.spyOn(ui, 'CQVMLPageHandle').mockResolvedValue(true);
  const added = page.sdAdd();
  const switched = page.switchWarehouse(() => {});
  document.querySelectorAll<HTMLElement>('.msg-btns button')[1]!.click();
  await switched;
  answer({ header: {}, body: {} });
  await added;
  expect([vi.mocked(post).mock.calls.length, route.mock.calls.length]).toEqual([1, 0]);
});

test('a line that joins while the type changes stays, in the columns of the new type', async () => {
  const page = open([]);
  let answer!: (document: object) => void;
  vi.mocked(post).mockReturnValue(new Promise((resolve) => (answer = resolve)));
  Bill.doFieldCallBack('PdStocktakingTypeChangeEvent');
  window.ScanfResultAddList(...offer('1', 'a', 2));
  const { num3: _num3, ...others } = columns;
  const details = { ...detailGroup(others, [], { dbname: 'detailInfoListView' }), title: '盘点明细' };
  const layout = {
    dbname: 'details',
    visible: true,
    fields: [{ dbname: 'detailInfoListView', updated: true }],
  };
  const callback = {
    layouts: [{ dbname: 'base', visible: true }, layout],
    newbill: { groups: [{ dbname: 'base', fields: [] }, details] },
  };
  answer({ header: {}, body: { callback } });
  await vi.waitFor(() => expect(page.details.list!.headers).toHaveLength(7));
  expect([tabs(page), row(page, 'a').num2]).toEqual([[[], ['a']], '2.00']);
});

test('the type stays when the count is to be kept', async () => {
  const page = open([['1', '0', 'a', '5', '']]);
  const sort = page.bill.groups![0]!.fields[0]!;
  sort.value = '2';
  Bill.doFieldCallBack('PdStocktakingTypeChangeEvent');
  document.querySelectorAll<HTMLElement>('.msg-btns button')[0]!.click();
  await vi.waitFor(() => expect(String(sort.value)).toBe('1'));
  expect(tabs(page)).toEqual([['a'], []]);
  expect(post).not.toHaveBeenCalled();
});

test('a line that lacks a batch is brought into view; any text will do for one', async () => {
  const rows: Row[] = [['1', '1', 'a', '5', '1', '', 'A1'], ['2', '1', 'b', '5', '1']]; // prettier-ignore
  const page = open(rows, { more: { ph: { ...editable, title: '批号', notnull: 1 } } });
  await page.runButton({ cmdkey: 'bill.dosave', dbname: 'bill.dosave' });
  expect(notice()).toBe('批号不可为空');
  expect([page.countType, page.shownCard, vi.mocked(post).mock.calls]).toEqual(['1', { position: 1 }, []]);
});

test('a count is saved when every line is counted', async () => {
  const page = open([['1', '0', 'a', '5', '1'], ['2', '0', 'b', '5', '']]); // prettier-ignore
  const save = { cmdkey: 'bill.dosave', dbname: 'bill.dosave' };
  await page.runButton(save);
  expect(notice()).toBe('存在未盘点产品，请全部盘点后结束');
  enter(page, 'b', 'num2', '3');
  vi.mocked(post).mockResolvedValue({ header: {}, body: { callback: { scripttext: 'ui.close()' } } });
  await page.runButton(save);
  expect(lastRequest().cmdkey).toBe('SysBillSave');
});
