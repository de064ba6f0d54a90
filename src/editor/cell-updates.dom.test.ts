import { expect, test } from 'vitest';
import { updateAmountCell, updateCardCell, updateEditedCell } from './cell-updates';
import { form } from './editor-script';
import { detailGroup, openEditor } from './fake-editor';

const encoded = (cell: object) => `__json:${JSON.stringify(cell)}`;
const edited = (uitype: string, cell: string) =>
  openEditor({
    groups: [detailGroup({ title: {}, chosen: { uitype, display: 'editable' } }, [['工行', cell]])],
  });

const options = (...values: number[]) => ({ options: values.map((v) => ({ n: `${v}级`, v })) });

test.each([updateAmountCell, updateCardCell, updateEditedCell])(
  'what was picked keeps its name until a script of the server names something else',
  (update) => {
    const project = encoded({ fieldvalue: 7, text: '一号厂房' });
    const page = edited('linkbox', project);
    const shown = [7, '7', 8, ''].map((value) => {
      update('lines', 0, 'chosen', value);
      return [page.detailList[0]!.details[0]!.text, page.details.rows[0]![1]];
    });
    expect(shown).toEqual([['一号厂房', project], ['一号厂房', project], [8, 8], ['', '']]); // prettier-ignore
  },
);

test.each<[string, (value: number | null) => void]>([
  [
    'new cells',
    (value) => {
      const scripttext = `window.ListView.SVR_UpdateCellsValue("lines",[0],"chosen",${value},1)`;
      window.dealListview!(form(), [], { scripttext });
    },
  ],
  ['a script', (value) => updateCardCell('lines', 0, 'chosen', value)],
  [
    'an answer',
    (newvalue) => window.updateMxCallData([{ celldbname: 'chosen', newvalue: newvalue as number }], '', 0),
  ],
])('a choice that %s has changed has the options of its row when the cards are made anew', (_, change) => {
  const source = options(0, 1, 2);
  const page = edited('selectbox', encoded({ fieldvalue: 1, source }));
  // The last one isn't among them.
  for (const value of [1, 2, null, 0, 7]) {
    change(value);
    window.dealListview!(page, page.bill.groups!);
    const [field] = page.detailList[0]!.details;
    const text = value === null || value === 7 ? String(value ?? '') : `${value}级`;
    expect([Number(field!.value), field!.text, field!.source]).toEqual([Number(value), text, source]);
  }
});

test('the options that a script brings stay with the row', () => {
  const page = edited('selectbox', encoded({ fieldvalue: 1, source: options(1) }));
  updateCardCell('lines', 0, 'chosen', { fieldvalue: 1, source: options(0, 1) });
  window.dealListview!(page, page.bill.groups!);
  expect(page.detailList[0]!.details[0]).toMatchObject({ value: 1, text: '1级', source: options(0, 1) });
});
