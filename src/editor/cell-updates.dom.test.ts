import { expect, test } from 'vitest';
import { updateAmountCell, updateCardCell, updateEditedCell } from './cell-updates';
import { detailGroup, openEditor } from './fake-editor';

const encoded = (cell: object) => `__json:${JSON.stringify(cell)}`;
const edited = (uitype: string, cell: string) =>
  openEditor({
    groups: [detailGroup({ title: {}, chosen: { uitype, display: 'editable' } }, [['工行', cell]])],
  });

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

test('a choice keeps the options of its row when a script of the server makes it', () => {
  const source = { options: [0, 1].map((v) => ({ n: `${v}级`, v })) };
  const page = edited('selectbox', encoded({ fieldvalue: 1, source }));
  for (const value of [1, 0]) {
    const scripttext = `window.ListView.SVR_UpdateCellsValue("lines",[0],"chosen",${value},1)`;
    window.dealListview!(page, [], { scripttext });
    const [field] = page.detailList[0]!.details;
    expect([Number(field!.value), field!.text, field!.source]).toEqual([value, `${value}级`, source]);
  }
});
