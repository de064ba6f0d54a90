import { mount } from '@vue/test-utils';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { nextTick } from 'vue';
import { openFakePage } from '@/shell/fake-page';
import { ListPulls, type ScrollAreaMethods } from './scroll-area';
import ScrollArea from './ScrollArea.vue';

beforeEach(() => void openFakePage());
afterEach(() => vi.restoreAllMocks());

type Move = [y: number, isAtTop: boolean, isAtEnd: boolean];
const [top, end, between, short] = [
  [true, false],
  [false, true],
  [false, false],
  [true, true],
] as const;

test.each<[string, Move[], number, string | undefined]>([
  [
    'a short pull at the top',
    [
      [100, ...top],
      [120, ...top],
    ],
    20,
    undefined,
  ],
  [
    'a long pull at the top',
    [
      [100, ...top],
      [400, ...top],
    ],
    50,
    'pullup',
  ],
  [
    'a long pull that has gone back',
    [
      [100, ...top],
      [140, ...top],
      [110, ...top],
    ],
    10,
    'pullup',
  ],
  [
    'a pull at the end',
    [
      [400, ...end],
      [360, ...end],
    ],
    -40,
    'pulldown',
  ],
  [
    'scrolling to the top',
    [
      [100, ...between],
      [300, ...top],
      [310, ...top],
    ],
    10,
    undefined,
  ],
  [
    'a pull on a list without an end below',
    [
      [400, ...short],
      [300, ...short],
    ],
    0,
    undefined,
  ],
])('%s', (_, moves, shift, event) => {
  const pulls = new ListPulls(() => true);
  pulls.touch();
  for (const move of moves) pulls.move(...move);
  expect([pulls.shift, pulls.release()]).toEqual([shift, event]);
  expect(pulls.shift).toBe(event ? shift : 0);
});

test('nothing is pulled while the page is loading, nor more asked for where there is none', () => {
  const pulls = new ListPulls(() => false);
  for (const y of [400, 300]) pulls.move(y, ...end);
  expect([pulls.shift, pulls.release()]).toEqual([0, undefined]);
  for (const y of [100, 200]) pulls.move(y, ...top);
  pulls.release();
  for (const y of [100, 200]) pulls.move(y, ...top);
  expect(pulls.release()).toBeUndefined();
  pulls.loadEnd();
  expect([pulls.isLoading, pulls.shift]).toEqual([false, 0]);
});

test('more is asked for when the end comes near, once for each answer', async () => {
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(500);
  const height = vi.spyOn(HTMLElement.prototype, 'scrollHeight', 'get').mockReturnValue(800);
  const area = mount(ScrollArea, { props: { hasmore: true, pagedatas: { recordcount: 60 } } });
  const { loadEnd } = area.vm as unknown as ScrollAreaMethods;
  const asked = () => area.emitted('pulldown')?.length ?? 0;
  expect(asked()).toBe(1);

  // A failure: the page record is the same. The user is asked, not the server.
  loadEnd();
  await nextTick();
  await area.find('.scroll-box').trigger('scroll');
  expect([asked(), area.text()]).toEqual([1, '加载失败，点击重试共60条']);
  await area.find('button.scroll-end').trigger('click');
  expect(asked()).toBe(2);

  height.mockReturnValue(4000);
  loadEnd();
  await area.setProps({ pagedatas: { recordcount: 60 } });
  expect(asked()).toBe(2);
  height.mockReturnValue(900);
  await area.find('.scroll-box').trigger('scroll');
  expect(asked()).toBe(3);

  loadEnd();
  await area.setProps({ hasmore: false, pagedatas: { recordcount: 60 } });
  expect(area.text()).toBe('没有更多数据了~共60条');
  await area.setProps({ pagedatas: { recordcount: 0 } });
  expect([area.text(), asked()]).toEqual(['没有信息共0条', 3]);
});
