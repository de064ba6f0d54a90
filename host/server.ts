import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import path from 'node:path';
import { dist, erpSession, erpUrl } from '../build/settings.ts';
import { createErp } from '../erp/server.ts';
import { folder } from './files.ts';
import { forwardTo } from './forward.ts';

/** The first script of every page: the phone puts the host's object and the script layer into the page. */
const pageStart = '<head><script>parent.enterPage && parent.enterPage(window)</script>';

const withStart = (content: Buffer, type: string) =>
  type.startsWith('text/html') ? Buffer.from(content.toString().replace('<head>', pageStart)) : content;

const own = folder(dist);
const client = folder(`${dist}/client`, withStart);
/** The host's own pages of its older interface. */
const older = folder(path.join(import.meta.dirname, 'older'), withStart);

async function serveFile(request: IncomingMessage, response: ServerResponse): Promise<void> {
  const name = decodeURIComponent(new URL(request.url!, 'http://localhost').pathname);
  const isOwn = /^\/(host\/.+|bridge\.js)?$/.test(name);
  const found =
    (await (isOwn ? own : client).serve(name === '/' ? '/host/index.html' : name, request, response)) ||
    (await older.serve(name, request, response));
  if (!found) response.writeHead(404, { 'Content-Type': 'text/plain' }).end('Not found');
}

/**
 * Serves everything from one origin: the phone at `/`, the client's pages at their public paths, and the ERP
 * server below `/erp/`.
 */
export async function startServer({ port }: { port: number }) {
  const erp = erpUrl ? forwardTo(erpUrl, erpSession) : await createErp();

  const server = createServer((request, response) => {
    // The client may double a slash, as ERP servers take it.
    request.url = request.url!.replace(/^\/+/, '/');
    if (request.url.startsWith('/erp/')) return erp(request, response);
    serveFile(request, response).catch(() => response.writeHead(400).end());
  });

  // A log-in session on a real server is nobody else's business: only this machine may use it.
  server.listen(port, erpUrl ? 'localhost' : undefined);
  await new Promise((resolve, reject) => server.once('listening', resolve).once('error', reject));

  return {
    url: `http://localhost:${(server.address() as AddressInfo).port}`,
    close: () =>
      new Promise<void>((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}
