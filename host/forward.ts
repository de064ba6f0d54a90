import { type IncomingMessage, request as requestHttp, type ServerResponse } from 'node:http';
import { request as requestHttps } from 'node:https';
import { pipeline } from 'node:stream';

/**
 * Carries requests below `/erp/` to the application root of a real ERP server. Web views only let pages call a server of
 * another origin that allows it; so these call their own.
 */
export function forwardTo(erpUrl: string, session: string) {
  const root = erpUrl.replace(/(\/sys[an])?\/*$/i, '/');

  return (request: IncomingMessage, response: ServerResponse): void => {
    if (request.url === '/erp/login') {
      response.writeHead(200, { 'Content-Type': 'application/json' }).end(JSON.stringify({ session }));
      return;
    }
    const target = new URL(root + request.url!.slice('/erp/'.length));
    const send = target.protocol === 'https:' ? requestHttps : requestHttp;
    const headers = { ...request.headers, host: target.host };
    const forwarded = send(target, { method: request.method, headers }, (answer) => {
      response.writeHead(answer.statusCode!, answer.headers);
      pipeline(answer, response, () => {});
    });
    forwarded.on('error', (error) => {
      console.error(`${target.host} can't be reached: ${error.message}`);
      if (response.headersSent) response.destroy();
      else response.writeHead(502).end();
    });
    pipeline(request, forwarded, () => {});
  };
}
