import { mount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { fieldComponents } from '@/fields/components';
import { frameComponents } from '@/frame/components';
import { registerCommands } from '@/shell/commands';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { Cell, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import { currentWindow, windowDocument } from '@/shell/surface';
import { mergedCommands, MergedLines } from './merged-lines';
import MergedLinesView from './MergedLinesView.vue';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void vi.mocked(post).mockReset());

const columns = {
  '-id': { cansave: 1 },
  place: { uitype: 'linkbox', display: 'readonly' },
  unNum1: { uitype: 'numberbox', display: 'readonly', numbit: 1 },
  num1: { uitype: 'numberbox', display: 'editable', cansave: 1 },
} as const;
const link = '__json:{"fieldvalue":"9","text":"","links":[{"title":"总装","url":""}]}';

/** Opens the page for the third line of a requisition, and notes what the user gets to see of it elsewhere. */
function open(rows: Cell[][] | null = [], query = '') {
  const page = new MergedLines();
  const url = `http://erp/Pages/Material/MobileOrdersAddMergeList.ashx${query}`;
  openEditor(
    {
      ui: { title: '合并明细' },
      groups: rows?.length === 0 ? [] : [detailGroup(columns, rows as Cell[][], { defvalue: 'x' })],
    },
    { page, url, script: () => registerCommands(mergedCommands) },
  );
  Object.assign(windowDocument()!, { rowIndex: 2 });
  const seen: unknown[][] = [];
  app.sendMessage = (...message) => void seen.push(message);
  ui.toast = (text) => void seen.push(['toast', text]);
  currentWindow()!.close = () => void seen.push(['close']);
  return { page: window.newApp as MergedLines, seen };
}

const saved = (single: object[]) =>
  `saveMergeData(3.5,"data","8,9","",${JSON.stringify(JSON.stringify(single))})`;
const sent = { num1: 3.5, listData: 'data', listIds: '8,9', pIds: '', rowIndex: 2 };

test('merged lines are summed up, changed and dropped; what the server makes of them reaches the form', async () => {
  const { page, seen } = open([[8, link, 4, 1.5], [9, '', 1, 2]]); // prettier-ignore
  expect([page.totalsum, page.unTotalsum, page.isModify]).toEqual(['3.50', '5.00', false]);
  expect(page.detailList[0]!.details[0]).toMatchObject({ value: '9', text: '总装' });
  Object.assign(page.detailList[1]!.details[2]!, { value: '3' });
  page.updateProduct();
  expect([page.totalsum, page.unTotalsum]).toEqual(['4.50', '5.00']);

  vi.mocked(post).mockResolvedValueOnce({
    header: {},
    body: { callback: { scripttext: saved([{ num1: 1 }]) } },
  } as PageDocument);
  await page.save();
  expect(lastRequest()).toMatchObject({ model: 'Bill', action: 'init', cmdkey: 'SysBillSave' });
  expect(lastRequest().pairs.map(([name]) => name)).toEqual(['lines', '__billuiinfo', '__uilayout']);
  expect(valueOf('lines')).toContain('9\u0001\u00033');
  expect(seen.splice(0)).toEqual([['MobileOrdersAddMergeList', sent], ['close']]);

  page.deleteitem(0);
  expect([page.totalsum, page.unTotalsum, page.lvw!.rows.length]).toEqual(['3.00', '1.00', 1]);
  runServerScript(saved([{ num1: 1 }]));
  expect(seen.splice(0)).toEqual([
    ['MobileOrdersAddMergeList', sent],
    ['MobileDetailOptionDismiss', 2],
    ['MobileManuPlanPreAddMingxiData', { num1: 1, rowIndex: 2 }],
    ['close'],
  ]);

  page.deleteitem(0);
  await page.save();
  expect(seen).toEqual([['MobileDetailOption', 2], ['close']]);
  expect(post).toHaveBeenCalledOnce();
});

test('what is only read goes back as it came, though its fields are drawn with fewer decimals', async () => {
  const third = 0.333333333333;
  const { page } = open([7, 8, 9].map((id) => [id, link, third, 1]));
  const view = mount(MergedLinesView, {
    props: { page },
    global: { components: { ...fieldComponents, ...frameComponents } },
  });
  await vi.waitFor(() => expect(view.text()).toContain('0.3'));
  expect(page.unTotalsum).toBe('1.00');
  await view.get('input').setValue('2');
  await view.get('input').trigger('blur');
  expect(page.totalsum).toBe('4.00');
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: {} });
  await page.save();
  expect(page.lvw!.rows.map((row) => [...row])).toEqual([
    [7, link, third, '2.00'],
    [8, link, third, '1.00'],
    [9, link, third, '1.00'],
  ]);
  view.unmount();
});

test('texts go to the fields of their lines, the last one first; without lines the user reads them', async () => {
  vi.useFakeTimers();
  const { seen } = open([[8, '', 1, 1], [9, '', 1, 1]], '?ord=1'); // prettier-ignore
  expect((window.newApp as MergedLines).isModify).toBe(true);
  const script = 'ListView.SVR_ShowCellsVerifyInfo("lines","0,1","num1","一|@@|二")';
  runServerScript(script);
  vi.advanceTimersByTime(20);
  expect(seen).toEqual([['num1__1', '二']]);
  vi.advanceTimersByTime(10);
  expect(seen[1]).toEqual(['num1__0', '一']);
  vi.useRealTimers();
  const empty = open();
  expect(empty.page.totalsum).toBe(0);
  runServerScript(script);
  expect(empty.seen).toEqual([['toast', '一|@@|二']]);
  expect(open(null).page.totalsum).toBe('0.00');
});
