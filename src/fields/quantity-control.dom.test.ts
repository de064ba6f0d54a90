import { expect, it } from 'vitest';
import { DetailList } from '@/document/detail-list';
import type { DetailCard } from '@/document/detail-rows';
import type { Field } from '@/shell/page-document';
import { edit, type FakeForm, openFakeForm } from './fake-form';
import { QuantityControl } from './quantity-control';

type Value = Field['value'];

let form: FakeForm;

/** A page with two cards; the second shows the quantity 5. */
function open(field: Field = {}, isScanTab = false) {
  const list: Field = {
    dbname: 'list',
    uitype: 'listview',
    listview: {
      headers: [{ dbname: 'id' }, { dbname: 'num1' }],
      rows: [
        [1, 2],
        [2, 5],
      ],
    },
  };
  const cards = [1, 2].map(() => ({ details: [], infos: {} }) as unknown as DetailCard);
  const bill = { groups: [{ fields: [list] }] };
  const lists = [new DetailList({ bill }), new DetailList({ bill }, list, cards)];
  form = openFakeForm(
    { numberbit: 2 },
    { bill, ...(isScanTab ? { lists, currentList: lists[1] } : { detailList: cards, lvwData: list }) },
  );
  const control = form.show(QuantityControl, { value: 5, index: 1, ...field }, { index: 1 });
  return { control, datas: control.datas, row: () => list.listview!.rows[1]![1] };
}

it.each<[what: string, field: Field, step: 'less' | 'more', value: Value, row: Value, ...toasts: string[]]>([
  ['falls by one', {}, 'less', '4.00', '4.00'],
  ['ends at 0 where nothing bounds it', { value: 0.5 }, 'less', '0.00', '0.00'],
  ['doesn’t reach its minimum', { value: 3, min: 2 }, 'less', '3.00', 5, '不可低于下限:下限为2'],
  ['stays above 0 with the least one', { value: 1, min: 0.005 }, 'less', '1.00', 5, '不可低于下限:下限为0'],
  ['rises by one', {}, 'more', '6.00', '6.00'],
  ['ends at its maximum', { max: '5.5个个' }, 'more', '5.5', '5.5', '不可高于上限:上限为5.5个个'],
  ['stays when it is locked', { display: 'disabled' }, 'more', '5.00', 5],
])('%s', (_what, field, step, value, inRow, ...toasts) => {
  const { control, datas, row } = open(field);
  control[step]();
  expect([datas.value, row(), ...form.toasts()]).toEqual([value, inRow, ...toasts]);
  expect(form.events()).toHaveLength(row() === 5 ? 0 : 1);
});

it.each<[what: string, field: Field, texts: string[], value: Value, ...toasts: string[]]>([
  ['stays when nothing is typed', {}, [], '5.00'],
  ['stays when 0 is typed', {}, ['0'], '5.00'],
  ['isn’t negative', {}, ['-2'], '0.00'],
  ['unless it was so before', { value: -2 }, [], '-2.00'],
  ['keeps to its decimals', { title: '数量' }, ['1.25', '1.255'], '1.25', '数量 小数位超长'],
  ['rises to its minimum', { min: 2 }, ['1'], '2.00', '不可低于下限:下限为2'],
  ['falls to its maximum', { max: '10个个' }, ['11'], '10', '不可高于上限:上限为10个个'],
  ['to return starts again', { title: '退料数量', min: 1 }, ['0.5'], '5.00', '不可低于下限:下限为1'],
])('%s', (_what, field, texts, value, ...toasts) => {
  const { control, datas, row } = open(field);
  edit(control, ...texts);
  expect([datas.value, datas.text, row(), ...form.toasts()]).toEqual([value, value, value, ...toasts]);
});

it('tells of each new number, and writes its row in the end', () => {
  const { control, datas, row } = open();
  control.focus();
  control.typed = '5';
  expect(form.events()).toEqual([]);
  control.typed = '52';
  expect([form.events(), datas.isInFocus, row()]).toEqual([[['inputtextchange', 1]], true, 5]);
  control.format();
  expect([form.events(), datas.isInFocus, row()]).toEqual([[['inputtextchange', 1]], false, '52.00']);
});

it.each<[what: string, isKnown: boolean, texts: string[], before?: Value]>([
  ['was only looked into', true, []],
  ['was changed elsewhere before', true, [], 8],
  ['was typed to its end', true, ['7']],
  ['is back after all digits were deleted', false, ['7', '']],
])('tells whether the page knows the quantity when that %s', (_what, isKnown, texts, before = 5) => {
  const { control, datas } = open();
  edit(control, '6');
  datas.value = before;
  edit(control, ...texts);
  expect(datas.isKnown).toBe(isKnown);
  // A button leads to another one, also to that which was there before.
  control.more();
  control.less();
  expect(datas.isKnown).toBe(false);
});

it('writes into the scan list on its tab, and nowhere when its row is gone', () => {
  const scanned = open({}, true);
  scanned.control.more();
  expect(scanned.row()).toBe('6.00');
  const gone = open();
  newApp!.detailList = [];
  gone.control.more();
  expect([gone.datas.value, gone.row()]).toEqual(['6.00', 5]);
});
