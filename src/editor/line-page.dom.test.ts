import { expect, test } from 'vitest';
import { detailGroup, openEditor } from './fake-editor';
import { type LineTaking, takeSavedLines } from './line-page';

const options = [2, 3].map((v) => ({ n: `${v}级`, v }));
const choice = `__json:${JSON.stringify({ fieldvalue: 2, source: { options } })}`;

const receive = (line: object) =>
  app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === 'saved')!.fun(line as never);

test.each<LineTaking>(['all', 'values', 'entries', 'row'])(
  'a saved line leaves a cell its options, unless something else was chosen (%s)',
  (taking) => {
    const columns = { title: {}, level: { uitype: 'selectbox', display: 'editable' }, num1: {} };
    const page = openEditor(
      { groups: [detailGroup(columns, [['轴承', choice, 1]])] },
      { script: () => takeSavedLines('saved', undefined, taking) },
    );
    receive({ rowIndex: 0, title: '轴承', level: '2', num1: '5' });
    expect([...page.details.rows[0]!]).toEqual(['轴承', choice, '5']);
    receive({ rowIndex: 0, title: '轴承', level: '3', num1: '5' });
    expect([...page.details.rows[0]!]).toEqual(['轴承', '3', '5']);
  },
);
