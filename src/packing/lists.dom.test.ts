/*
 * Checks the cards that the two package lists make of one and the same row. Each case loads the
 * script of its list first, because its rules must be known before the list opens, and then reads
 * the titles, links, states and buttons of the card.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openList, posted, rowOf } from '@/list/fake-list';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset());

/**
 * Columns 8 and 9 hold the rights that c8 and c9 name: the first for the link of the bill, the
 * second for that of the package.
 */
const row = (right: string | number, buttons: string) =>
  rowOf({
    0: ['包装码', 'BZ1', { mobileui: { linkurl: 'pack?id={@c0}', linkpower: 'c9' } }],
    1: ['单位', '箱'],
    3: ['状态', '待打包|未打印'],
    4: ['单据', 'RK1', { mobileui: { linkurl: 'bill?id={@c4}', linkpower: 'c8' } }],
    5: ['操作', buttons],
    8: ['', right],
    9: ['', '0'],
  });

test.each(['in', 'out'])('packages that go %s have their states, links and buttons', async (way) => {
  if (way === 'in') await import('./scripts/view/stock/pages/inpackmanage/packlist');
  else await import('./scripts/view/stock/pages/outpackmanage/packlist');
  // The text '0' leaves the bill its link, unlike the number 0 in the second answer.
  const { page } = openList(row('0', '[{"text":"打包","url":"a.ashx"}]'));
  await vi.waitFor(() => expect(page.list).toHaveLength(1));
  const [card] = page.list;
  const linked = { caption: '单据', text: 'RK1', url: 'bill?id=RK1', type: 'html' };
  expect(card).toMatchObject({
    headers: [{ text: 'BZ1' }, { text: '箱' }],
    sourceData: { url: 'pack?id=BZ1', hasPower: '0' },
  });
  expect(card!.fields).toContainEqual(linked);
  // Coming in, column 5 is the state, so column 3 stays an ordinary line; going out, column 3
  // gives two states and column 5 the buttons.
  expect([card!.status.length, card!.fields[0]!.caption, card!.buttons]).toEqual(
    way === 'in' ? [1, '状态', []] : [2, '单据', [{ caption: '操作', text: '打包', url: 'a.ashx' }]],
  );

  // Only a column that denies it takes the link away, and what can't be read holds no buttons.
  posted.mockResolvedValue(row(0, '无'));
  await page.pullUp();
  expect(page.list[0]!.fields).toContainEqual({ caption: '单据', text: 'RK1' });
  expect(page.list[0]!.buttons).toEqual([]);
});
