import { beforeEach, expect, test, vi } from 'vitest';
import { type FakeList, openList, posted, rowOf, summary } from '@/list/fake-list';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset());

/** Opens a list of one row. */
async function open(
  cells: Parameters<typeof rowOf>[0],
  options?: Parameters<typeof openList>[1],
): Promise<FakeList & { card: ReturnType<typeof summary> }> {
  const opened = openList(Promise.resolve(rowOf(cells)), options);
  await vi.waitFor(() => expect(opened.page.list).toHaveLength(1));
  return { ...opened, card: summary(opened.page.list[0]!) };
}

const opens = (linkurl: string) => ({ mobileui: { linkurl } });

test('a quotation has a button where it can be approved', async () => {
  await import('./scripts/view/sales/price/pricemobilelist');
  const cardWith = async (cell: string) => {
    const { card } = await open({
      0: ['主题', '报价1', opens('details?ord={@c0}')],
      1: ['人员', '张三', opens('staff')],
      2: ['客户', '岫川', opens('customer?name={@c2}')],
      5: ['状态', '待审批|已发送'],
      7: ['审批', cell],
    });
    return card;
  };
  const link = (text: string) =>
    `<a onclick="event.stopPropagation();app.OpenUrl('approve.ashx?ord=1&amp;a=2',1,'x')"> ${text} </a>`;
  expect(await cardWith(link('审批'))).toEqual({
    titles: ['报价1', '张三'],
    status: ['待审批 ing', '已发送 success'],
    lines: { 客户: '岫川' },
    buttons: [['审批', 'approve.ashx?ord=1&a=2']],
    url: 'details?ord=报价1',
  });
  expect(await cardWith(link('详情'))).toMatchObject({ lines: { 审批: link('详情') }, buttons: [] });
  expect(await cardWith('审批')).toMatchObject({ lines: { 审批: '审批' }, buttons: [] });
  expect((await cardWith('')).lines).not.toHaveProperty('审批');
});
