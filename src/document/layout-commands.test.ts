import { beforeAll, expect, it, vi } from 'vitest';
import type { Group, PageDocument } from '@/shell/page-document';
import { layoutMembers } from './layout-commands';

beforeAll(() => void vi.stubGlobal('Bill', layoutMembers));

const group = (dbname: string, ...fields: string[]): Group => ({
  dbname,
  fields: fields.map((name) => ({ dbname: name })),
});
const form = () => [
  group('base', 'a', 'price1', 'price2', 'myprice'),
  group('item1', 'b'),
  group('item2', 'c'),
];
const answer = (message?: string) =>
  ({
    header: { message },
    body: { callback: { newbill: { groups: [group('new1', 'n1'), group('new2', 'n2')] } } },
  }) as PageDocument;

const untouched = 'base:a,price1,price2,myprice item1:b item2:c';

it.each([
  [undefined, untouched],
  ['deleteGroups::base', untouched],
  ['BillRefreshCmd:deleteFields::price*', 'base:a item1:b item2:c'],
  ['BillRefreshCmd:deleteFields::a;price*', untouched],
  ['BillRefreshCmd:deleteFields::*', 'base: item1: item2:'],
  ['BillRefreshCmd:deleteFields::', untouched],
  ['BillRefreshCmd:deleteGroups::item1*;base*;', 'item2:c'],
  ['BillRefreshCmd:deleteGroups::*', ''],
  ['完成 BillRefreshCmd:deleteGroups::base|||deleteGroups::item2', 'base:a,price1,price2,myprice item1:b'],
  ['BillRefreshCmd:insertFieldsBefore::base::n2::b', 'base:a,price1,price2,myprice item1:n2,b item2:c'],
  ['BillRefreshCmd:insertFieldsBefore::base::n2::a|||updateFields::a|||toString::a', untouched],
  ['BillRefreshCmd:insertGroupsBefore::new2::base', `new2:n2 ${untouched}`],
  ['BillRefreshCmd:insertGroupsBefore::new2;none;new1::', `${untouched} new1:n1 new2:n2`],
  ['BillRefreshCmd:deleteGroups::item|||insertGroupsBefore::new1::item1', 'base:a,price1,price2,myprice'],
])('%s', (message, result) => {
  const groups = form();
  const text = Bill.FieldUpdate(answer(message), groups)
    .map(({ dbname, fields }) => `${dbname}:${fields.map((field) => field.dbname).join()}`)
    .join(' ');
  expect(text).toBe(result);
  expect(groups).toEqual(form());
});
