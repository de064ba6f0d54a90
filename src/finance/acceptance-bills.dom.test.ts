/*
 * Runs the acceptance bill list with its script against a mocked post. Bills come in as rows and
 * become cards, ticks on the cards give the count and the sum, and selectOk posts the ticked ids.
 * The answer is a server script that calls BABalance, which hands the result to the form and
 * closes the page.
 */
import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { listScript } from '@/cards/list-script';
import { type FakeList, openList, posted, rowsOf } from '@/list/fake-list';
import { lastRequest } from '@/shell/fake-post';
import { runServerScript } from '@/shell/server-script';
import { AcceptancePicker } from './acceptance-picker';
import { acceptanceBills } from './acceptance-script';

// Only post is replaced; the rest of the module stays real.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
// Vitest runs a function returned from beforeEach as clean-up, and mockReset returns the mock, so
// void keeps it back.
beforeEach(() => void posted.mockReset());

const path = 'SYSN/uview/List.ashx?Company=1&id=';
const link = `<p><a onclick="app.OpenUrl('Bill.ashx?a=1',2)">PB-<b>2</b></a></p>`;

/** Bills of these amounts, numbered from 1. */
const bills = (amounts: (number | string)[], first = 1) =>
  rowsOf(
    amounts.map((amount, place) => ({
      code: ['票据包号', place ? `PB-${place + first}` : link],
      ID: first + place,
      extBtn: `../../${path}${first + place}&__msgid=choose`,
      money: ['收票金额', amount, { fronttext: '@sign' }],
      count: ['张数', 0],
      sign: '￥',
    })),
  );

async function open(rows: ReturnType<typeof bills>): Promise<FakeList<AcceptancePicker>> {
  listScript(acceptanceBills);
  const list = openList(rows, { page: new AcceptancePicker(), header: { moneybit: 2 } });
  await flushPromises();
  return list;
}

/**
 * The sum is the number 0 while nothing is ticked and a string with decimals otherwise.
 */
const state = ({ selectNum, totalMoney }: AcceptancePicker) => [selectNum, totalMoney];

test('a bill shows its package, which can be opened, and its amount behind the currency', async () => {
  const { page } = await open(bills([1200, '面议']));
  const [card, other] = page.list;
  expect(card).toMatchObject({
    headers: [{ text: 'PB-2', url: expect.stringMatching(/Bill\.ashx\?a=1$/) }],
    fields: [{ text: '1200.00', fronttext: '￥' }, { text: '0' }],
  });
  // Text that is no number stays as written instead of being formatted.
  expect(other).toMatchObject({ headers: [{ text: 'PB-2' }], fields: [{ text: '面议' }, {}] });
});

test('ticked bills are added up to the cent; a further page keeps them, a new list does not', async () => {
  // Plain addition of 0.1 and 0.2 gives 0.30000000000000004, so these amounts show whether the sum
  // is exact.
  const { page } = await open(bills([0.1, 0.2, 50.5]));
  page.liClick(page.list[0]!);
  page.liClick(page.list[1]!);
  expect(state(page)).toEqual([2, '0.30']);
  posted.mockResolvedValueOnce(bills([7], 4));
  await page.pullDown();
  expect([page.list.length, ...state(page)]).toEqual([4, 2, '0.30']);
  // The first call ticks all four, 0.1 + 0.2 + 50.5 + 7 = 57.80, and the second clears them.
  window.selectAllData();
  expect(state(page)).toEqual([4, '57.80']);
  window.selectAllData();
  expect(state(page)).toEqual([0, 0]);

  page.liClick(page.list[2]!);
  posted.mockResolvedValueOnce(bills([1, 2]));
  await page.pullUp();
  // Private scripts do so themselves.
  page.totalMoney = 0;
  // The setter takes the 0 and ignores it. Without a setter the assignment would throw in a
  // module.
  expect(state(page)).toEqual([0, 0]);
});

test('an answer that cannot be read is no choice; without bills the page closes', async () => {
  const { page, effects } = await open(bills([1]));
  runServerScript(`BABalance('{')`);
  expect(effects()).toEqual([['toast', '访问不太顺畅，请稍后再试']]);
  // With no first bill there is no address to post to, so choosing just closes the page.
  page.list = [];
  window.selectOk!();
  expect(effects()).toEqual([['close']]);
});

test('the choice goes to the address of the first bill, and its answer to the form', async () => {
  const { page, effects } = await open(bills([1, 2, 3]));
  // Ticked in reverse, but the ids follow the list: id=1 in the first bill's address becomes
  // id=2,3, and the leading ../../ is cut off.
  page.liClick(page.list[2]!);
  page.liClick(page.list[1]!);
  posted.mockImplementationOnce(
    async () => void runServerScript(`window.BABalance('{"BABalanceMoney1":5}')`),
  );
  window.selectOk!();
  // A second press does nothing while a command is running, so the form gets one message and the
  // page closes once.
  window.selectOk!();
  await flushPromises();
  expect(lastRequest()).toMatchObject({ url: `http://erp/${path}2,3&__msgid=choose`, model: 'report' });
  expect(posted).toHaveBeenCalledTimes(2);
  expect(effects()).toEqual([['message', 'updateHuipiaoDetailValue', { BABalanceMoney1: 5 }], ['close']]);
});
