import { beforeEach, expect, test, vi } from 'vitest';
import { EditorPage } from './editor-page';
import { detailGroup, openEditor } from './fake-editor';

beforeEach(() => vi.unstubAllGlobals());

const columns = { id: {}, num1: {}, '-@allselectcol': {} };
const rows = () => ['a', 'b', 'c'].map((id, place) => [id, place + 1, 0]);

/** The ticked rows are what is saved. */
class Choice extends EditorPage {
  override get tickedList() {
    return 'kuoutlist';
  }
}

function open(page = new EditorPage()) {
  openEditor(
    { groups: [detailGroup(columns, rows(), { dbname: 'kuoutlist' })] },
    {
      page,
      script: () =>
        (window.loadScript = () => (window.newApp!.bottomTools = { info: { nums: '' }, btns: [] })),
    },
  );
  page.isEditModel = true;
  const state = () => ({
    ticked: page.selectDi,
    all: page.allPdCheck,
    cards: page.detailList.map(({ isChecked = false }) => isChecked),
    inRows: page.lvwData.listview!.rows.map((row) => row[2]),
    nums: page.bottomTools.info.nums,
  });
  return { page, state };
}

test('ticks show on the cards, in the totals, and where the server reads them, in the rows', () => {
  const { page, state } = open(new Choice());
  page.changeSelDi(2);
  page.changeSelDi(0);
  expect(state()).toEqual({
    ticked: [2, 0],
    all: false,
    cards: [true, false, true],
    inRows: [1, 0, 1],
    nums: '4.00',
  });
  page.changeSelDi(1);
  expect(page.allPdCheck).toBe(true);
  page.checkAllPd(false);
  expect(state()).toEqual({
    ticked: [],
    all: false,
    cards: [false, false, false],
    inRows: [0, 0, 0],
    nums: '0.00',
  });
});

test('a tick stays with its row when the list comes anew', () => {
  const { page, state } = open();
  page.checkAllPd(true);
  page.changeSelDi(0);
  const [, b, c] = rows();
  window.dealListview!(page, [detailGroup(columns, [c!, ['new', 9, 0], b!])]);
  expect(state()).toMatchObject({
    ticked: [2, 0],
    cards: [true, false, true],
    nums: '5.00',
    inRows: [0, 0, 0],
  });
});

test('a tick reaches its own row where the server leaves gaps, and when the form has other groups since', () => {
  const [a, b, c] = rows();
  const list = detailGroup(columns, [a!, null as never, b!, [...c!.slice(0, 2), 1]], { dbname: 'kuoutlist' });
  const page = openEditor({ groups: [{ dbname: 'first', fields: [] }, list] }, { page: new Choice() });
  expect(page.selectDi).toEqual([2]);
  expect(page.getDeleteParamsSelect()).toMatchObject({ keyfieldvalue: 'c' });
  page.changeSelDi(1);
  const ticks = () => page.lvwData.listview!.rows.map((row) => row && row[2]);
  expect(ticks()).toEqual([0, null, 1, 1]);
  page.bill.groups = page.bill.groups!.slice(1);
  page.changeSelDi(2);
  expect(ticks()).toEqual([0, null, 1, 0]);
});
