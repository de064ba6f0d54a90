import { mount } from '@vue/test-utils';
import { expect, test, vi } from 'vitest';
import type { Component } from 'vue';
import { listOf, openList, posted } from '@/list/fake-list';
import { valueOf } from '@/shell/fake-post';
import type { Cell, Field, PageDocument } from '@/shell/page-document';
import { BatchList } from './batch-list';
import BatchListView from './BatchListView.vue';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const headers = ['@allselectcol', 'ph', 'num1'].map((dbname) => ({ dbname, cansave: 1 as const }));
const batches = (...rows: Cell[][]): Field => ({
  dbname: 'ku',
  uitype: 'listview',
  listview: listOf(rows, headers, { extinfos: { line: 7 } }),
});

function open(numberbit?: number) {
  const order = { dbname: 'phOrderField', title: '批号', value: '0', callback: [{ procname: 'Sort' }] };
  const numbers = [{ dbname: 'num1', value: 10 }, { dbname: 'num2', defvalue: 10 }, { dbname: 'num3' }];
  const fields: Field[] = [order, ...numbers, batches([0, 'A', 0], [0, 'B', 2])];
  const body = { model: 'bill', action: 'init', bill: { groups: [{ fields }] } };
  const opened = openList(undefined, {
    page: new BatchList(),
    header: { numberbit },
    url: 'http://erp/KuoutAppoint.ashx?cbName=line',
    more: { body },
  });
  // Its rows come with the page.
  posted.mockReset();
  return opened;
}

const type = ({ batches }: BatchList, place: number, text: string) => {
  const { quantity } = batches[place]!;
  quantity.focus();
  quantity.take(text);
  quantity.format();
};
const answer = (callback: object): PageDocument => ({ header: {}, body: { callback } });

test('what is taken of the batches is added up, and told as it was saved', async () => {
  const { page, effects } = open(2);
  const taken = () => [page.total, ...page.topArr.map(({ value }) => value)];
  expect(taken()).toEqual(['2.00', 10, '8.00']);
  type(page, 0, '3.5');
  expect(taken()).toEqual(['5.50', 10, '4.50']);
  for (const text of ['-5', 'x']) {
    type(page, 1, text);
    expect([page.batches[1]!.quantity.typed, ...taken()]).toEqual(['0.00', '3.50', 10, '6.50']);
    type(page, 1, '2');
  }

  let reply!: (answer: string) => void;
  posted.mockImplementationOnce(() => new Promise((resolve) => (reply = resolve as never)));
  const saved = page.save();
  type(page, 1, '4');
  await page.save();
  posted.mockResolvedValueOnce(answer({ scripttext: 'assignSuccess()' }));
  reply(`<ajaxscript>breakcallbacksign = "old"; window.confirm("有更早的批次，确定吗？")</ajaxscript>`);
  await vi.waitFor(() => document.querySelector<HTMLElement>('.msg-confirm-btn')!.click());
  await saved;
  expect([posted.mock.calls.length, valueOf('sysbreakscriptitem_old')]).toEqual([2, '1']);
  expect(valueOf('extinfos')).toBe('{"line":7}');
  expect(effects()).toEqual([['message', 'line', { cbModel: 'assignKu', text: '已指定5.50', value: '5.50' }]]); // prettier-ignore
});

test('a quantity stays with its batch while the server sorts them, and stands in their new order', async () => {
  const { page } = open(2);
  posted.mockImplementation(async () => {
    const [, ...rows] = String(valueOf('ku')).split('\u0002\u0004');
    const [first, second] = rows.map((row) => row.split('\u0001\u0003'));
    await Promise.resolve();
    return answer({ newbill: { groups: [{ fields: [batches(second!, first!)] }] } });
  });
  const shown = () => page.batches.map(({ line }) => [line.get('ph'), Number(line.get('num1'))]);
  const sorted = page.sortChange('1');
  type(page, 0, '3');
  await sorted;
  expect(shown()).toEqual([['B', 2], ['A', 3]]); // prettier-ignore
  expect(page.total).toBe('5.00');

  const { quantity } = page.batches[0]!;
  const sortedAgain = page.sortChange('-1');
  quantity.focus();
  quantity.take('2');
  await sortedAgain;
  quantity.take('25');
  expect(shown()).toEqual([['B', 25], ['A', 3]]); // prettier-ignore
  quantity.format();
  await vi.waitFor(() => expect(shown()).toEqual([['A', 3], ['B', 25]])); // prettier-ignore
});

test('nothing is left once all of it is taken, also where quantities have no decimals', () => {
  const { page } = open();
  type(page, 0, '8');
  const notes: Component = { setup: (_, { slots }) => slots.notes };
  const view = mount(BatchListView, { props: { page }, global: { stubs: { ReportList: notes } } });
  expect(view.findAll('strong').map((number) => number.text())).toEqual(['10', '0']);
});
