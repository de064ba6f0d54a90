/*
 * Checks what fields without an input show and which row buttons they offer, first for NoneControl
 * and then for ProcessHeadControl. The outcome hangs on the field's record, the number of detail
 * cards and members of the page, so the cases vary these and read the control's getters.
 */
import { afterEach, expect, it } from 'vitest';
import type { DetailCard } from '@/document/detail-rows';
import { openFakeForm } from './fake-form';
import { NoneControl, type NoneRecord } from './none-control';
import { ProcessHeadControl } from './process-head-control';

// One test sets this on `window`, where it would outlast the test and turn `canDelete` off.
afterEach(() => delete window.dealFtData);

// Text goes before value and value before title; with `numbit`, a default of 6 beats a value of 4.
it.each<[field: NoneRecord, shown: string]>([
  [{ value: 'v', text: 't', title: 'T' }, 't'],
  [{ value: 'v', title: 'T' }, 'v'],
  [{ title: 'T' }, 'T'],
  [{ title: 'T', dbname: '@indexcol' }, ''],
  [{ value: '4', numbit: 2 }, '4.00'],
  [{ value: '4', numbit: 2, defvalue: '6' }, '6.00'],
  [{ dbname: 'ProductDetail', value: 'v' }, '产品明细'],
])('%j is shown as "%s"', (field, shown) => {
  expect(openFakeForm().show(NoneControl, field).shownText).toBe(shown);
});

it.each<[field: NoneRecord, cards: number, canDelete: boolean, page?: PageRoot]>([
  [{ dbname: 'LineTag' }, 1, true],
  [{ dbname: 'title' }, 2, false],
  [{ dbname: '@indexcol' }, 1, false],
  [{ dbname: '@indexcol' }, 2, true],
  [{ dbname: '@indexcol', display: 'readonly' }, 2, false],
  [{ dbname: '@indexcol' }, 1, true, { isManyMX: true }],
  [{ dbname: 'CarUseOrderNUmber' }, 1, true],
  [{ dbname: 'CarUseOrderNUmber', delete: true }, 1, false],
])('%j beside %i cards: can be deleted: %s', (field, cards, canDelete, page = {}) => {
  const detailList = Array.from({ length: cards }, () => ({}) as DetailCard);
  const control = openFakeForm({}, { detailList, ...page }).show(NoneControl, field);
  expect(control.canDelete).toBe(canDelete);
  // Set after the first reading, so the same control must work out `canDelete` anew.
  window.dealFtData = () => {};
  expect(control.canDelete).toBe(false);
});

it('its buttons tell the page which row they stand in', () => {
  const form = openFakeForm();
  const control = form.show(NoneControl, { dbname: 'Account' }, { position: 2, index: 2 });
  control.deleteRow();
  control.editRow();
  // The events carry no arguments; the page learns the row from the positions written into
  // `datas`.
  expect(form.events()).toEqual([['deleteitem'], ['editpaydetail']]);
  expect(control.datas).toMatchObject({ position: 2, deleteindex: 2, operationPosition: 2 });
});

it.each<[field: NoneRecord, offers: string]>([
  [{ value: '工序1', script: 'window.InsertRow(1)' }, 'canAdd canDelete'],
  [{ value: '任务1' }, ''],
  [{ value: '任务1', script: 'window.TaskDeleteRow(1)' }, 'canDelete'],
  [{ value: '任务1的工序' }, 'canDelete'],
  [{ value: '' }, ''],
  [{ dbname: 'TaskSn' }, 'canDelete'],
])('on a production report, %j offers: %s', (field, offers) => {
  const control = openFakeForm().show(ProcessHeadControl, field);
  // The names keep the order of this list, and an unexpected `canEdit` would fail the comparison.
  const offered = (['canAdd', 'canDelete', 'canEdit'] as const).filter((button) => control[button]);
  expect(offered.join(' ')).toBe(offers);
});

it('the number of a task stands across from its title', () => {
  const form = openFakeForm();
  const shown = (title: string) => {
    const { shownText, detail } = form.show(ProcessHeadControl, { title, text: 'T1' });
    return [shownText, detail];
  };
  expect([shown('Task No.'), shown('工序名称')]).toEqual([
    ['Task No.', 'T1'],
    ['T1', ''],
  ]);
});
