import { mount, type VueWrapper } from '@vue/test-utils';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { BottomTools } from '@/document/sales-discount';
import { fieldComponents } from '@/fields/components';
import { leavePage } from '@/shell/leaving';
import type { BottomButton } from './bottom-bar';
import BottomBar from './BottomBar.vue';
import { field, openFakeBill } from './fake-bill';
import MessageDialog from './MessageDialog.vue';
import { SecondaryDialog } from './secondary-dialog';
import TopBar from './TopBar.vue';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

let shown: VueWrapper[] = [];
const show: typeof mount = ((component: never, options: object) => {
  const wrapper = mount(component, { attachTo: '#app', global: { components: fieldComponents }, ...options });
  shown.push(wrapper);
  return wrapper;
}) as never;

beforeEach(() => {
  openFakeBill({ caption: '采购添加' });
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  for (const wrapper of shown.splice(0)) wrapper.unmount();
});

it('the top bar runs the tools that page code clicks, its menu open or not', async () => {
  const tools = [{ dbname: 'bill.doscan', cmdkey: 'bill.doscan' }, { dbname: 'secret', visible: false }, {}];
  const bar = show(TopBar, { props: { topbar: { tools } } });
  document.querySelector<HTMLElement>('#top-btns [taction="bill.doscan"]')!.click();
  expect(bar.emitted('btnclick')).toHaveLength(1);
  expect(bar.findAll('.tools-item')).toHaveLength(2);

  // The phone's back key closes the menu, not the page.
  await bar.find('[aria-expanded]').trigger('click');
  const back = new KeyboardEvent('keydown', { key: 'Escape', cancelable: true });
  expect(document.dispatchEvent(back)).toBe(false);
  await vi.advanceTimersByTimeAsync(0);
  expect(bar.find('.tools-menu').isVisible()).toBe(false);
});

it('a tool on its own can be moved, and a touch that the system takes away moves nothing later', () => {
  vi.stubGlobal('ontouchstart', null);
  const props = {
    topbar: { tools: [{ dbname: 'bill.doscan', cmdkey: 'bill.doscan' }] },
    buttonDraggable: true,
  };
  const bar = show(TopBar, { props });
  const tool = bar.find<HTMLElement>('[taction]').element;
  Object.assign(tool.style, { left: '10px', top: '20px' });
  const touch = (type: string, clientX = 0, clientY = 0) =>
    tool.dispatchEvent(
      Object.assign(new Event(type, { bubbles: true }), { touches: [{ clientX, clientY }] }),
    );
  for (const [x, y, end] of [
    [3, 2, 'touchend'],
    [4, 2, 'touchend'],
    [0, 0, 'touchcancel'],
  ] as const) {
    touch('touchstart');
    touch('touchmove', x, y);
    touch(end);
  }
  touch('touchmove', 50, 50);
  touch('touchend');
  vi.unstubAllGlobals();
  expect([tool.style.left, tool.style.top]).toEqual(['14px', '22px']);
  expect(bar.emitted('btnclick')).toHaveLength(1);
});

it('the dialog shows one question after the other, and keeps what the page left in it', async () => {
  const wrapper = show(MessageDialog, {});
  const dialog = wrapper.vm;
  const texts = () => wrapper.findAll('.msg-title, .message-button').map((part) => part.text());
  const isOpen = () => wrapper.find('.msg-mask').isVisible();

  dialog.creatDialog({ type: 'del', title: '删除此行?' });
  await vi.advanceTimersByTimeAsync(0);
  expect(texts()).toEqual(['删除此行?', '取消', '删除']);
  expect(document.body.className).toContain('no-scroll');

  dialog.creatDialog({ title: '已保存', urlSp: 'a.ashx', params: { ord: 1 } });
  await vi.advanceTimersByTimeAsync(0);
  expect(texts()).toEqual(['已保存', '确定']);
  await wrapper.find('.message-sure').trigger('click');
  expect(wrapper.emitted('sure')).toHaveLength(1);
  expect([dialog.urlSp, dialog.params, isOpen()]).toEqual(['a.ashx', { ord: 1 }, false]);
  expect(document.body.className).not.toContain('no-scroll');

  dialog.creatDialog({ title: '继续?', cancelButton: true });
  dialog.leaveEvent();
  expect([dialog.isShow, wrapper.emitted('cancel')]).toEqual([false, [[]]]);
});

it('the dialog with fields has the titles of a sheet on its buttons, and the captions of a panel', () => {
  const dialog = new SecondaryDialog(vi.fn());
  const buttons = [
    { title: '否', caption: '取消删除' },
    { title: '是', caption: '删除' },
  ];
  const texts = [{ commandbuttons: buttons }, { tools: buttons }].map((record) => {
    dialog.creatDialog(record);
    return [dialog.cancelButtontxt, dialog.sureButtontxt];
  });
  expect(texts).toEqual([
    ['否', '是'],
    ['取消删除', '删除'],
  ]);
});

const settle: BottomButton = { text: '去结算', type: 'confirm' };
const discount: BottomButton = { caption: '优惠', type: 'discount' };
const save: BottomButton = { title: '保存' };

function showBar(more: Partial<BottomTools> = {}): {
  bar: VueWrapper;
  tap: (place: number) => Promise<void>;
} {
  window.btmToolsBtnEvent = vi.fn();
  const datas = { info: { nums: 3, price: '0.00' }, btns: [settle, discount, save], ...more };
  const bar = show(BottomBar, { props: { datas } }) as VueWrapper;
  const tap = async (place: number) =>
    void (await bar.findAll('#tools-btns button')[place]!.trigger('click'));
  return { bar, tap };
}

it('the bottom bar hands a tap to the page, and lets no second one follow at once', async () => {
  const { tap } = showBar();
  await tap(2);
  await tap(2);
  expect(window.btmToolsBtnEvent).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(3000);
  await tap(0);
  expect(window.btmToolsBtnEvent).toHaveBeenCalledTimes(1);
  // What was tapped is yet to come: who goes back doesn't leave without it.
  const close = vi.fn();
  void leavePage(close);
  await vi.advanceTimersByTimeAsync(1000);
  expect(window.btmToolsBtnEvent).toHaveBeenLastCalledWith(settle);
  expect(close).not.toHaveBeenCalled();
  vi.advanceTimersByTime(3000);
});

it('the bottom bar fetches the discount fields once, then hides and shows them', async () => {
  const preferentialInfo = [] as NonNullable<BottomTools['preferentialInfo']>;
  const { tap } = showBar({ preferentialInfo });
  // There may be none yet.
  window.showYHlayer = () => undefined;
  await tap(1);
  vi.advanceTimersByTime(3000);
  window.showYHlayer = () => field('c_zk', 1, { uitype: 'numberbox', visible: true });
  const states: unknown[] = [];
  for (let taps = 0; taps < 3; taps++) {
    await tap(1);
    vi.advanceTimersByTime(3000);
    states.push(preferentialInfo.map(({ visible }) => visible));
  }
  expect(states).toEqual([[true], [false], [true]]);
  delete window.showYHlayer;
});

it('the bottom bar shows an amount only when there is one', () => {
  const textOf = (info: BottomTools['info']) => showBar({ info }).bar.find('#tools-infos').text();
  expect(textOf({ nums: 3, price: '0.00' })).toBe('数量 3￥0.00');
  expect(textOf({ nums: 3, price: 0 })).toBe('数量 3');
  expect(showBar({ btns: [] }).bar.find('.bottom-bar').exists()).toBe(false);
});
