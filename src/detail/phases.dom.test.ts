import { expect, test, vi } from 'vitest';
import { lastRequest } from '@/shell/fake-post';
import type { Cell, Field } from '@/shell/page-document';
import { openDetail, posted } from './fake-detail';
import { openDetail as openPage } from './detail';
import { phaseCards } from './phases';

vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));

const names = [
  'Id',
  'ParentID',
  'PhaseName',
  'EstimatedConstruction',
  'EstimatedStartTime',
  'btnCol',
  'more',
];

/** A list of phases; each stands here with its cells. */
const phases = (...rows: Cell[][]): Field => ({
  dbname: 'phases',
  listview: {
    id: 'stages',
    headers: [...names, 'ExecutionProgress', 'MobileButton', 'page'].map((dbname) => ({
      dbname,
      ...(dbname === 'Id' && { mobileui: { linkurl: '@page' } }),
      ...(dbname === 'EstimatedConstruction' && { unit: '天' }),
    })),
    vheaders: [names.concat('ExecutionProgress').map((text, colindex) => ({ text, colindex }))],
    rows,
  },
});

const short = (field: Field) =>
  phaseCards(field).map(({ header, childLevel }) => [
    header.title,
    childLevel.map(({ header: { level, title } }) => `${level} ${title}`),
  ]);

test('phases stand below the one that they belong to, with their numbers', () => {
  openDetail({});
  const tree = [
    [1, 0, 'A'],
    [2, 1, 'B'],
    [3, 1, 'C'],
    [4, 3, 'D'],
    [5, 0, 'E'],
    [6, 5, 'F'],
    [7, 99, 'G'],
  ];
  expect(short(phases(...tree))).toEqual([
    ['A', ['1 B', '2 C', '2-1 D']],
    ['E', ['1 F']],
  ]);
  const texts = tree.map(([id, parent, name]) => [id!, String(parent), name!]);
  expect(short(phases(...texts))[1]).toEqual(['E', ['undefined F']]);
  expect(short(phases([0, 0, 'A'], [1, 1, 'B']))).toEqual([['A', []]]);
  expect([phaseCards({}), phaseCards({ listview: { headers: [], rows: [[1]] } })]).toEqual([[], []]);
});

test('a phase shows its duration where the work is done, its progress, its link and its buttons', () => {
  openDetail({}, { virpath: '../../' });
  const name = `<a onclick='app.OpenUrl("../../../SYSN/view/a.ashx?ord=1","x")'>地基</a>`;
  const [top] = phaseCards(
    phases(
      [1, 0, name, 3, '5月', '', '', '120% <i>提前</i>', '[启动]', 'a.ashx'],
      [2, 1, '验收', 2, '6月', 1, '', '进行中', '[启动,x][终止]', '../b.ashx'],
    ),
  );
  expect(top).toMatchObject({
    header: { title: '地基', url: 'http://erp/SYSN/view/a.ashx?ord=1' },
    content: [{ type: 'progress', progress: 100, progressText: 120, text: ' <i>提前</i>' }],
    statusButtons: { buttons: [] },
    cardClickEvent: { url: '../../a.ashx' },
  });
  const [below] = top!.childLevel;
  expect(below!.content.map(({ text, progress }) => progress ?? text)).toEqual(['2 天', '6月', 0]);
  expect(below!.statusButtons.buttons.map(({ commitText }) => commitText)).toEqual(['启动', '终止']);
  expect(below!.cardClickEvent.url).toBe('../b.ashx');
});

test('a phase button is posted with its row, and again with either answer to the question of the server', async () => {
  openPage();
  clearInterval(app.MessagePoll.TimerHank);
  const field = phases([7, 0, 'A', '', '', 1, '', '', '[启动]']);
  const { page } = openDetail({ groups: [{ dbname: 'projectStage', fields: [field] }] });
  const creatDialog = vi.fn();
  page.$refs.dialog = { creatDialog };
  ui.CQVMLPageHandle = vi.fn();
  const [button] = page.dealPhase(field)[0]!.statusButtons.buttons;
  const question = `<ajaxscript>var breakcallbacksign='s1';var r=(window.confirm("启动?")?1:0);</ajaxscript>`;
  for (const value of ['1', '0']) {
    posted.mockResolvedValueOnce(question);
    await page.toOtherPage(button!);
    expect(creatDialog.mock.lastCall![0].title).toBe('启动?');
    posted.mockRejectedValueOnce(new Error());
    await (value === '1' ? page.sure() : page.cancel());
    const { pairs } = lastRequest();
    expect([pairs[2]![1], pairs[4]]).toEqual(['stages', ['keyfieldvalue', 7]]);
    expect(pairs.at(-1)).toEqual(['sysbreakscriptitem_s1', value]);
    await vi.waitFor(() => expect(window.buttonConfirmData).toBeUndefined());
  }

  const scripttext = `var __js_v_vr1="../../..//sysn/a.ashx?ord=1";;app.OpenUrl(__js_v_vr1)`;
  const answer = { header: {}, body: { bill: {} } };
  posted
    .mockResolvedValueOnce({ header: {}, body: { callback: { scripttext } } })
    .mockResolvedValueOnce(answer);
  await page.toOtherPage(button!);
  await vi.waitFor(() =>
    expect(ui.CQVMLPageHandle).toHaveBeenCalledWith(answer, 'http://erp/sysn/a.ashx?ord=1'),
  );
});
