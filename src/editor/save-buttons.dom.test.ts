import { expect, test } from 'vitest';
import { openEditor } from './fake-editor';

test('saving with a further bill concerns one save only', () => {
  const mark = { dbname: 'iscontinue', value: 0 };
  const page = openEditor({ groups: [{ fields: [mark] }] });
  const saves: unknown[] = [];
  document.body.innerHTML = '<div id="top-btns"><a taction="other"></a><a taction="bill.dosave"></a></div>';
  const tool = document.querySelector<HTMLElement>('[taction="bill.dosave"]')!;
  tool.addEventListener('click', () => {
    saves.push([page.bill.groups![0]!.fields[0]!.value, window.doSaveNext]);
    window.doSaveNext = undefined;
  });
  page.cfmBtnEventNext();
  page.cfmBtnEvent();
  page.saveAndNext();
  page.cfmBtnEvent();
  expect(saves).toEqual([
    [1, 'bill.dosave.next'],
    [0, undefined],
    [1, undefined],
    [0, undefined],
  ]);
});
