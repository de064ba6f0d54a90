import { beforeEach, expect, test, vi } from 'vitest';
import type { CardItem, LayoutField, ListCard, RowTable } from '@/cards/card';
import type { CardHost } from '@/cards/card-host';
import { openFakePage } from '@/shell/fake-page';

beforeEach(() => {
  openFakePage();
  vi.resetModules();
});

const scripts = {
  projects: () => import('./scripts/view/salesmanage/chance/list'),
  contracts: () => import('./scripts/view/salesmanage/contract/billlist'),
  customers: () => import('./scripts/view/salesmanage/custom/list'),
  contacts: () => import('./scripts/view/salesmanage/person/list'),
  repairs: () => import('./scripts/view/salesmanage/repair/deallist'),
  services: () => import('./scripts/view/salesmanage/service/list'),
};

/** The card of a row whose cells read "0", "1" and so on, as its layout says of some of them. */
async function cardOf(
  list: keyof typeof scripts,
  { title = '', tab = 0, fields = {} as Record<number, LayoutField>, cells = {} as Record<number, string> },
): Promise<ListCard> {
  await scripts[list]();
  const places = Array.from({ length: 9 }, (_, place) => place);
  const named = { opens: '_url', spMan: '李丽华', UrgentType: '1' };
  const table: RowTable = {
    cols: [...places.map((place) => `c${place}`), ...Object.keys(named)].map((id) => ({ id })),
    rows: [[...places.map((place) => cells[place] ?? String(place)), ...Object.values(named)]],
    layout: {
      url: 'row?id={@c0}',
      action: '{@c3}',
      fields: places.map((place) => ({ text: `{@c${place}}`, ...fields[place] })),
    },
  };
  const page = {
    list: [],
    topbar: { topbarTitle: title },
    groupIndex: tab,
    testStatus: (word: string) => word,
  } as Partial<CardHost> as CardHost;
  const { dealPageData } = window as unknown as ListHooks;
  dealPageData!({ header: {}, body: { source: { table } } } as never, page);
  return page.list[0]!;
}

const words = (items: CardItem[]) =>
  items.map(({ caption, text }) => (caption ? `${caption}：${String(text)}` : text)).join(' ');

const link = { url: 'open?id={@c0}', action: '{@opens}' };

test.each([
  ['projects', '项目', 0, '0 5', '', '项目编号：1 发现日期：2 3 4 6 7 8', ''],
  ['projects', '待审批项目', 0, '0', '5', '发现日期：2 3 4 下级审批人：6 7 8', ''],
  ['projects', '项目池', 0, '0 5', '2', '项目编号：1 3 发现日期：4 6', '7'],
  ['contracts', '合同', 0, '0', '5', '1 2 3 4 6 8', '7'],
  ['contracts', '待审批合同', 0, '0', '4', '1 3 审批人员：5 6 8', '7'],
  ['contracts', '到期合同', 0, '0 5', '', '1 2 3 4 6 距离：7', ''],
  ['customers', '客户', 0, '0 1', '', '2 3 职务：4 5 6 7 8', ''],
  ['customers', '客户池', 0, '0', '1', '2 3 4 放弃日期：5 6', '7'],
  ['customers', '待审核客户', 0, '0 1', '3', '2 审核人员：4 5 6 7 8', ''],
  ['customers', '已保护客户', 0, '0 1', '', '2 3 保护期限：还剩 4 5 6 7 8', ''],
  ['customers', '客户审核', 0, '0 1', '', '2 3 审批人员：4 5 6 7 8', ''],
  ['contacts', '联系人', 0, '0 3', '', '职务：1 2 4 5 6 7 8', ''],
  ['contacts', '联系人', 1, '0 1', '', '2 3 距离生日：4 5 6 7 8', ''],
  ['repairs', '维修单', 0, '0 1', '3', '2 4 6 7 8', ''],
  ['services', '售后服务', 0, '0 1', '4', '2 3 售后日期：5 6 7 8', ''],
] as const)(
  'a card of %s titled %s, tab %i, has each text in its place',
  async (list, title, tab, headers, status, fields, buttons) => {
    const card = await cardOf(list, { title, tab, fields: { 7: link } });
    expect({
      headers: words(card.headers),
      status: words(card.status),
      fields: words(card.fields),
      buttons: words(card.buttons),
    }).toEqual({ headers, status, fields, buttons });
    expect(card.sourceData).toMatchObject({ url: 'row?id=0', hasPower: '3' });
  },
);

test('a contract shows its picture, whether it is urgent, and buttons that its layout marks as such', async () => {
  const card = await cardOf('contracts', {
    title: '合同',
    fields: {
      1: { type: 'text' },
      3: { caption: '产品图片' },
      4: { text: '{@c4}', uitype: 'bill.button.link', url: 'a', action: '_url' },
      5: { text: '{@spMan}' },
      8: { text: '{@c8}', type: 'message', url: 'b', action: '{@c0}' },
      6: { text: '{@UrgentType}{@c6}' },
    },
    cells: { 3: 'upload/1.png' },
  });
  expect(card.avatar).toMatchObject([{ text: expect.stringContaining('/upload/1.png') }]);
  expect(words(card.fields)).toMatch(/^合同编号：1 2 产品图片：\S+upload\/1.png 当前审批人：\S+ \S+$/);
  expect([words(card.buttons), card.showOrderUrgentLabel]).toEqual(['4', '0']);
  const urgent = await cardOf('contracts', { fields: { 4: { text: '{@UrgentType}' } } });
  expect([words(urgent.fields), urgent.showOrderUrgentLabel]).toEqual(['1 2 3 6 8', '1']);
});

test('customers open a link where the row says so and there is a text; a button keeps its question', async () => {
  const fields = {
    2: link,
    3: { ...link, action: '_url' },
    7: { ...link, type: 'message', remark: '确定领取？' },
    8: link,
  };
  const { fields: lines, buttons } = await cardOf('customers', { title: '客户池', fields, cells: { 8: '' } });
  expect(lines.filter(({ url }) => url)).toMatchObject([{ text: '2', url: 'open?id=0' }]);
  expect(buttons).toMatchObject([{ text: '7', remark: '确定领取？' }]);
  expect(buttons).toHaveLength(1);
});
