import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, expect, test, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import type { WindowExtras } from '@/shell/surface';
import { LinkViewer } from './link-viewer';

const iPhone = 'Mozilla/5.0 (iPhone; CPU iPhone OS 13_2 like Mac OS X)';
afterEach(() => vi.restoreAllMocks());

function open(url: string): LinkViewer {
  openFakePage({ url, title: '说明书' } as WindowExtras, {
    mestoken: 'secret',
    hosturl: 'http://erp.example/sysa',
  });
  const page = new LinkViewer();
  page.onPageLoad();
  return page;
}

test.each([
  ['https://site.example/a', 'https://site.example/a', ''],
  ['javascript:alert(1)', '', '链接无法打开'],
  ['file:///sdcard/a.html', '', '链接无法打开'],
])('%s shows as “%s%s”', (url, shown, notice) => {
  const page = open(url);
  expect([page.url, page.notice]).toEqual([shown, notice]);
  expect([page.topbar.topbarTitle, document.title]).toEqual(['说明书', '说明书']);
});

test('where frames stay blank, the page is fetched; it learns nothing and commands nothing', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(iPhone);
  const asked: IncomingMessage[] = [];
  const site = createServer((request, response) => {
    asked.push(request);
    response.setHeader('Access-Control-Allow-Origin', '*');
    response.end(
      '<p onclick="x()">文<img src="b/c.png"><script>ui.close()</script><a href="/next">下一页</a></p>',
    );
  });
  await new Promise((resolve) => site.listen(0, () => resolve(0)));
  const origin = `http://localhost:${(site.address() as AddressInfo).port}`;
  const page = open(`${origin}/a/b.html?x=1`);
  await vi.waitFor(() => expect(page.markup).toBeTruthy());
  expect(page.markup).toBe(`<p>文<img src="${origin}/a/b/c.png"><a href="${origin}/next">下一页</a></p>`);
  expect(asked[0]!.url).toBe('/a/b.html?x=1&silent=true');
  for (const name of ['token', 'machine-token', 'quorvel-hosturl', 'x-requested-with']) {
    expect(asked[0]!.headers).not.toHaveProperty(name);
  }
  site.close();
});
