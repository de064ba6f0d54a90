import { flushPromises } from '@vue/test-utils';
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { listOf, openList, posted, receive } from '@/list/fake-list';
import { valueOf } from '@/shell/fake-post';
import { locationOf } from './location-cards';
import { LocationPicker } from './location-picker';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

/** Each picker closes after its answer, and takes no further tap for a while. */
let now = Date.now();

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: (now += 100_000) });
  posted.mockReset();
});
afterAll(() => void vi.useRealTimers());

const columns = [{ dbname: 'name', title: '库位名称' }, { dbname: 's', title: '状态' }, { dbname: 'c', title: '是否选中' }, { dbname: 'id' }]; // prettier-ignore
const places = (...names: string[]) => listOf(names.map((name, place) => [name, String(place), place, name]), columns); // prettier-ignore

async function open() {
  const url = 'http://erp/Choose.ashx?ConstructionStatus=2%2C3&cbName=answer';
  const picker = openList(places('A1', 'A2'), { page: new LocationPicker(), url });
  await flushPromises();
  return picker;
}
test('a location tells its room, and whether the field holds it', async () => {
  const { page, effects } = await open();
  expect(page.list.map(locationOf)).toEqual([
    { name: 'A1', status: '0', checked: false },
    { name: 'A2', status: '1', checked: true },
  ]);
  expect(valueOf('__SearchDatas')).toContain('{"n":"ConstructionStatus","t":"selectvalue","v":"2%2C3"}');
  await page.liClick(page.list[1]!);
  expect(effects()).toMatchObject([['message', 'answer', { cbModel: 'listCb', sourceData: { row: ['A2', '1', 1, 'A2'] } }], ['close']]); // prettier-ignore
});

test('a label that is scanned chooses its location; one that nothing carries is told', async () => {
  const { page, effects } = await open();
  posted.mockResolvedValueOnce(places());
  page.take('X');
  await flushPromises();
  expect([effects(), valueOf('searchKey')]).toEqual([[['toast', '无法识别，请核查！']], 'X']);
  posted.mockResolvedValueOnce(places('A3'));
  page.take('A3');
  await flushPromises();
  expect(effects()).toMatchObject([['message', 'answer', { cbModel: 'listCb' }], ['close']]);
});

test('a typed keyword, or a list pulled down later, never chooses by itself', async () => {
  const { page, effects } = await open();
  posted.mockResolvedValueOnce(places('A1', 'A2')).mockResolvedValue(places('A1'));
  await page.search('A');
  await page.pullUp();
  receive(page.searchEventName, { keywords: 'A1' });
  await flushPromises();
  expect([effects(), page.list.length]).toEqual([[], 1]);
});

test('what the last code should have found is not taken from an earlier list', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const { page, effects } = await open();
  posted.mockResolvedValueOnce(places('A1'));
  receive(page.searchEventName, { keywords: 'A1' });
  await flushPromises();
  posted.mockResolvedValueOnce(places('A2')).mockRejectedValueOnce(new Error('no connection'));
  for (const code of ['A2', 'A3']) page.take(code);
  await flushPromises();
  expect(effects()).toEqual([]);
  posted.mockResolvedValueOnce(places('A3'));
  await page.pullDown();
  expect(effects()).toMatchObject([
    ['message', 'answer', { cbModel: 'listCb', sourceData: { row: ['A3', '0', 0, 'A3'] } }],
    ['close'],
  ]);
});
