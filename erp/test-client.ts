/*
 * Runs a whole example server on a local port and talks to it over HTTP, so tests go the way of
 * real requests. `start` must finish first, since it sets the address and session that later posts
 * use, and `stop` closes the server. `formValues` turns the groups of an answer into values for
 * the next post, as a user saving the form would.
 */
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Cell, Group, ListView, PageDocument } from '../src/shell/page-document.ts';
import { createErp } from './server.ts';
import { cellValue } from './framework/details.ts';

interface Ask {
  command?: string;
  event?: string;
  english?: boolean;
  values?: Record<string, unknown>;
}

/** Speaks to an example company of its own as the client does, for tests. */
export class TestClient {
  private server: Server | undefined;
  private session = '';
  root = '';

  async start(): Promise<void> {
    this.server = createServer(await createErp());
    // Port 0 lets the system pick a free one, so clients can run side by side.
    await new Promise<void>((resolve) => this.server!.listen(0, resolve));
    this.root = `http://localhost:${(this.server.address() as AddressInfo).port}/erp/`;
    // Needs `root`, so it comes after the address is known.
    this.session = (await this.service<{ session: string }>('login', {})).session;
  }

  stop(): void {
    this.server?.close();
  }

  async service<T>(name: string, body?: object): Promise<T> {
    // Without a body `init` stays undefined and `fetch` sends a GET.
    const init = body && { method: 'POST', body: JSON.stringify(body) };
    return (await fetch(this.root + name, init)).json() as Promise<T>;
  }

  /** Posts to a server page; a text answer comes as text. */
  async post<T = PageDocument>(page: string, { command, event, english, values = {} }: Ask = {}): Promise<T> {
    // Falsy values are posted as empty text: the number 0 becomes '', while the text '0' stays.
    const datas = Object.entries({ ClientHostUrl: this.root, ...values }).map(([id, val]) => ({
      id,
      val: val || '',
    }));
    const response = await fetch(new URL(page, this.root), {
      method: 'POST',
      headers: { 'qvextra-lng': english ? '3' : '1' },
      body: JSON.stringify({ cmdkey: command, cmdtxt: event, session: this.session, datas }),
    });
    const text = await response.text();
    return (
      response.headers.get('Content-Type')!.startsWith('application/json') ? JSON.parse(text) : text
    ) as T;
  }
}

/** What a form posts of its groups: the fields' values, its lists as text, and what the list carries. */
export function formValues(groups: Group[]): Record<string, unknown> {
  const values: Record<string, unknown> = {};
  for (const { dbname, listview, value } of groups.flatMap(({ fields }) => fields)) {
    values[dbname!] = listview ? listText(listview) : value;
    // There is one `extinfos` for the whole form, so a second list would replace that of the
    // first.
    if (listview) values.extinfos = JSON.stringify(listview.extinfos);
  }
  return values;
}

function listText({ headers, rows }: ListView): string {
  // Keeps the places of the columns to be saved; the names and all rows are then cut by the same
  // places, so they stay aligned.
  const saved = headers.flatMap(({ cansave }, index) => (cansave ? [index] : []));
  const cells = (row: Cell[]) => saved.map((index) => cellValue(row[index]) ?? '').join('\u0001\u0003');
  return [cells(headers.map(({ dbname }) => dbname)), ...rows.map(cells)].join('\u0002\u0004');
}
