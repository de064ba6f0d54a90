/*
 * Opens an editor with the vehicle script on a single detail list and works it through the
 * functions that the script puts on the window and the page. Each check compares the rows to be
 * saved with the cards that are shown, since adding, picking and deleting must keep both in step.
 */
import { expect, test, vi } from 'vitest';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import type { Cell, ColumnHeader } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { vehicleScript } from './vehicle-rows';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const entered: ColumnHeader = { display: 'editable', cansave: 1 };
/**
 * The order counts: a new row gets its label in the first column and empty cells in the others.
 * CarId isn't drawn on the card, but its cell is still written.
 */
const columns: Record<string, ColumnHeader> = {
  CarUseOrderNUmber: { ...entered, uitype: 'lvwindexcol' },
  '-CarId': { cansave: 1 },
  CarCode: { ...entered, uitype: 'linkbox' },
  UseDriver: {
    ...entered,
    uitype: 'selectbox',
    source: {
      options: [
        { n: '王若溪', v: 5 },
        { n: '孙海川', v: 7 },
      ],
    },
  },
};

function open(rows: Cell[][] = []) {
  const group = detailGroup(columns, rows, { dbname: 'VehicleDetailsLvw', nshow: true });
  const page = openEditor({ groups: [group] }, { script: () => editorScript(vehicleScript) });
  page.$refs.dialog = { creatDialog: vi.fn() } as never;
  const labels = () => page.detailList.map(({ details }) => details[0]!);
  return {
    page,
    rows: () => page.details.rows.map((row) => [...row]),
    // A set delete flag means that the card stays, hence the negation. A label whose text and
    // value differ gives an empty entry, which fails the comparison.
    labels: () => labels().map(({ text, value, delete: stays }) => (text === value ? [text, !stays] : [])),
    remove: (position: number) => {
      page.deleteitem(Object.assign(labels()[position]!, { deleteindex: position }));
      return page.sureDelete();
    },
  };
}

test('vehicles are numbered, added and deleted on the page alone; the first one stays', async () => {
  const { page, rows, labels, remove } = open();
  expect([rows(), labels()]).toEqual([[['车辆1', '', '', '']], [['车辆1', false]]]);
  for (let count = 0; count < 3; count++) window.listAddCarDetail!();
  page.selectcar({ position: 2, CarId: 9, CarName: 'A', CarDriverId: 7 });
  // Position 1 is deleted, so the vehicle picked at position 2 moves up and is numbered 车辆2, with
  // its cells intact.
  await remove(1);
  const numbered = [
    ['车辆1', false],
    ['车辆2', true],
    ['车辆3', true],
  ];
  expect(labels()).toEqual(numbered);
  expect(rows()).toEqual([
    ['车辆1', '', '', ''],
    ['车辆2', 9, 'A', 7],
    ['车辆3', '', '', ''],
  ]);
  expect(post).not.toHaveBeenCalled();

  // Rows that come with the form are numbered in the same way, and only the first can't be
  // deleted.
  const known = open(numbered.map(([label]) => [label as string, 1, 'B', 5]));
  expect([known.labels(), known.rows().length]).toEqual([numbered, 3]);
});

test('a vehicle brings its driver, unless he is none to choose from', () => {
  const { page, rows } = open();
  window.listAddCarDetail!();
  // The driver's number comes as text here but is a number among the options; they are compared as
  // text.
  page.selectcar({ position: 1, CarId: 9, CarName: 'A', CarDriverId: '7' });
  // 66 is not among the options, so the vehicle changes and the driver before it stays.
  page.selectcar({ position: 1, CarId: 3, CarName: 'B', CarDriverId: 66 });
  const shown = page.detailList.map(({ details }) => details.slice(1).map(({ text }) => text ?? ''));
  expect(shown).toEqual([
    ['', ''],
    ['B', '孙海川'],
  ]);
  page.details.writeCards();
  expect(rows()[1]).toEqual(['车辆2', 3, 'B', '7']);
});
