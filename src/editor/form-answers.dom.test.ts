import { toRaw } from 'vue';
import { beforeEach, expect, test, vi } from 'vitest';
import type { Field, Group } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { detailGroup, openEditor } from './fake-editor';

beforeEach(() => vi.unstubAllGlobals());

const lines = (...prices: string[]) =>
  detailGroup(
    { price: { display: 'editable' } },
    prices.map((price) => [price]),
  );
const base = (...fields: Field[]): Group => ({ dbname: 'base', title: '基本信息', visible: true, fields });

test("the detail list is always the form's own", () => {
  const page = openEditor({ groups: [base({ dbname: 'title', value: 'a' }), lines('1')] });
  const live = () => toRaw(page.bill.groups![1]!.fields[0]!);
  expect(toRaw(page.lvwData)).toBe(live());

  const renewed = lines('1', '2');
  renewed.fields[0]!.listview!.extinfos = { revision: 2 };
  const answer = { newbill: { groups: [renewed] } };
  window.dealListview!(page, answer.newbill.groups, answer);
  expect(page.detailList).toHaveLength(2);
  expect(toRaw(page.lvwData)).toBe(live());
  expect(page.lvwData.listview!.extinfos).toEqual({ revision: 2 });

  window.dealPageData({ ...answer, layouts: [{ dbname: 'details', visible: true, fields: [] }] });
  expect(toRaw(page.lvwData)).toBe(live());
  expect(windowDocument()!.body.bill!.groups![1]!.fields[0]!.listview!.rows).toHaveLength(2);
});

const number = (dbname: string, value: string, more: Field = {}): Field => ({
  dbname,
  uitype: 'numberbox',
  value,
  ...more,
});

test('numbers are written with their decimals, but for those that the company defined', () => {
  const page = openEditor({
    groups: [
      base(
        number('a', '', { defvalue: 5 }),
        number('b', '1.005', { numbit: 1 }),
        number('!B__SysCusmf_1', '3'),
        number('c', '无'),
      ),
    ],
  });
  expect(page.bill.groups![0]!.fields.map(({ value }) => value)).toEqual(['5.00', '1.0', '3', '无']);
});

test('an answer changes the form, and tells what else hangs on it', () => {
  const dealBxData = vi.fn();
  const page = openEditor({
    groups: [base({ dbname: 'title', value: 'a' }, { dbname: 'ToolsJsonResult', value: '' })],
  });
  vi.stubGlobal('dealBxData', dealBxData);
  vi.stubGlobal('app1', { base64: { encode: (text: string) => `(${text})` } });
  const send = vi.spyOn(app, 'sendMessage');
  const addresses = { ...lines(), fields: [{ ...lines('x').fields[0]!, dbname: 'addresslist' }] };
  window.dealPageData({
    layouts: [
      {
        dbname: 'base',
        visible: true,
        fields: [
          { dbname: 'title', nshow: false, newattributes: [{ n: 'value', v: 'b' }] },
          { dbname: 'ToolsJsonResult', nshow: true, newattributes: [{ n: 'value', v: '{"id":1}' }] },
        ],
      },
    ],
    newbill: { groups: [addresses] },
  });
  expect(page.bill.groups![0]!.fields[0]).toMatchObject({ value: 'b', text: 'b', visible: false });
  expect(page.hasAddress).toBe(true);
  // A record that comes anew says whether the field stays hidden.
  window.dealPageData({ newbill: { groups: [base({ dbname: 'title', value: 'b', text: 'b' })] } });
  expect(page.bill.groups![0]!.fields[0]!.visible).toBeUndefined();
  expect(dealBxData).toHaveBeenCalledTimes(2);
  expect(send).toHaveBeenCalledWith('utensilsManager', {
    encodeData: '({"id":1})',
    oldData: { id: 1 },
    UsedNum: 1,
  });
});
