import { expect, test } from 'vitest';
import type { DetailCard } from '@/document/detail-rows';
import type { Field } from '@/shell/page-document';
import { detailGroup, openEditor } from './fake-editor';
import { type LineTaking, takeSavedLines } from './line-page';

const options = [2, 3].map((v) => ({ n: `${v}级`, v }));
const choice = `__json:${JSON.stringify({ fieldvalue: 2, source: { options } })}`;

const receive = (line: object) =>
  app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === 'saved')!.fun(line as never);

test.each<LineTaking>(['all', 'values', 'entries', 'row'])(
  'what comes back from the page of a line leaves the choices on its card (%s)',
  (taking) => {
    const columns = { title: {}, level: { uitype: 'selectbox', display: 'editable' }, num1: {} };
    const page = openEditor(
      { groups: [detailGroup(columns, [['轴承', choice, 1]])] },
      { script: () => takeSavedLines('saved', undefined, taking) },
    );
    for (const level of ['2', '3']) {
      receive({ rowIndex: 0, title: '轴承', level, num1: '5' });
      window.dealListview!(page, page.bill.groups!);
      const [{ details, infos }] = page.detailList as [DetailCard];
      expect([Number(infos.pNum.value), String(details[0]!.value), details[0]!.text]).toEqual([5, level, `${level}级`]); // prettier-ignore
      expect(details[0]!.source).toEqual({ options });
    }
  },
);

test('a choice that was made on a card leaves its row the options', () => {
  const columns = { title: {}, level: { uitype: 'selectbox', display: 'editable' } };
  const page = openEditor({ groups: [detailGroup(columns, [['轴承', choice]])] });
  page.detailList[0]!.details[0]!.value = 3;
  page.details.writeCards();
  window.dealListview!(page, page.bill.groups!);
  const [{ value, text, source }] = page.detailList[0]!.details as [Field];
  expect([Number(value), text, source]).toEqual([3, '3级', { options }]);
});
