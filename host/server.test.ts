/*
 * Tests the serving of files and the forwarding to an ERP server over real HTTP on this machine.
 * Each listener gets a server of its own through serve, which notes it in a shared list; after
 * each test that list is emptied and its servers are closed. The second test puts two servers in a
 * row: one plays the ERP server, the other forwards to it.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type RequestListener, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { folder } from './files.ts';
import { forwardTo } from './forward.ts';

const servers: Server[] = [];

afterEach(() => servers.splice(0).forEach((server) => server.close()));

async function serve(listener: RequestListener): Promise<string> {
  const server = createServer(listener);
  servers.push(server);
  // Port 0 lets the system pick a free one, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

test('files come from their folder only, and are sent again only when they changed', async () => {
  const parent = mkdtempSync(path.join(tmpdir(), 'files-'));
  const root = path.join(parent, 'client');
  mkdirSync(path.join(root, 'assets/rooms'), { recursive: true });
  writeFileSync(path.join(parent, 'secret.txt'), 'secret');
  writeFileSync(path.join(root, 'page.html'), '<head>');
  writeFileSync(path.join(root, 'assets/rooms/shell-Ab3_d-9x.js'), 'shell()');
  const files = folder(root);
  const url = await serve(async (request, response) => {
    const found = await files.serve(decodeURIComponent(request.url!), request, response);
    if (!found) response.writeHead(404).end();
  });

  const page = await fetch(`${url}/page.html`);
  expect(await page.text()).toBe('<head>');
  expect(page.headers.get('content-encoding')).toBe('gzip');
  expect(page.headers.get('cache-control')).toBe('no-cache');
  const known = { headers: { 'if-none-match': page.headers.get('etag')! } };
  expect((await fetch(`${url}/page.html`, known)).status).toBe(304);
  writeFileSync(path.join(root, 'page.html'), '<head><title>');
  expect((await fetch(`${url}/page.html`, known)).status).toBe(200);

  const room = await fetch(`${url}/assets/rooms/shell-Ab3_d-9x.js`);
  expect(room.headers.get('cache-control')).toContain('immutable');
  // fetch would resolve a plain "/../" before sending, so the slash is encoded and the listener
  // decodes it: "/..%2Fsecret.txt" arrives as "/../secret.txt", which does exist beside the root.
  // "/assets" is a folder, not a file.
  for (const outside of ['/..%2Fsecret.txt', '/assets/..%2F..%2Fsecret.txt', '/assets']) {
    expect((await fetch(url + outside)).status, outside).toBe(404);
  }
  rmSync(parent, { recursive: true });
});

test('requests to a real ERP server go to its application root, and the log-in gives the set session', async () => {
  const erp = await serve(async (request, response) => {
    const body = await request.toArray();
    response
      .setHeader('X-Erp', request.headers.host!)
      .writeHead(203)
      .end(`${request.method} ${request.url} ${body}`);
  });
  const url = await serve(forwardTo(`${erp}/company/sysa`, 'my-session'));

  const answer = await fetch(`${url}/erp/sysn/view/home.ashx?a=1`, { method: 'POST', body: '{}' });
  expect(answer.status).toBe(203);
  expect(answer.headers.get('x-erp')).toBe(new URL(erp).host);
  // The last part of the set address, "sysa", gives way: "/erp/sysn/..." arrives as
  // "/company/sysn/...".
  expect(await answer.text()).toBe('POST /company/sysn/view/home.ashx?a=1 {}');
  expect(await (await fetch(`${url}/erp/login`, { method: 'POST' })).json()).toEqual({
    session: 'my-session',
  });

  vi.spyOn(console, 'error').mockReturnValue();
  // The list was empty when this test began, so the first server is the ERP one. Its open
  // connections are cut too, so that none can still carry the next request.
  servers[0].close();
  servers[0].closeAllConnections();
  expect((await fetch(`${url}/erp/sysa/x`)).status).toBe(502);
});
