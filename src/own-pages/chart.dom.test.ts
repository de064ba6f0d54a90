/*
 * Mounts the chart component with both modules of the chart library mocked, so nothing is really
 * drawn. One fake chart records the calls and keeps the listeners it is given, and the tests call
 * these to play the events of the library. Since the component makes its chart asynchronously, a
 * test has to wait for the first setOption before it goes on.
 */
import { flushPromises, mount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import Chart from './Chart.vue';
import { addExtras } from './chart-extras';
import { type ChartOptions, createChart } from './chart-library';

vi.mock('./chart-library', () => ({ createChart: vi.fn() }));
vi.mock('./chart-extras', () => ({ addExtras: vi.fn() }));

type Listener = (event: { dataIndex: number }) => void;
/**
 * One listener is kept for each event, the last one registered.
 */
const heard: Record<string, Listener> = {};
const chart = {
  setOption: vi.fn(),
  // The zoomed range is 3 to 6, from which panned makes a maximum of 9.
  getOption: () => ({ dataZoom: [{ startValue: 3, endValue: 6 }] }),
  resize: vi.fn(),
  dispose: vi.fn(),
  on: (event: string, listener: Listener) => void (heard[event] = listener),
};

beforeEach(() => {
  openFakePage();
  vi.clearAllMocks();
  // Every test mounts anew but gets the same fake chart, so its counts are right only because they
  // are cleared before each test.
  vi.mocked(createChart).mockReturnValue(chart as unknown as ReturnType<typeof createChart>);
});

test('a chart is made once there is something to show, drawn anew with other options, and given back', async () => {
  const view = mount(Chart, { props: { resizes: true } });
  await flushPromises();
  expect([view.text(), vi.mocked(createChart).mock.calls.length]).toEqual(['暂无数据', 0]);
  const [first, second] = [{ series: { data: [1] } }, { series: { data: [2] } }];
  await view.setProps({ options: first });
  // With true as second argument the library replaces the old options instead of merging the new
  // ones into them.
  await vi.waitFor(() =>
    expect(chart.setOption).toHaveBeenLastCalledWith(expect.objectContaining(first), true),
  );
  await view.setProps({ options: second });
  expect(chart.setOption).toHaveBeenLastCalledWith(expect.objectContaining(second), true);
  expect(createChart).toHaveBeenCalledTimes(1);

  // Calls from the time of drawing are dropped, so that the count is that of the window event
  // alone.
  chart.resize.mockClear();
  window.dispatchEvent(new Event('resize'));
  expect(chart.resize).toHaveBeenCalledTimes(1);
  await view.setProps({ options: undefined });
  expect([view.text(), chart.dispose.mock.calls.length]).toEqual(['暂无数据', 1]);
  // The chart has been disposed of, so the count must stay at 1.
  window.dispatchEvent(new Event('resize'));
  expect(chart.resize).toHaveBeenCalledTimes(1);
});

const panned = (from: number, to: number) => ({ yAxis: { max: from + to } });

test('the page hears of a tap, and says what changes when the chart is moved', async () => {
  const view = mount(Chart, { props: { options: {}, panned } });
  await vi.waitFor(() => expect(chart.setOption).toHaveBeenCalled());
  // A click on the page carries no index: it counts for the item the pointer was last reported
  // over. After mouseout the second click must choose nothing, which leaves a single event with 4.
  heard.mouseover!({ dataIndex: 4 });
  await view.trigger('click');
  heard.mouseout!({ dataIndex: 4 });
  await view.trigger('click');
  expect(view.emitted('choose')).toEqual([[4]]);
  heard.datazoom!({ dataIndex: 0 });
  // No second argument is given here, so the change is merged and the rest of the chart stays.
  expect(chart.setOption).toHaveBeenLastCalledWith({ yAxis: { max: 9 } });
  chart.resize.mockClear();
  window.dispatchEvent(new Event('resize'));
  // The resizes property wasn't set in this test.
  expect(chart.resize).not.toHaveBeenCalled();
  view.unmount();
});

/** Draws a chart, and tells how often more of the library was asked for. */
async function extrasAfter(options: ChartOptions): Promise<number> {
  // Without this the wait below would be content with a call from the chart before.
  chart.setOption.mockClear();
  const view = mount(Chart, { props: { options } });
  await vi.waitFor(() => expect(chart.setOption).toHaveBeenCalled());
  view.unmount();
  // The count runs on through the whole test, so the 1 expected after the second chart is a total.
  return vi.mocked(addExtras).mock.calls.length;
}

test('what few charts need of the library is there before one of them is drawn, and not earlier', async () => {
  expect(await extrasAfter({ series: { type: 'pie' } })).toBe(0);
  expect(await extrasAfter({ series: [{ type: 'bar' }, { type: 'line' }] })).toBe(1);
});
