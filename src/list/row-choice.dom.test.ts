import { flushPromises } from '@vue/test-utils';
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { line, title } from '@/cards/card-steps';
import { listHooks, listScript } from '@/cards/list-script';
import { type PickedRow, takenOf } from '@/fields/picker-answers';
import { listOf, openList, posted, titles } from './fake-list';
import { RowChoice } from './row-choice';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

/** Each picker closes after its answer, and takes no further tap for a while. */
let now = Date.now();

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: (now += 100_000) });
  posted.mockReset();
  listScript({ cards: [[{ column: 'title' }, title], [{}, line]] }); // prettier-ignore
});
afterEach(() => void delete listHooks().dealPageData);
afterAll(() => void vi.useRealTimers());

const columns = [{ dbname: 'title', title: '主题' }, { dbname: 'ID' }];
const page = { pageindex: 1, pagecount: 2, recordcount: 4 };
const rows = (...names: string[]) => listOf(names.map((name) => [name, `${name}1`]), columns, { page }); // prettier-ignore

async function open(more = {}) {
  const options = { page: new RowChoice(), url: 'http://erp/list.ashx?cbName=answer', more };
  const list = openList(rows('a', 'b'), options);
  await flushPromises();
  return list;
}
const ticked = ({ list }: RowChoice) => list.map(({ checked }) => Boolean(checked));

/** The rows of an answer, and whether it closed the page. */
const answerOf = (effects: unknown[][]) => {
  const [[, name, answer], ...others] = effects as [
    [string, string, { cbModel: string; cbList: { row: unknown[] }[] }],
  ];
  return [name, answer.cbModel, answer.cbList.map(({ row }) => row.join()), others];
};

test('ticked rows are answered in the order of the list, also when more have come', async () => {
  const { page, effects } = await open();
  page.liClick(page.list[1]!);
  posted.mockResolvedValueOnce(rows('c', 'd'));
  await page.pullDown();
  page.liClick(page.list[3]!);
  page.liClick(page.list[0]!);
  page.liClick(page.list[3]!);
  expect([titles(page), ticked(page)]).toEqual([
    ['a', 'b', 'c', 'd'],
    [true, true, false, false],
  ]);
  page.save();
  expect(answerOf(effects())).toEqual(['answer', 'listMultiCb', ['a,a1', 'b,b1'], [['close']]]);
});

test('what the field holds comes ticked, and a search loses none of it', async () => {
  const { page, effects } = await open({ defaultVal: 'b1,x1', defaultText: 'b,x' });
  expect(ticked(page)).toEqual([false, true]);
  posted.mockResolvedValueOnce(rows('c'));
  await page.search('c');
  page.liClick(page.list[0]!);
  page.save();
  expect(answerOf(effects())).toEqual(['answer', 'listMultiCb', ['c,c1', 'b,b1', 'x1,x'], [['close']]]);
});

test.each([
  ['nothing', 'x1', '螺栓,M8', '螺栓,M8'],
  ['a', 'x1,y1', '螺栓,M8,垫圈', 'a,螺栓,M8,垫圈'],
  ['b', 'x1,b1', '螺栓,M8,b', '螺栓,M8'],
])('names with commas stay when somebody taps %s', async (tapped, defaultVal, defaultText, text) => {
  const { page, effects } = await open({ defaultVal, defaultText });
  for (const card of page.list) if (card.sourceData.row!.includes(tapped)) page.liClick(card);
  page.save();
  const [[, , { cbList }]] = effects() as [[string, string, { cbList: PickedRow[] }]];
  expect(takenOf(cbList).text).toBe(text);
});

test('the field is told when the user has taken its choice back', async () => {
  const { page, effects } = await open({ defaultVal: 'b1' });
  page.liClick(page.list[1]!);
  page.save();
  expect(effects()[0]).toEqual([
    'message',
    'answer',
    { cbModel: 'listMultiCb', cbList: [], isCleared: true },
  ]);
});

test('nothing ticked is an empty answer; its status words differ from those of other lists', async () => {
  const { page, effects } = await open();
  expect(['不合格', '延期', '合格', '审批中', '不限', '其他'].map((word) => page.testStatus(word))).toEqual([
    'failed',
    'failed',
    'success',
    'ing',
    'noneed',
    '',
  ]);
  page.save();
  expect(answerOf(effects())).toEqual(['answer', 'listMultiCb', [], [['close']]]);
});
