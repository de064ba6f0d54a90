/*
 * Checks that keepEntry writes a card's value into the row behind it, and that removeLine takes
 * card and row away together. The calls share one list of three lines, so each expectation builds
 * on the changes before it.
 */
import { expect, test } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { keepEntry, removeLine } from './equipment-form';

const editable = { display: 'editable' };

test('what is entered on a card stands in its row, and a line leaves with its card', () => {
  // Two columns share the dbname `remark`, which is why 5 is expected twice in row b.
  const columns = { title: {}, remark: editable, '-again': { dbname: 'remark' } as object };
  const page = openEditor({
    groups: [
      detailGroup(columns, [
        ['a', 1, 1],
        ['b', 2, 2],
        ['c', 3, 3],
      ]),
    ],
  });
  const rows = () => page.bill.groups![0]!.fields[0]!.listview!.rows.map((row) => row.join());
  const field = page.detailList[1]!.details.find(({ dbname }) => dbname === 'remark')!;
  field.value = 5;
  keepEntry(field, 1);
  // Without a position -1 applies, and neither it nor 7 finds a card; `other` finds no column.
  keepEntry({ dbname: 'remark', value: 9 });
  keepEntry({ dbname: 'remark', value: 9 }, 7);
  keepEntry({ dbname: 'other', value: 9 }, 0);
  expect(rows()).toEqual(['a,1,1', 'b,5,5', 'c,3,3']);
  removeLine(undefined, 0);
  removeLine(undefined, 5);
  expect([rows(), page.detailList.length]).toEqual([['b,5,5', 'c,3,3'], 2]);
  removeLine(undefined, 1);
  removeLine(undefined, 0);
  expect([rows(), page.detailList]).toEqual([[], []]);
});
