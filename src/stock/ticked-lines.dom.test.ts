import { flushPromises } from '@vue/test-utils';
import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import { completeForm } from '@/document/form-changes';
import type { EditorPage } from '@/editor/editor-page';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { noteValues } from '@/fields/former-values';
import { QuantityControl } from '@/fields/quantity-control';
import type { BottomButton } from '@/frame/bottom-bar';
import type { Cell, ColumnHeader, PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { tickedLines } from './ticked-lines';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const save = { cansave: 1 } as const;
const columns: Record<string, ColumnHeader> = {
  '-key': save,
  title: {},
  num1: { ...save, display: 'editable' },
  '-ProductAttr1': {},
  colour: {
    ...save,
    display: 'editable',
    dynattributes: [{ n: 'display', v: "@ProductAttr1==1?'editable':'none'" }],
  },
};
const row = (key: number, quantity: number, hasColour = 1): Cell[] => [
  key,
  `产品${key}`,
  quantity,
  hasColour,
  'r',
];

let page: EditorPage;

function lines(rows: Cell[][], key = 'key') {
  const group = detailGroup(columns, rows, { dbname: 'kuinlist' });
  group.fields[0]!.listview!.ui = { mobileaddlinkkey: key };
  return group;
}

function open(rows: Cell[][], title = '入库', key?: string): void {
  page = openEditor(
    { caption: title, ui: { title }, groups: [lines(rows, key)] },
    { url: 'http://erp/sysn/view/store/kuin/MobileKuin.ashx', script: () => privateScript(tickedLines()) },
  );
}

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
});

const text = () => (Bill.NetVerGetBillCBParams().get('kuinlist') as string).split(/[^ -~]+/).join(' ');
const bar = () => [page.bottomTools.info.nums, (page.bottomTools.btns[0] as BottomButton | undefined)?.text];

/** The server sends other lines, as after a line was edited. */
async function refresh(rows: Cell[][], key?: string): Promise<void> {
  const answer: PageDocument = {
    header: {},
    body: { callback: { newbill: { groups: [lines(rows, key)] } } },
  };
  vi.mocked(post).mockResolvedValueOnce(answer);
  app.sendMessage('kuinbill');
  app.MessagePoll.TryRecSystemMessage();
  await vi.waitFor(() => expect(page.detailList).toHaveLength(rows.length));
  await flushPromises();
}

test('only ticked lines are counted and posted, with what was entered on them', async () => {
  open([row(1, 1.5), row(2, 2), row(3, 4)]);
  expect([text(), bar()]).toEqual(['key num1 colour', ['0.00', '申请入库(0)']]);
  page.changeSelDi(2);
  page.changeSelDi(0);
  page.detailList[0]!.details[0]!.value = '';
  expect([text(), bar()]).toEqual(['key num1 colour 1 1.5 3 4 r', ['5.50', '申请入库(2)']]);
  page.checkAllPd(true);
  expect([page.bottomTools.isEdit?.isAllSelect, bar()]).toEqual([true, ['7.50', '申请入库(3)']]);
});

test('ticks stay with their lines; without a number of theirs, as long as there are as many', async () => {
  open([row(1, 1), row(2, 2), row(3, 3)]);
  page.changeSelDi(1);
  await refresh([row(9, 9), row(2, 2)]);
  expect([page.selectDi, page.detailList.map(({ isChecked }) => isChecked)]).toEqual([[1], [false, true]]);

  open([row(1, 1), row(2, 2)], '入库', '');
  page.changeSelDi(1);
  await refresh([row(1, 1), row(2, 5)], '');
  expect(page.selectDi).toEqual([1]);
  await refresh([row(1, 1), row(2, 5), row(3, 1)], '');
  expect([page.selectDi, page.detailList.some(({ isChecked }) => isChecked)]).toEqual([[], false]);
});

test('a column that has no sense for one product stays on the cards of the others', () => {
  open([row(1, 1), row(2, 2, 0)]);
  const shown = page.detailList.map(
    ({ details }) => details.filter(({ visible }) => visible !== false).length,
  );
  expect(shown).toEqual([1, 0]);
});

test('whoever approves the stock-in chooses nothing', () => {
  open([row(1, 1)], '入库审批');
  expect([page.isEditModel, page.bottomTools.btns]).toEqual([false, []]);
});

/** The server answers a code with these lines. */
const brings = (...rows: Cell[][]) =>
  vi.mocked(post).mockResolvedValueOnce({
    header: {},
    body: { callback: { newbill: { groups: [lines(rows)] } } },
  } satisfies PageDocument);

const loseAnswer = () => vi.mocked(post).mockRejectedValueOnce(new AxiosError('The network is gone'));

function apply(code: string): void {
  app.sendMessage('kuinApply', code);
  app.MessagePoll.TryRecSystemMessage();
}

test.each([[[row(1, 1)]], [null as never]])(
  'a code from the page over the camera brings its product',
  async (rows) => {
    open(rows);
    brings(row(1, 1), row(2, 1));
    apply('690');
    await vi.waitFor(() => expect(page.detailList).toHaveLength(2));
    expect(vi.mocked(post).mock.lastCall![0]).toBe('http://erp/SYSN/json/store/kuin/add.ashx');
  },
);

test('a code whose answer was lost counts once; one that never arrived holds back the save', async () => {
  open([row(1, 1)]);
  loseAnswer();
  apply('690');
  brings(row(1, 1), row(2, 1));
  expect(await completeForm()).toBe(true);
  expect(page.detailList).toHaveLength(2);
  loseAnswer();
  apply('691');
  brings(row(1, 1), row(2, 1));
  expect(await completeForm()).toBe(false);
  // Lines that come from elsewhere don't let it go.
  await refresh([row(1, 1), row(2, 1)]);
  expect(await completeForm()).toBe(false);
});

const rowsWith = (quantities: number[]) => quantities.map((quantity, place) => row(place + 1, quantity));
const quantities = () => page.detailList.map(({ infos }) => Number(infos.pNum.value));

function type(index: number, quantity: string): void {
  const control = new QuantityControl(page.detailList[index]!.infos.pNum, { index });
  control.take(quantity);
  control.format();
}

async function scan(answer: number[]): Promise<number[]> {
  brings(...rowsWith(answer));
  apply('690');
  await completeForm();
  return quantities();
}

async function choose(answer: number[]): Promise<number[]> {
  brings(...rowsWith(answer));
  await page.listCallback({ dbname: 'kind', callback: [{ procname: 'KindChange' }] });
  return quantities();
}

test.each([
  { start: 'what it was told', choice: [3, 12, 100], scans: [[3, 13, 100], [3, 48, 100]], edit: [20, 48, 100] }, // prettier-ignore
  { start: 'its own record', choice: [45, 45, 100], scans: [[45, 46, 100], [45, 47, 100]], edit: [20, 47, 100] }, // prettier-ignore
])('what was typed stands, and pieces count on top, when the server counts from $start', async (answers) => {
  open(rowsWith([45, 45, 100]));
  await flushPromises();
  for (const place of [0, 1]) page.changeSelDi(place);
  ['3', '12', '7'].forEach((quantity, place) => type(place, quantity));
  expect(await choose(answers.choice)).toEqual([3, 12, 7]);
  // The first code of a device brings no piece.
  expect(await scan(answers.choice)).toEqual([3, 12, 7]);
  expect(await scan(answers.scans[0]!)).toEqual([3, 13, 7]);
  // One more than the server may have.
  type(1, '47');
  expect(await scan(answers.scans[1]!)).toEqual([3, 48, 7]);
  // Edited on a page of its own.
  page.noteOpened(0);
  await refresh(rowsWith(answers.edit));
  expect(quantities()).toEqual([20, 48, 7]);
});

test('a number that was typed one higher and taken by the server isn’t raised by a code without a piece', async () => {
  open(rowsWith([45]));
  await flushPromises();
  page.changeSelDi(0);
  type(0, '46');
  expect([await choose([46]), await scan([46])]).toEqual([[46], [46]]);
});

test('what was typed stands when a choice brings the piece of a code before the code is answered', async () => {
  open(rowsWith([45, 100]));
  await flushPromises();
  page.changeSelDi(1);
  type(1, '44');
  let answer!: (document: PageDocument) => void;
  vi.mocked(post).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  apply('690');
  await vi.waitFor(() => expect(post).toHaveBeenCalledOnce());
  expect(await choose([46, 100])).toEqual([46, 44]);
  answer({ header: {}, body: { callback: { newbill: { groups: [lines(rowsWith([46, 100]))] } } } });
  await completeForm();
  expect(quantities()).toEqual([46, 44]);
});

async function scanWarehouse(): Promise<void> {
  const LoadBillScanfBox = vi.fn();
  vi.stubGlobal('LoadBillScanfBox', LoadBillScanfBox);
  const scripttext = 'app.sendMessage("returnCkData",{"id":2,"ckName":"二号仓"})';
  vi.mocked(post).mockResolvedValue({ header: {}, body: { callback: { scripttext } } });
  window.getIntoCkScanfPage!({ datas: {}, scanEvent: 'scanned' }, '1');
  await vi.waitFor(() => expect(LoadBillScanfBox).toHaveBeenCalledOnce());
  LoadBillScanfBox.mock.lastCall![1]('CK2');
  await completeForm();
}

const warehouse = () => page.bill.groups![0]!.fields[0]!;
const event = { dbname: 'ck', callback: [{ procname: 'WarehouseChange' }] };

/** The user picks a warehouse. */
function pick(value: string, tell: 'listCallback' | 'applyCallback') {
  noteValues(warehouse());
  warehouse().value = value;
  return page[tell]({ ...event });
}

test.each([
  ['in its field', () => pick('2', 'listCallback'), '1 3.00 2 7.00 '],
  ['with its picker', () => pick('2', 'applyCallback'), '1 3.00 2 7.00 '],
  ['by its code', scanWarehouse, '1 3.00 2 7.00 '],
  ['once more', () => pick('1', 'applyCallback'), '1 3.00 31 2 7.00 12'],
])(
  'a warehouse that is chosen %s leaves what was typed, but no location of another one',
  async (_, choose, posted) => {
    const base = { dbname: 'base', fields: [{ dbname: 'ck', value: '1' }] };
    const { num1 = {} } = columns;
    const shown = { '-key': save, num1, WareHousePositionID: num1 };
    const made = () => detailGroup(shown, [[1, 45, ''], [2, 5, '12']], { dbname: 'kuinlist' }); // prettier-ignore
    page = openEditor({ groups: [base, made()] }, { script: () => privateScript(tickedLines()) });
    await flushPromises();
    ['3', '7'].forEach((quantity, place) => type(place, quantity));
    page.detailList[0]!.details[0]!.value = '31';
    const answer = { header: {}, body: { callback: { newbill: { groups: [made()] } } } };
    vi.mocked(post).mockResolvedValueOnce(answer);
    await choose();
    page.checkAllPd(true);
    expect(quantities()).toEqual([3, 7]);
    expect(text()).toBe(`key num1 WareHousePositionID ${posted}`);
  },
);
