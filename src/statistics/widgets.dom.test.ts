/*
 * Mounts the ranking list and the progress bar alone, with fixed props, and checks what they show
 * and emit. The arithmetic of the handle is checked without a component, on a bar 300 wide.
 */
import { mount } from '@vue/test-utils';
import { beforeEach, expect, test } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { handlePlace, moveHandle } from './prog-bar';
import ProgBar from './ProgBar.vue';
import type { RankingSettings } from './ranking';
import RankingList from './RankingList.vue';

// Vitest takes a function returned from here as a clean-up; void makes sure that nothing is
// returned.
beforeEach(() => void openFakePage());

const settings: RankingSettings = {
  rankName: '排行榜',
  heightH: '3.06rem',
  isZuArr: true,
  tabZuArr: [
    { type: 1, caption: 'A' },
    { type: 2, caption: 'B' },
  ],
  isTypeMon: true,
  tyoeMon: '交通费',
  isTypeDate: true,
  typeDate: '本月',
  isHeader: true,
  header: ['排名', '名称', '毛利'],
  isProgbar: false,
};

test('a ranking shows its podium, its list from the fourth on, and tells of every tap', async () => {
  const [first, second, fourth] = ['a', 'b', 'd'].map((name) => ({ name, value: `${name}1` }));
  const view = mount(RankingList, {
    props: { obj: settings, toparr: [first!, second!], downarr: [{ ...fourth!, MobBgColor: 'red' }] },
  });
  // The texts run together: name, value, then place, so a, a1 and 1. In the list the place comes
  // first and starts at 4.
  expect(view.findAll('.podium > li').map((place) => place.text())).toEqual(['aa11', 'bb12']);
  expect(view.text()).toContain('统计时间 本月');
  const row = view.find('.ranking-entry');
  expect([row.text(), row.find('.ranking-value').attributes('style')]).toEqual(['4dd1', 'color: red;']);
  await row.trigger('click');
  await view.find('.place-2 button').trigger('click');
  expect(view.emitted('listobj')).toEqual([[{ ...fourth, MobBgColor: 'red' }], [second]]);

  const tabs = view.findAll('[role=tab]');
  // The same tab is tapped twice, and both taps are told.
  for (const place of [1, 1]) await tabs[place]!.trigger('click');
  expect(view.emitted('typezu')).toEqual([[settings.tabZuArr[1]], [settings.tabZuArr[1]]]);
  expect(tabs.map((tab) => tab.attributes('aria-selected'))).toEqual(['false', 'true']);
});

test('a progress bar is filled as far as it says; its handle stays on it', () => {
  expect(mount(ProgBar, { props: { curs: '4.120000%' } }).text()).toBe('4.120000%');
  expect(mount(ProgBar).text()).toBe('');
  // The handle sits five points before the figure: 50% puts it at 45%, and 4.12% would fall below
  // zero and stays at 0%.
  expect(['4.120000%', '120%', '50%'].map((text) => handlePlace(text, 300))).toEqual(['0%', '100%', '45%']);
  // The other way round, 97.5 of 300 is 32.5%, shown as 37.5%. Positions outside the bar are held
  // between 0% and 95%.
  expect([-20, 97.5, 999].map((left) => moveHandle(left, 300))).toEqual([
    { handle: '0.00%', shown: '5.00%' },
    { handle: '32.50%', shown: '37.50%' },
    { handle: '95.00%', shown: '100.00%' },
  ]);
});
