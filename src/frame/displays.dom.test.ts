import { mount } from '@vue/test-utils';
import { beforeEach, expect, it, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { currentWindow } from '@/shell/surface';
import ProgressCircle from './ProgressCircle.vue';
import StepBar from './StepBar.vue';
import TabLine from './TabLine.vue';
import TabRow from './TabRow.vue';
import TopTitle from './TopTitle.vue';

beforeEach(() => void openFakePage());

it('each step shows who handled it and how, or who is to', () => {
  const step = { handleUser: '陈建国', handleTime: '09:30', handleResult: '结果', handleOpinion: '意见' };
  const types = ['1', 0, 2, 3, 4, 5, ''];
  const bar = mount(StepBar, { props: { progressda: types.map((type) => ({ ...step, type })) } });
  expect(
    bar.findAll('.step').map((one) => [one.classes()[1], ...one.findAll('p').map((p) => p.text())]),
  ).toEqual([
    ['passed', '陈建国09:30', '结果', '意见'],
    ['refused', '陈建国09:30', '结果', '意见'],
    ['returned', '陈建国09:30', '结果', '意见'],
    ['pending', '结果', '陈建国'],
    ['waiting', '陈建国', '结果'],
  ]);
});

it.each([
  [0, '0', '#e5e5e5', 282, '0%'],
  [50, '45.5', '#3480ff', 141, '45.5%'],
  [120, '120', '#2ba471', 0, '120%'],
  [-5, '-5', '#2ba471', 0, '-5%'],
])('a progress of %s is drawn as a ring', (progress, text, colour, offset, shown) => {
  const circle = mount(ProgressCircle, { props: { progress, text } });
  const ring = circle.findAll('circle')[1]!;
  expect([ring.attributes('stroke'), Number(ring.attributes('stroke-dashoffset')), circle.text()]).toEqual([
    colour,
    offset,
    shown,
  ]);
});

it('the tabs over a page count from 0, those over a chart from 1', async () => {
  const datas = [
    { caption: '全部', url: 'a', value: 'x' },
    { caption: '本月', url: 'b' },
  ];
  const line = mount(TabLine, { props: { datas } });
  for (const place of [1, 0, 0]) await line.findAll('button')[place]!.trigger('click');
  expect(line.emitted('tablinecur')).toEqual([
    [{ index: 1, ...datas[1] }],
    [{ index: 0, ...datas[0] }],
    [{ index: 0, ...datas[0] }],
  ]);
  expect(line.findAll('[aria-selected=true]').map((tab) => tab.text())).toEqual(['全部']);
  const row = mount(TabRow, { props: { datas } });
  await row.find('button').trigger('click');
  expect(row.emitted('type')).toEqual([[{ index: 1, url: 'a' }]]);
});

it('the title bar leads back, and has an icon only where there is one', async () => {
  const dataobj = { text: '销售分析', isshow: true, imgUrl: 'more.png' };
  const title = mount(TopTitle, { props: { dataobj } });
  const [back, more] = title.findAll('button');
  await more!.trigger('click');
  expect([title.text(), title.emitted('rightbtn')]).toEqual(['销售分析', [[]]]);
  await title.setProps({ dataobj: { text: '销售分析' } });
  expect(more!.isVisible()).toBe(false);
  const close = vi.spyOn(currentWindow()!, 'close');
  await back!.trigger('click');
  expect(close).toHaveBeenCalled();
});
