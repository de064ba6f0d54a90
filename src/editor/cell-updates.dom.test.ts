import { expect, test } from 'vitest';
import { updateAmountCell, updateCardCell, updateEditedCell } from './cell-updates';
import { detailGroup, openEditor } from './fake-editor';

test.each([updateAmountCell, updateCardCell, updateEditedCell])(
  'what was chosen keeps its name until the server names something else',
  (update) => {
    const project = '__json:{"fieldvalue":7,"text":"一号厂房"}';
    const columns = { title: {}, Project: { uitype: 'linkbox', display: 'editable' } };
    const page = openEditor({ groups: [detailGroup(columns, [['工行', project]])] });
    const shown = () => {
      const { value, text } = page.detailList[0]!.details.find(({ dbname }) => dbname === 'Project')!;
      return [value, text, page.details.rows[0]![1]];
    };
    const updates = [7, '7', 8, ''].map((value) => {
      update('lines', 0, 'Project', value);
      return shown();
    });
    expect(updates).toEqual([
      [7, '一号厂房', project],
      [7, '一号厂房', project],
      [8, 8, 8],
      ['', '', ''],
    ]);
  },
);
