/*
 * Runs the server through a client and checks three promises: that lists page, sort, search and
 * filter properly, that the numbers on the home agree with the lists behind them, and that faults
 * switched on wear off. The tests share one client, started before the first and stopped after the
 * last. Faults belong to the server, so a test has to use up those it sets, or they would hit the
 * requests that follow.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { ListView, PageDocument } from '../src/shell/page-document.ts';
import { TestClient } from './test-client.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

const home = 'sysn/view/mobilephone/home.ashx';
const orders = 'sysn/view/store/caigou/CaiGouList.ashx';

const ask = (values: Record<string, unknown>) =>
  client.post<ListView>(orders, { values: { __msgid: 'ReportCallBack', ...values } });
/**
 * Finds the cells by the column's dbname in the headers. A name that isn't there gives undefined
 * for every row.
 */
const column = ({ headers, rows }: ListView, name: string) =>
  rows.map((row) => row[headers.findIndex(({ dbname }) => dbname === name)]);

test('a list comes page by page, sorted, searched and filtered', async () => {
  const seen = [];
  // Has no end of its own; the page count in each answer stops it.
  for (let pageindex = 1; ; pageindex++) {
    const list = await ask({ __SortKey: '-money1', __ListViewPageInfo: JSON.stringify({ pageindex }) });
    seen.push(
      ...list.rows.map((_, row) => [column(list, 'ord')[row], column(list, 'money1')[row]] as number[]),
    );
    if (pageindex >= list.page!.pagecount!) break;
  }
  // Counts distinct orders, so a row repeated on two pages in place of another would show.
  expect(new Set(seen.map(([ord]) => ord)).size).toBe(300);
  // The sort is stable, so orders of equal amount may come in any order among themselves.
  expect(seen).toEqual(seen.toSorted((a, b) => b[1]! - a[1]!));

  // Two states at once, and a range with no upper end.
  const conditions = [
    { n: 'states', v: '1,3' },
    { n: 'total', t: 'range', v: '20000,' },
  ];
  const found = await ask({ __SearchDatas: JSON.stringify(conditions) });
  // Needed because the check of every amount below would also pass on an empty list.
  expect(found.rows.length).toBeGreaterThan(0);
  expect(column(found, 'money1').every((money) => (money as number) >= 20000)).toBe(true);
  // Stands the other way round on purpose: the states found must all be among these two, but both
  // needn't occur.
  expect(['审批退回', '待审批']).toEqual(expect.arrayContaining([...new Set(column(found, 'state'))]));

  // Sought in lower case, so the search has to ignore case to find it.
  const code = column(found, 'cgid')[0] as string;
  const hit = await ask({
    __SearchDatas: JSON.stringify([{ n: 'searchKey', v: code.toLowerCase(), t: 'none' }]),
  });
  expect(column(hit, 'cgid')).toContain(code);
  expect(hit.page!.recordcount).toBeLessThan(10);
});

interface Tile {
  title: string;
  url: string;
  number: number;
}

async function tilesOf(url: string): Promise<Tile[]> {
  const { body } = await client.post<{
    body: { chome: { areas: { icos?: Tile[]; rowitem?: Tile[] }[] } };
  }>(url);
  return body.chome.areas.flatMap(({ icos = [], rowitem = [] }) => [...icos, ...rowitem]);
}

/** How many rows a list has. Those of the older interface answer another command; pages that are no lists have none. */
async function countOf(url: string): Promise<number | undefined> {
  const list = await client.post<ListView>(url, { values: { __msgid: 'ReportCallBack' } });
  if (list.page) return list.page.recordcount;
  const { body } = await client.post(url, { values: { __msgid: 'refresh' } });
  return body?.source?.table?.page?.recordcount;
}

test('the home counts what its lists show', async () => {
  const tiles = await tilesOf(home);
  // Picked before more tiles are added, so the subjects are followed one level down and no
  // further.
  const subjects = tiles.filter(({ url }) => url.includes('subject='));
  for (const { url } of subjects) tiles.push(...(await tilesOf(url)));
  // Gathers all mismatches, so that one failing run names every tile that is off.
  const wrong = [];
  for (const { title, url, number } of tiles.filter((tile) => tile.number)) {
    // A page that is no list has no count; its own number stands in, and it passes.
    const count = (await countOf(url)) ?? number;
    if (count !== number) wrong.push([title, number, count]);
  }
  expect(wrong).toEqual([]);
});

test('faults last as long as they are told to', async () => {
  await client.service('faults', { fail: 'refuse', times: 2 });
  const states = [await client.post(home), await client.post(home), await client.post(home)];
  expect(states.map(({ header }) => header!.status)).toEqual([1, 1, 0]);

  await client.service('faults', { fail: 'logout', delay: 30, times: 1 });
  const start = performance.now();
  expect((await client.post(home)).header!.status).toBe(2);
  // Less than the 30 set, as timers and clock may differ slightly.
  expect(performance.now() - start).toBeGreaterThan(25);

  const stranger = await fetch(client.root + home, { method: 'POST', body: '{"session":"x"}' });
  expect(((await stranger.json()) as PageDocument).header!.status).toBe(2);
  // The server looks for the page before the session, hence 404 and not a lost login.
  expect((await fetch(`${client.root}sysn/view/none.ashx`, { method: 'POST' })).status).toBe(404);
});
