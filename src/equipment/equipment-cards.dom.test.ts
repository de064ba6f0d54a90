/*
 * Feeds one made-up row to the card makers of equipment-cards.ts and compares where its columns
 * end up: as title, status, line or button. The row has two status captions, in places 4 and 5,
 * and two extBtn columns, in 8 and 9, so a rule bound to a place gives another result than one
 * that goes by caption or name. The later tests cover the link of a card, answers without rows,
 * and a scan that replaces the search.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { MakeCards } from '@/cards/list-script';
import { listOf, openList, pageOf, posted, receive, rowOf, summary } from '@/list/fake-list';
import { lastRequest, valueOf } from '@/shell/fake-post';
import {
  andonCards,
  inspectionCards,
  machineCards,
  maintenanceCards,
  planCards,
  recordCards,
  repairCards,
  reportedCards,
} from './equipment-cards';
import { machineList } from './equipment-list';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => void posted.mockReset());

const buttons = JSON.stringify([{ text: '处理', url: 'handle?id=1' }]);

/** One row, with a status and buttons in several places. */
const row = () =>
  rowOf({
    0: ['设备', '<b>车床</b>', { mobileui: { linkurl: 'a?x={@c0}&y={@c0}', linkpower: 'c1' } }],
    1: ['编号', '0'],
    4: ['维修状态', '待维修|已完成'],
    5: ['审批状态', '未通过|合格'],
    8: ['extBtn', buttons],
    9: ['extBtn', buttons],
  });

async function cardFor(makeCards: MakeCards, url?: string) {
  const { page } = openList(pageOf(1), { url });
  // The page loads a list of its own first; cards made before that is done could be overwritten by
  // it.
  await vi.waitFor(() => expect(page.loadState).toBe('there'));
  await makeCards(row(), page);
  // Lines are keyed by caption, so two extBtn lines show up as one key.
  const { titles, status, lines, buttons } = summary(page.list[0]!);
  return [titles.length, status.map((word) => word.split(' ')[0]), Object.keys(lines), buttons.length];
}

// Expected are the number of titles, the status words, the captions of the lines and the number of
// buttons. For machines the buttons are bound to place 9, so the extBtn in 8 falls through to the
// last rule and becomes a line. Where the titles take two columns, 编号 is one of them and is
// missing from the lines.
test.each([
  ['andon calls', andonCards, [1, ['待维修', '已完成', '未通过'], ['编号'], 2]],
  ['machines', machineCards, [1, ['待维修', '已完成', '未通过'], ['编号', 'extBtn'], 1]],
  ['records', recordCards, [1, [], ['编号', '维修状态', '审批状态', 'extBtn'], 0]],
  ['plans', planCards, [1, ['未通过', '合格'], ['编号', '维修状态', 'extBtn'], 0]],
  ['inspections', inspectionCards, [2, ['待维修', '已完成', '未通过'], ['extBtn'], 1]],
  ['maintenance', maintenanceCards, [2, ['未通过', '合格'], ['extBtn'], 1]],
  ['repairs', repairCards, [2, ['待维修', '已完成', '未通过'], [], 2]],
])('the columns of %s have their places', async (_, cards, expected) => {
  expect(await cardFor(cards)).toEqual(expected);
});

test('where machines are there to choose from, most lists have no buttons', async () => {
  const url = 'http://erp/extrasys/mesb/appRepair/list?isProcessChoose=1';
  // The address has isProcessChoose, so the rule that hides extBtn comes before plainButtons;
  // reportedCards is built without that rule and keeps both.
  expect((await cardFor(repairCards, url))[3]).toBe(0);
  expect((await cardFor(reportedCards, url))[3]).toBe(2);
});

test('a card opens its row where the user may; an answer without rows leaves none', async () => {
  const { page } = openList(pageOf(1));
  await vi.waitFor(() => expect(page.list).toHaveLength(2));
  await repairCards(row(), page);
  const [{ headers, sourceData }] = page.list as [(typeof page.list)[0]];
  // The power is '0' because linkpower names c1, the column with that text.
  expect([headers[0]!.text, sourceData.hasPower]).toEqual(['车床', '0']);
  expect(sourceData.url?.match(/车床/g)).toHaveLength(2);
  for (const rows of [undefined, null]) {
    // Cards are made first in each round, so the empty list below comes from the answer without
    // rows and not from the round before.
    await repairCards(row(), page);
    await repairCards({ ...listOf([]), rows } as never, page);
    expect(page.list).toEqual([]);
  }
});

test('a scanned machine takes the place of the keyword', async () => {
  const { page } = openList(pageOf(1));
  machineList(repairCards, 'appRepair/listScan');
  await vi.waitFor(() => expect(page.loadState).toBe('there'));
  page.setSearchKey((page.searchData.val = 'oil'));
  // The search fails at first; pulling down has to repeat it with machine 7 and still without the
  // keyword.
  posted.mockRejectedValueOnce(new Error('lost'));
  receive('mes', 'search("7")');
  // Until its rows are there, the list has none that others could go behind.
  await vi.waitFor(() => expect(page.loadState).toBe('failed'));
  posted.mockResolvedValueOnce(pageOf(1, 1, 1));
  void page.pullDown();
  expect(valueOf('__SearchDatas')).toBe('[{"n":"equipmentId","t":"text","v":"7"}]');
  expect(JSON.parse(String(valueOf('__UrlAttributes')))).toMatchObject([{ n: 'SearchMode', v: '1' }]);
  expect(Object.values(lastRequest().values)).not.toContain('oil');
  await vi.waitFor(() => expect([page.list.length, page.searchData.val]).toEqual([1, '']));
  expect(page.filterNotes).toEqual([{ title: '扫码', text: '7' }]);
  // With no condition for equipmentId the note shows the bare code. Once there is one, its title
  // and the name of the option are used; the number 7 there matches the scanned text '7'.
  const source = { options: [{ n: '车床', v: 7 }] };
  page.sortData.condition = [{ dbname: 'equipmentId', title: '设备', uitype: 'checkboxs', source }];
  expect(page.filterNotes).toEqual([{ title: '设备', text: '车床' }]);
});
