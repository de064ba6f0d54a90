/*
 * Clicks the status chips of a real list page and checks the filter that results. The page is put
 * on window.newApp before the chips are mounted, and its getListData is replaced, so that reloads
 * are counted and nothing is fetched.
 */
import { mount } from '@vue/test-utils';
import { reactive } from 'vue';
import { expect, it, vi } from 'vitest';
import { ListPage } from './list-page';
import StatusChips from './StatusChips.vue';

it('chosen statuses filter the list beside its other conditions, in place of a keyword', async () => {
  const page = reactive(new ListPage()) as ListPage;
  window.newApp = page as unknown as PageRoot;
  const load = (page.getListData = vi.fn(async () => {}));
  page.searchData.val = '螺栓';
  page.setSearchKey('螺栓');
  page.sortData.conditionVal0 = '[{"n":"Cate","t":"text","v":"1"},{"n":"SCStatus","t":"text","v":"0"}]';
  page.productStatus = ['待产', '在产', '完工'].map((n, v) => ({ n, v, select: v === 0 }));
  const chips = mount(StatusChips, { props: { datas: page.productStatus } }).findAll('button');
  const chosen = () =>
    JSON.parse(String(page.sortData.conditionVal)).map(({ n, v }: Record<string, string>) => n + v);

  await chips[0]!.trigger('click');
  // The first status starts chosen, so this click takes it away: its condition stays with an empty
  // value, and "Cate" is untouched.
  expect(chosen()).toEqual(['Cate1', 'SCStatus']);
  await chips[2]!.trigger('click');
  expect([chips[2]!.text(), chosen()]).toEqual(['完工2', ['Cate1', 'SCStatus2']]);
  expect(JSON.stringify(page.getQueryCondition())).not.toContain('螺栓');
  expect([page.SearchMode, page.searchData.val, load.mock.calls]).toEqual([1, '', [[{}], [{}]]]);
});
