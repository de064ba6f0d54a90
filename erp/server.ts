import { randomUUID } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { buffer, text } from 'node:stream/consumers';
import { setTimeout } from 'node:timers/promises';
import { createCompany } from './company/company.ts';
import { workerPage } from './engineering/labor-home.ts';
import { message, placeSettings, question } from './framework/answers.ts';
import { FaultSwitch } from './framework/faults.ts';
import { inEnglish, language } from './framework/language.ts';
import {
  type Answer,
  type Envelope,
  type Page,
  PageRequest,
  Question,
  Refusal,
  type Session,
} from './framework/page.ts';
import { picture } from './framework/pictures.ts';
import { takesUploads, takeUpload } from './framework/uploads.ts';
import { importPages } from './sales/talks.ts';
import { loadSubjects } from './subjects.ts';

/** What goes out, before it is written. */
interface Reply {
  status?: number;
  type?: string;
  /** Seconds for which the answer may be kept. */
  age?: number;
  headers?: Record<string, string>;
  /** Bytes or text as they are; anything else as JSON. */
  body: unknown;
}

const html = (body: string, status = 200): Reply => ({ status, type: 'text/html', body });
const notFound = html('<html><body><h1>404</h1><p>您访问的页面不存在</p></body></html>', 404);
const broken = (status: number) =>
  html('<html><body><h1>服务器错误</h1><p>请求未能处理</p></body></html>', status);
const loggedOut: Reply = { body: { header: { status: 2, message: '登录已失效，请重新登录' }, body: {} } };

/**
 * The ERP server of an example company, mounted at `/erp/`. Everything is held in memory: what users save
 * changes it, and a new start brings it back.
 */
export async function createErp(): Promise<(request: IncomingMessage, response: ServerResponse) => void> {
  const { pages, documents, codesOf } = await loadSubjects();
  const company = createCompany();
  const sessions = new Map<string, Session>();
  // Everyone who logs in is the same employee, who goes on with what was open before.
  const forms: Session['forms'] = new Map();
  const faults = new FaultSwitch();

  /** Services for the phone and for tests; an ERP server has none of these. */
  const services: Record<string, (body: string, query: URLSearchParams) => Reply> = {
    'POST login': () => {
      const id = randomUUID();
      sessions.set(id, { id, forms, questions: new Map(), isChinese: true });
      const settings = { ...importPages, ...placeSettings, myurl: workerPage };
      return { body: { session: id, settings } };
    },
    'GET language': (_, query) => ({ body: language(query.get('type') ?? 'cn') }),
    'GET codes': () => ({
      body: [
        ...company.products.map(({ barcode, title }) => ({ code: barcode, title })),
        ...codesOf(company),
        ...company.locations.map(({ code, title }) => ({ code, title })),
        unknownCode,
      ],
    }),
    'GET faults': () => ({ body: faults.current }),
    'POST faults': (body) => {
      faults.set(JSON.parse(body));
      return { body: faults.current };
    },
    'POST sysa/mobilephone/encode.asp': (body) => ({ type: 'text/plain', body: reencode(body) }),
  };

  /** The answer of a server that has trouble. */
  async function trouble(path: string): Promise<Reply | undefined> {
    const { delay, fail } = faults.next(path);
    if (delay) await setTimeout(delay);
    if (fail === 'status') return broken(500);
    if (fail === 'html') return broken(200);
    if (fail === 'empty') return html('');
    if (fail === 'half') return html('{"header":{"status":0},"body":{"message":{"te');
    if (fail === 'refuse')
      return { body: { header: { status: 1, message: '服务器繁忙，请稍后再试' }, body: {} } };
    return fail === 'logout' ? loggedOut : undefined;
  }

  function page(path: string, query: URLSearchParams, body: string, isChinese: boolean): Reply {
    const name = path.toLowerCase();
    const found = pages.get(name) ?? pages.get(name.replace(/[^/]*$/, ''));
    if (!found) return notFound;
    const envelope = JSON.parse(body || '{}') as Envelope;
    const session = sessions.get(envelope.session ?? '');
    if (!session) return loggedOut;
    session.isChinese = isChinese;

    const answer = respond(found, new PageRequest(company, session, path, query, envelope));
    return typeof answer === 'string' ? html(answer) : { body: answer };
  }

  function upload(path: string, query: URLSearchParams, body: Buffer): Reply {
    const session = sessions.get(query.get('userid') ?? '');
    if (!session) return loggedOut;
    const answer = takeUpload(company.files, path, query, body);
    // An upload doesn't tell the user's language.
    return html(session.isChinese ? answer : inEnglish(answer));
  }

  async function serve(request: IncomingMessage): Promise<Reply> {
    // The client may double a slash, and append a second query to the first.
    const [address = '', ...queries] = request.url!.split('?');
    const path = decodeURIComponent(address)
      .replace(/\/+/g, '/')
      .replace(/^\/erp\/?/i, '');
    const query = new URLSearchParams(queries.join('&'));

    const service = services[`${request.method} ${path.toLowerCase()}`];
    if (service) return service(await text(request), query);
    if (request.method === 'POST') {
      const body = await buffer(request);
      const isChinese = (request.headers['qvextra-lng'] ?? '1') === '1';
      const reply =
        (await trouble(path)) ??
        (takesUploads(path) ? upload(path, query, body) : page(path, query, body.toString(), isChinese));
      return isChinese ? reply : { ...reply, body: inEnglish(reply.body) };
    }
    if (Object.hasOwn(documents, path)) return html(documents[path]!(query));
    const file = company.files.at(path);
    if (file) {
      const { type, content } = file;
      // Whatever it is, it may not act as a page of the server. A PDF file can't, and browsers show none under this rule.
      const headers = type === 'application/pdf' ? undefined : { 'Content-Security-Policy': 'sandbox' };
      return { type, headers, body: content };
    }
    const drawing = picture(/^(?:sysa\/)?pictures\/(\w+)\.svg$/.exec(path)?.[1] ?? '');
    return drawing ? { type: 'image/svg+xml', age: 3600, body: drawing } : notFound;
  }

  return (request, response) => {
    serve(request)
      .catch((error: unknown) => {
        // A client may break an upload off. Queries carry sessions and passwords.
        if (request.complete) console.error(request.method, request.url!.split('?')[0], error);
        return broken(error instanceof SyntaxError ? 400 : 500);
      })
      .then(({ status = 200, type = 'application/json', age, headers, body }) => {
        response.writeHead(status, {
          'Content-Type': `${type}; charset=utf-8`,
          'Cache-Control': age ? `max-age=${age}` : 'no-store',
          'X-Content-Type-Options': 'nosniff',
          ...headers,
        });
        response.end(typeof body === 'string' || Buffer.isBuffer(body) ? body : JSON.stringify(body));
      });
  };
}

function respond(page: Page, request: PageRequest): Answer {
  try {
    return page(request);
  } catch (error) {
    if (error instanceof Refusal) return message(request, error.message);
    if (error instanceof Question) return question(error);
    throw error;
  }
}

const unknownCode = { code: '2009999999998', title: '（没有登记的条码）' };

/** Turns scanned text, in which each character is one byte of GB2312, into what it says. */
function reencode(body: string): string {
  const data = /(?:^|&)data=([^&]*)/.exec(body)?.[1] ?? '';
  const scanned = data.replace(/%u([\dA-F]{4})|%([\dA-F]{2})/gi, (_, wide?: string, narrow?: string) =>
    String.fromCharCode(Number.parseInt(wide ?? narrow!, 16)),
  );
  return /^[\0-\xff]*$/.test(scanned)
    ? new TextDecoder('gb18030').decode(Buffer.from(scanned, 'latin1'))
    : scanned;
}
