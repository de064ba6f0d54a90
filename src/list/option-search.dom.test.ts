/*
 * Takes the option page from the field's data to the message it answers with. The render function
 * is empty, so only state and effects are checked.
 */
import { expect, test, vi } from 'vitest';
import { languageText, openFakePage } from '@/shell/fake-page';
import { mountPage } from '@/shell/page';
import type { WindowExtras } from '@/shell/surface';
import { OptionSearch } from './option-search';

test('a part of a name finds the option, which goes to the field as it is', () => {
  const options = [
    { n: 'A1', v: 1, unit: 'm' },
    { n: 'a1', v: 2 },
    { n: 'B', v: 3 },
  ];
  const extras = { datas: { title: '工位', source: { options } }, cbname: 'search1' };
  openFakePage(extras as WindowExtras, { language: languageText({ 请选择: 'Choose', 工位: 'station' }) });
  const [sent, toast, close] = [vi.fn(), vi.fn(), vi.fn()];
  app.sendMessage = sent;
  Object.assign(ui, { toast, close });
  const page = mountPage(new OptionSearch(), { render: () => null });
  page.show();

  // Marks B, which searchKey must unmark; otherwise save would send an option that is no longer
  // shown.
  page.marked = page.shown[2];
  page.searchKey('A');
  // The search minds case, so a1 stays out.
  expect(page.shown.map(({ n }) => n)).toEqual(['A1']);
  page.save();
  expect([toast.mock.calls, sent.mock.calls]).toEqual([[['Choose station']], []]);

  page.marked = page.shown[0];
  page.save();
  // A second tap on save must neither send nor close again.
  page.save();
  expect(sent.mock.calls).toEqual([['search1', options[0]]]);
  expect(close).toHaveBeenCalledOnce();
});
