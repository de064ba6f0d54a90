/*
 * Each test imports the script of one page, which registers its hooks or card rules as it is
 * imported, and then checks the form or the cards that come out of a fake editor or a fake list.
 * The import can stand before or after the editor is opened, but for a list it has to come first.
 * Server calls are mocked, while the rest of the request module stays real.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { form } from '@/editor/editor-script';
import { openEditor } from '@/editor/fake-editor';
import { openList, posted, summary } from '@/list/fake-list';
import type { Caption, Cell, Field, ListView } from '@/shell/page-document';
import { toDecimal } from './wages';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
// A module runs its top-level code only on its first import, so the registry is emptied: otherwise
// a script or a helper it shares could come from the cache and register nothing.
beforeEach(() => {
  vi.resetModules();
  posted.mockReset();
});

/**
 * The value 2 is also a piece of the text "12", so an appeal for "12,1" that named 陈 would show
 * that identifiers are compared as pieces of text.
 */
const options = ['孙', '陈', '吴'].map((n, place) => ({ n, v: [1, 2, 12][place]! }));

test('an appeal shows the times in question as one text, and names its handlers', async () => {
  await import('./scripts/view/attendance/myattendance/addappeal');
  // The begin has only a defvalue, which is expected to fill the empty value. The end has both,
  // and its value must win over "x". FirstTime comes out empty.
  const times: Field[] = [
    { dbname: 'FirstTime', value: '8:00', defvalue: '' },
    { dbname: 'AppealBeginDate', value: '', defvalue: '2024-06-03 08:31' },
    { dbname: 'AppealEndDate', value: '2024-06-03 17:30', defvalue: 'x' },
  ];
  const page = openEditor({
    groups: [
      {
        dbname: 'base',
        fields: [
          { dbname: 'isDefaultUser', visible: true },
          { dbname: 'Reason', value: '忘记打卡' },
          {
            dbname: '',
            title: '考勤时间',
            formathtml: '<b>@ClockTimeTxt</b> @AppealBeginDate\r\n 至 @AppealEndDate',
            children: times,
          },
          { dbname: 'handlers', children: [{ dbname: 'DisposeUser', value: '12,1', source: { options } }] },
        ],
      },
    ],
  });
  const [isDefault, reason, clocked, handlers] = page.bill.groups![0]!.fields;
  expect([isDefault!.visible, reason!.text]).toEqual([false, '忘记打卡']);
  expect(clocked!.formathtml).toBe('2024-06-03 08:31至2024-06-03 17:30  ');
  expect(clocked!.children!.map(({ value }) => value)).toEqual(['', '2024-06-03 08:31', '2024-06-03 17:30']);
  // The field takes over the name of its only child, and the people stand in the order of the
  // options, not in that of "12,1".
  expect([handlers!.dbname, handlers!.text]).toEqual(['DisposeUser', '孙 吴 ']);
});

test('the lines of an approval can neither be edited nor deleted', async () => {
  openEditor({ groups: [] });
  await import('./scripts/view/approve/approve');
  window.onPageLoad!();
  expect(form()).toMatchObject({ isHideEdit: true, isHideDelete: true });
});

/** A list of one row, whose link and right stand in its first column. */
const listWith = (vheaders: Caption[], row: Cell[]): ListView => ({
  headers: row.map((_, place) => ({
    dbname: `c${place}`,
    ...(place === 0 && { mobileui: { linkurl: 'a.ashx?id={@c1}', linkpower: 'c2' } }),
  })),
  vheaders: [vheaders],
  rows: [row],
});

/**
 * Expects a list of one row: with any other number of cards the wait runs out and the test fails.
 */
async function cardsOf(list: ListView) {
  const { page } = openList(list);
  await vi.waitFor(() => expect(page.list).toHaveLength(1));
  return page;
}

test('wages have two decimals, and columns without a caption are left out', async () => {
  await import('./scripts/view/hrm/hrwageslist');
  const captions = ['月份', '姓名', '基本', '奖金hidden', '扣款', 'hidden', '备注', '说明'];
  // The captions at places 2 and 4 follow vindex instead of colindex: 基本 reads cell 8, so "1e3"
  // becomes 1000.00, and 扣款 reads cell 3, so it shows 3.00 and not the ".5" of its own place.
  const row = ['<b>6月</b>', 7, '0', 3, '.5', '-', 'x', '<i>无</i>', '1e3'];
  const page = await cardsOf(
    listWith(
      captions.map((text, place) => ({ text, colindex: place, vindex: place === 2 ? 8 : 3 })),
      row,
    ),
  );
  expect(summary(page.list[0]!)).toMatchObject({
    titles: ['6月'],
    lines: { 姓名: '7.00', 基本: '1000.00', 奖金: '3.00', 扣款: '3.00', 备注: 'x', 说明: '<i>无</i>' },
    url: 'a.ashx?id=7',
  });
  // An object match lets further lines pass, so this exact list of six types is what proves that
  // the column captioned only "hidden" is gone.
  expect(page.list[0]!.fields.map(({ type }) => type)).toEqual([...Array<undefined>(5), 'html']);
  expect(page.list[0]!.sourceData.hasPower).toBe('0');
});

// Halves are rounded upwards, so 12.5 hundredths become 13 but -12.5 become -12. For 1.005 the
// product with 100 falls just below 100.5 and gives 1.00, and the negative zero left of -0.001 is
// written without its sign.
test.each([
  ['12', '12.00'],
  ['1234.5', '1234.50'],
  ['0.125', '0.13'],
  ['-0.125', '-0.12'],
  ['-0.001', '0.00'],
  ['1.005', '1.00'],
  ['-', undefined],
])('%s is written as %s', (text, written) => expect(toDecimal(text)).toBe(written));

// The first caption points to the second cell, so the serial number is found by the place of its
// caption and not by that of its cell.
test.each([
  ['autocompletes/xlhautocompage', () => import('./scripts/view/autocompletes/xlhautocompage')],
  ['producev2/xlh/m2wfp_xlhlist', () => import('./scripts/view/producev2/xlh/m2wfp_xlhlist')],
])('%s shows serial numbers alone, and hands over their rows', async (_, script) => {
  await script();
  const captions = [
    { text: '序列号', colindex: 1 },
    { text: '产品', colindex: 0 },
  ];
  const [card] = (await cardsOf(listWith(captions, ['螺栓', 'SN-1', 1]))).list;
  expect(card!.fields).toEqual([{ caption: '序列号', text: 'SN-1' }]);
  expect(card!.sourceData).toMatchObject({ row: ['螺栓', 'SN-1', 1], url: 'a.ashx?id=SN-1' });
});
