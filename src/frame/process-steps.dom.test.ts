import { expect, it, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { post } from '@/shell/requests';
import { ProcessSteps } from './process-steps';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

it('the processes of a production come out of the columns that are shown', async () => {
  openFakePage();
  const cells = {
    WPNAME: '下料',
    wgl: '100.00',
    wgNum: '12.50000',
    ZZSUMNUM: '12.0',
    hgRate: '85.00%',
    isShow: 1,
    isYq: '0',
    waWgl: '45.50',
    NUMMAKE: '20',
    ID: 'a&b',
  };
  const names = Object.keys(cells);
  const linkurl = 'http://erp/a.ashx?id={@ID}&again={@ID}';
  const headers = [...names.map((dbname) => ({ dbname })), { dbname: 'OPERATE', mobileui: { linkurl } }];
  const shown = names.slice(0, 8).map((text, colindex) => ({ text, colindex }));
  const listview = { headers, vheaders: [shown], rows: [Object.values(cells)] };
  const steps = new ProcessSteps({ fields: [{ listview }] });
  expect(steps.totalProgress).toBe('45.5%');
  const [step] = steps.listdatas;
  expect(step).toMatchObject({
    gxTitle: '下料',
    progress: 100,
    isopen: true,
    isYQ: false,
    wcNumber: { title: 'wgNum', value: '12.5/0' },
    hg: { value: 12, percent: '85%' },
    url: 'http://erp/a.ashx?id=a%26b&again=a%26b',
  });

  ui.CQVMLPageHandle = vi.fn();
  await steps.toOtherPage({ ...step!, url: '' });
  expect(post).not.toHaveBeenCalled();
  await steps.toOtherPage(step!);
  expect(vi.mocked(post).mock.lastCall![0]).toBe(step!.url);
  expect(new ProcessSteps({ fields: [{}] }).listdatas).toEqual([]);
});
