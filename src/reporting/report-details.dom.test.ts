import { beforeEach, expect, test, vi } from 'vitest';
import { openDetail, posted } from '@/detail/fake-detail';
import { detailScript } from '@/detail/hooks';
import { cleanMarkup, tapMarkup } from '@/shell/markup';
import { reportDetails } from './report-details';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset().mockResolvedValue({ header: {}, body: {} }));

function tap(call: string, position: string): void {
  const link = cleanMarkup(`<a onclick="${call}"><b>x</b></a>`);
  document.body.innerHTML = `<div ${position}>${link}</div>`;
  document.body.addEventListener('click', tapMarkup, { once: true });
  document.querySelector('b')!.click();
}

test('a word on the card of a report leads to how its wages are shared; any other call leads nowhere', () => {
  const listview = {
    headers: ['id', 'WageShareRole', 'WageShareRole_Flag'].map((dbname) => ({ dbname })),
    rows: [
      [7, 1, 0],
      [8, 3, 1],
    ],
  };
  openDetail(
    { groups: [{ fields: [{ dbname: 'ProcessInfoLvw', listview }] }] },
    {},
    'r/ProcessReportDetail_Mobile.ashx?id=5',
  );
  detailScript(reportDetails());
  tap('gotoWageSharePage(this)', '');
  tap('gotoWageSharePage(this);close()', 'data-position="1"');
  tap('close(this)', 'data-position="1"');
  expect(posted).not.toHaveBeenCalled();
  tap('gotoWageSharePage(this)', 'data-position="1"');
  expect(posted.mock.calls.map(([url]) => url)).toEqual([
    'http://erp/sysn/view/r/ProcessReportWageShareRole_Mobile.ashx?flag=1&wsRole=3&isDetail=1&view=details',
  ]);
});
