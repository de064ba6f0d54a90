import { expect, test } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import './scripts/view/sales/pages/repair/mobilerepairsignconfirm';

test.each([
  ['@num @unit', '5  个'],
  ['@num', '5'],
  ['@none @unit', '  个'],
  ['@none', ''],
  [' @num', 'x'],
  ['script:f(@num)', 'x'],
  [undefined, 'x'],
])('a column of the format "%s" shows "%s"', (formathtml, text) => {
  const columns = { amount: { display: 'readonly', formathtml }, '-num': {}, '-unit': {} };
  const page = openEditor({ groups: [detailGroup(columns, [['x', 5, '个']])] });
  expect(page.detailList[0]!.infos.pInfos[0]!.value).toBe(text);
});
