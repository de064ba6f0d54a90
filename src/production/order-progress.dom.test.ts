import { beforeEach, expect, test, vi } from 'vitest';
import { languageText, openFakePage } from '@/shell/fake-page';
import type { Group, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { OrderProcesses } from './order-processes';
import { OrderProgress } from './order-progress';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

beforeEach(() => vi.resetAllMocks());

const url = 'http://erp.example/sysn/view/produce/ProductionOrderProgressDetail.ashx?ord=1';

function open<Page extends OrderProgress | OrderProcesses>(
  page: Page,
  groups: Group[],
  language?: string,
): Page {
  const cmdbuttons = [{ title: '高级检索' }, { title: '打印' }, { title: '旧', visible: false }];
  const bill = { ui: { title: '进度详情' }, cmdbuttons, groups };
  const qvml = { header: { virpath: '../../../' }, body: { bill }, url } as PageDocument;
  openFakePage({ qvml, url }, { hosturl: 'http://erp.example/sysa', language: language ?? null });
  ui.CQVMLPageHandle = vi.fn();
  page.onPageLoad();
  return page;
}

const table = (words: string[]) =>
  [
    `<table><tr><td>${words[0]}：</td><td> 20 小时</td>`,
    `<td>${words[1]}：</td><td>5&nbsp;小时</td>`,
    `<div style="width:25%">25.00%</div>`,
    `<td>${words[2]}</td><td>：600</td>`,
    `<td>@ETRR</td><a url='../a/Output.ashx?ord=1'>10.5%</a><td>${words[3]}：63</td>`,
    '</table>',
  ].join('</tr>');

const ring = { dbname: 'ETRR', nodegroups: [{ nodes: [{ data: 63 }, { data: '537' }] }] };
const lines = (typejson?: string): Group => ({
  title: '产品',
  fields: [{ listview: { headers: [{}, {}, {}, { typejson }], rows: [['7', '电机', '生产中']] } }],
});

test('an order shows its hours and its output, and leads on from them', async () => {
  const words = ['总需工时', '已用工时', '核定产量', '完成产量'];
  const link = JSON.stringify({ url: 'ProductionOrderProcessList.ashx?ord=@cells[ID]' });
  const page = open(new OrderProgress(), [
    { title: '进度', fields: [{ formathtml: table(words), children: [{ dbname: 'x' }, ring] }] },
    lines(link),
  ]);
  expect(page.entries.map(({ type, title, content }) => [type, title, content])).toEqual([
    ['string', '总需工时', '20小时'],
    ['string', '已用工时', '5小时'],
    ['progress', '', '25.00%'],
    ['string', '核定产量', '600'],
    ['string', '完成产量', '63'],
  ]);
  expect([page.percent, page.thirdTitle]).toEqual(['10.5', '']);
  expect(page.ringValues).toEqual([{ value: 63 }, { value: 537 }]);
  expect(page.topbar.tools.map(({ title }) => title)).toEqual(['打印']);

  posted.mockResolvedValue({ body: {} });
  await page.clickPercent();
  await page.itemClick(page.products[0]!);
  const folder = 'http://erp.example/sysn/view/';
  expect(posted.mock.calls.map(([address]) => address)).toEqual([
    `${folder}a/Output.ashx?ord=1`,
    `${folder}produce/ProductionOrderProcessList.ashx?ord=7`,
  ]);
});

test('the rows are known by their words in the language of the user', () => {
  const english = { 总需工时: 'Hours needed', 完成产量: 'Finished output' };
  const words = ['Hours needed', '', '', 'Finished output'];
  const page = open(
    new OrderProgress(),
    [{ fields: [{ formathtml: table(words) }] }, lines()],
    languageText(english),
  );
  expect(page.entries.map(({ title }) => title)).toEqual(['Hours needed', '', 'Finished output']);
  expect([page.ring, page.products[0]!.link]).toEqual([undefined, '']);
});

test('a process has its figures, each under the caption before its cell', () => {
  const captions = ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h', 'i', 'j'].map((text, colindex) => ({
    text,
    colindex,
  }));
  const row = [1, 'PG1', '总装', '50.00%', 4, 5, 6, 7, 8, 0];
  const listview = { headers: [], rows: [row], vheaders: [captions] };
  const page = open(new OrderProcesses(), [
    { title: '甲', fields: [{ listview }] },
    { title: '乙', fields: [{ listview: { headers: [], rows: [] } }] },
  ]);
  const [{ steps }, empty] = page.groups as [(typeof page.groups)[0], (typeof page.groups)[0]];
  expect(empty.steps).toEqual([]);
  expect(steps[0]).toMatchObject({ title: '总装', head: { caption: 'c', text: '50.00%' }, share: 50 });
  const shown = steps[0]!.figures.map(({ caption, text }) => caption + text).join();
  expect(shown).toBe('d4,e5,f6,g7,h8,i0');
});
