/*
 * Runs MyLabor on a faked page with a mocked post, so that its requests and what it shows are
 * checked without a server. The start helper opens the page, starts the panel and waits until
 * nothing is loading any more, while answer builds a reply with one field for each count. A reply
 * serves a single request, so it has to be queued before the panel asks.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { MyLabor } from './my-labor';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);
beforeEach(() => void posted.mockReset());

async function start(url = 'http://erp/SYSN/view/Home.ashx', myurl = '../../SYSN/view/My.ashx') {
  openFakePage({ url }, { hosturl: 'http://erp/sysa', session: 's1', myurl });
  const panel = new MyLabor();
  panel.start();
  await vi.waitUntil(() => !panel.loading.isWaiting);
  return panel;
}

/**
 * Counts become cnt1, cnt2 and so on by their place, but the addresses count from 0: the second
 * task leads to s=1.
 */
const answer = (counts: unknown[], mobile = '13812345678') =>
  ({
    header: {},
    body: {
      bill: {
        groups: [
          { dbname: 'base', fields: [{ dbname: 'Name', defvalue: '李丽华' }, { dbname: 'mobile', defvalue: mobile }] }, // prettier-ignore
          {
            dbname: 'todaycomplete',
            fields: counts.map((defvalue, place) => ({
              dbname: `cnt${place + 1}`,
              defvalue,
              autocomplete: { barevent: { callback: `url:../List.ashx?s=${place}` } },
            })),
          },
        ],
      },
    },
  }) as unknown as PageDocument;

// The second home has mobilephone in its host as well and SYSN in its query. Neither may be taken
// for the end of the application's root.
test.each([
  ['http://erp/SYSN/view/Home.ashx', 'http://erp/SYSN/view/My.ashx'],
  [
    'http://mobilephone.erp/sysa/mobilephone/Home.asp?a=SYSN',
    'http://mobilephone.erp/sysa/SYSN/view/My.ashx',
  ],
])('seen from %s, the page of the worker is %s', async (home, own) => {
  posted.mockResolvedValueOnce(answer([]));
  expect((await start(home)).url).toBe(own);
});

test('the worker sees who he is, and how many tasks he has', async () => {
  posted.mockResolvedValueOnce(answer([0, '1000', '']));
  const panel = await start();
  expect(lastRequest()).toEqual({
    url: expect.anything(),
    options: expect.anything(),
    model: 'home',
    session: 's1',
    pairs: [
      ['ClientHostUrl', 'http://erp/sysa'],
      ['__RealDomJSON', ''],
    ],
    values: expect.anything(),
  });
  expect([panel.userName, panel.phone]).toEqual(['李丽华', '138****5678']);
  expect(panel.taskList.map(({ value }) => value)).toEqual(['0', '999+', '']);

  ui.CQVMLPageHandle = vi.fn();
  posted.mockResolvedValueOnce({ header: {}, body: {} });
  // The address came as ../List.ashx?s=1 and is resolved against the worker's page in SYSN/view,
  // not against the home.
  await panel.goList(panel.taskList[1]!);
  expect(ui.CQVMLPageHandle).toHaveBeenCalledWith(expect.anything(), 'http://erp/SYSN/List.ashx?s=1');

  // What was there stays when nothing comes, and tasks that are no longer counted can't be listed.
  vi.spyOn(console, 'warn').mockReturnValue();
  posted.mockResolvedValueOnce({ header: {}, body: {} });
  await panel.getData();
  expect([panel.userName, panel.loading.hasFailed]).toEqual(['李丽华', true]);
  // Only cnt1 comes this time, so the other two keep their values and lose their addresses.
  posted.mockResolvedValueOnce(answer([999], ''));
  await panel.getData();
  expect([panel.phone, panel.taskList.map(({ value, url }) => [value, Boolean(url)])]).toEqual([
    '',
    [
      ['999', true],
      ['999+', false],
      ['', false],
    ],
  ]);
});

test('without a page of his own, the worker is asked to log in again', async () => {
  openFakePage({ url: 'http://erp/SYSN/view/Home.ashx' }, { hosturl: 'http://erp/sysa' });
  ui.toast = vi.fn();
  const panel = new MyLabor();
  panel.start();
  // The address is still empty after the failed start, so this call has to return without posting.
  await panel.getData();
  expect(ui.toast).toHaveBeenCalledWith('数据初始化失败，请退出重新登录');
  expect(posted).not.toHaveBeenCalled();
});
