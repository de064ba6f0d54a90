import { mount } from '@vue/test-utils';
import { expect, test, vi } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import GroupSection from '@/editor/GroupSection.vue';
import { fieldComponents } from '@/fields/components';
import { allRequests, type PostedRequest } from '@/shell/fake-post';
import type { Cell } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { quantityFields } from './line-quantity';
import FieldCards from './FieldCards.vue';
import { ReportLines } from './report-lines';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const shown = { cansave: 1, visible: true, nshow: true } as const;
const columns = {
  '-id': { cansave: 1 },
  mark: { uitype: 'textbox', ...shown },
  num1: { uitype: 'changenum', min: 1, ...shown },
  reason: { uitype: 'textbox', ...shown },
  '-OriSeralNumber': { cansave: 1 },
  '-OriSeralNumberTxt': { cansave: 1 },
  '-BatchID': { cansave: 1 },
  price: { uitype: 'moneybox', dbtype: 'money', ...shown },
} as const;

function open(...rows: Cell[][]) {
  const groups = [detailGroup(columns, rows)];
  const page = openEditor({ caption: '汇报明细', groups }, { page: new ReportLines() }) as ReportLines;
  const view = mount(FieldCards, {
    props: { page },
    global: { components: { ...fieldComponents, ...quantityFields } },
  });
  return { page, view };
}
const row = (id: number, quantity: Cell, more: Cell[] = []): Cell[] => [
  id,
  '<span>合格</span>',
  quantity,
  '',
  ...more,
];

async function save(page: ReportLines): Promise<string[][]> {
  vi.mocked(post).mockReset().mockResolvedValue({ header: {}, body: {} });
  await page.save();
  const [{ cmdkey, pairs }] = allRequests() as [PostedRequest];
  expect(cmdkey).toBe('SysBillSave');
  const [, ...rows] = (pairs[0]![1] as string).split('\u0002\u0004');
  return rows.map((line) => line.split('\u0001\u0003'));
}

test('quantities are stepped and typed, and their sum follows at once', async () => {
  const { page, view } = open(row(1, '1.5'), row(2, 2));
  const toast = vi.spyOn(ui, 'toast');
  expect(page.totalsum).toBe('3.50');
  const [less, more] = view.findAll('.stepper button');
  await more!.trigger('click');
  expect([page.billRows[0]![2], page.totalsum]).toEqual(['2.50', '4.50']);
  await less!.trigger('click');
  await less!.trigger('click');
  expect(toast).toHaveBeenLastCalledWith('不可低于下限:1');
  expect(page.billRows[0]![2]).toBe('1.50');

  const input = view.findAll<HTMLInputElement>('.stepper input')[1]!;
  await input.trigger('focus');
  await input.setValue('12');
  expect([input.element.value, page.billRows[1]![2], page.totalsum]).toEqual(['12', '12.00', '13.50']);
  await input.trigger('blur');
  expect(input.element.value).toBe('12.00');
  view.unmount();
});

test('quantities with a comma at each thousand are summed up, too', () => {
  const { page, view } = open(row(1, '1,234.50'), row(2, 2));
  expect(page.totalsum).toBe('1236.50');
  view.unmount();
});

test('what was entered stays when another line is deleted, and the rest goes back as it came', async () => {
  const { page, view } = open(
    row(1, 1, [7, 'SN7', 'B7']),
    row(2, 2),
    row(3, 3, ['__json:{"fieldvalue":9}', 'SN9', 'B9']),
  );
  await view.findAll('textarea, input').at(-2)!.setValue('划伤');
  page.listCallback({ position: 0, codeProductID: 8, codeProduct: 'SN8', codeBatchID: '' });
  const asks = vi.spyOn(ui, 'confirm').mockResolvedValueOnce('cancel').mockResolvedValueOnce('confirm');
  await page.deleteItem(page.billList[1]!);
  expect(page.billList).toHaveLength(3);
  await page.deleteItem(page.billList[1]!);
  expect([asks.mock.calls.length, page.totalsum]).toEqual([2, '4.00']);
  expect(await save(page)).toEqual([
    ['1', '<span>合格</span>', '1', '', '8', 'SN8', 'B7', ''],
    ['3', '<span>合格</span>', '3', '划伤', '9', 'SN9', 'B9', ''],
  ]);
  view.unmount();
});

test('a choice tells the server, and the lines are saved when that has answered', async () => {
  const source = { options: [{ n: '返修', v: 1 }] };
  const callback = [{ procname: 'OnMode' }];
  const mode = { uitype: 'radioboxs', callback, source, ...shown };
  const details = detailGroup({ mode }, [['']]);
  // The form holds more than it shows.
  details.fields.unshift({ dbname: 'order', uitype: 'textbox', ...shown });
  const page = openEditor(
    { caption: '汇报明细', groups: [details] },
    { page: new ReportLines() },
  ) as ReportLines;
  const view = mount(GroupSection, {
    props: { page, group: page.bill.groups![0]! },
    global: { components: fieldComponents },
  });
  expect(view.findAll('input, textarea')).toHaveLength(1);
  vi.mocked(post).mockReset().mockResolvedValue({ header: {}, body: {} });
  await view.get('input').trigger('change');
  await page.save();
  expect(allRequests().map(({ cmdkey }) => cmdkey)).toEqual(['SYSBillFieldCallBack', 'SysBillSave']);
  view.unmount();
});
