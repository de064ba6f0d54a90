import { flushPromises, mount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import type { NamedCard } from '@/cards/card';
import { listOf, openList, posted } from '@/list/fake-list';
import { lastRequest } from '@/shell/fake-post';
import type { Cell, ColumnHeader } from '@/shell/page-document';
import { WarningList } from './warning-list';
import WarningCard from './WarningCard.vue';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => void posted.mockReset());

const column = (dbname: string, title: string, numbit?: number): ColumnHeader => ({
  dbname,
  title,
  ...(numbit !== undefined && { typejson: JSON.stringify({ numbit }) }),
});

async function show(headers: ColumnHeader[], row: Cell[]): Promise<string> {
  const { page } = openList(listOf([row], headers), { page: new WarningList() });
  await flushPromises();
  const card = mount(WarningCard, { props: { page, card: page.list[0] as NamedCard, position: 0 } });
  return card.html();
}

test('a card shows the lower limit, or else the upper one, in the colour that the server sends', async () => {
  const upper = await show(
    [
      column('title', '名称'),
      column('alert2', '上限', 2),
      column('per2', '紧急', 0),
      column('MobBgColor', '颜色'),
    ],
    ['螺栓', 5, 7, '#FF0000'],
  );
  for (const part of ['螺栓', '上限', '5.00', '紧急', '>7<', 'color: rgb(255, 0, 0)'])
    expect(upper).toContain(part);
  const both = await show([column('alert1', '下限'), column('alert2', '上限')], ['', 8]);
  expect(both).toContain('下限');
  expect(both).toContain('8');
});

test('what stands beside a missing column stays on its side', async () => {
  const columns = ['order1', 'ProductRoles', 'kuNum'].map((name) => column(name, name));
  document.body.innerHTML = await show(columns, ['P1', '成品', 5]);
  const halves = [...document.querySelectorAll('div.warning-lines > span')];
  expect(halves.map(({ textContent }) => textContent)).toEqual(['order1P1', '', 'ProductRoles成品', 'kuNum5']); // prettier-ignore
});

test('the first tab brings its own columns once, and the rows that come late for the others are dropped', async () => {
  const sstabs = [{ title: '下限', url: 'lower.ashx' }, { title: '上限', url: 'upper.asp' }]; // prettier-ignore
  const sorts = { id: 'order', value: 'x', sortoptions: [{ n: '按日期排序(升)', v: 'A' }, { n: '按日期排序(降)', v: 'a' }, { n: '按名称排序(降)', v: 'n' }] }; // prettier-ignore
  const headers = [column('own', '自有')];
  const report = { sstabs, sorts, listview: listOf([], headers) };
  let late!: (rows: unknown) => void;
  const first = new Promise((resolve) => (late = resolve));
  posted.mockImplementation(async (_, envelope) =>
    String(envelope).includes('ReportCallBack')
      ? listOf([['new']], headers)
      : { header: {}, body: { report } },
  );
  const { page } = openList(first, { page: new WarningList(), report: { sstabs, sorts } });
  await flushPromises();
  late(listOf([['late', 1]]));
  await flushPromises();
  expect([posted.mock.calls.length, (page.list as NamedCard[]).map(({ dic }) => dic.own?.text)]).toEqual([
    3,
    ['new'],
  ]);
  expect(lastRequest().url).toMatch(/lower\.ashx$/);
  expect(page.sortData).toMatchObject({
    sortVal: '',
    sorts: [{ name: '日期', val: ['A', 'a'], selVal: '' }],
  });
});
