import { reactive } from 'vue';
import { beforeEach, expect, it, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { allRequests, lastRequest } from '@/shell/fake-post';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import type { DetailCard } from './detail-rows';
import { installDocumentHelpers } from './document';
import { completeForm } from './form-changes';
import { rowKey } from './row-key';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const posted = vi.mocked(post);
const columns = ['id', 'ck', 'InPosition', 'unit'];
const cellNames = (card: DetailCard) => [...card.details, ...card.infos.pInfos].map(({ value }) => value);

/** A page whose cards show rows: what was chosen is edited, the unit is only shown. */
beforeEach(() => {
  posted.mockReset();
  const rows = [
    ['1', 'A', 'a1', 'kg'],
    ['2', 'B', 'b1', 'kg'],
    ['3', 'C', 'c1', 'kg'],
  ];
  const listview = { headers: columns.map((dbname) => ({ dbname })), rows, showmaps: [1, 2] };
  const field = { dbname: 'lines', uitype: 'listview', listview };
  const base = {
    fields: [
      { dbname: 'title', value: 5 },
      { dbname: 'cate', value: '', text: '张三' },
    ],
  };
  const bill = { groups: [base, { title: '明细', fields: [field] }] };
  openFakePage({ qvml: { header: {}, body: { bill }, url: 'http://erp/page.ashx' } }, { session: 's1' });
  installDocumentHelpers();
  const detailList = rows.map((row) => ({
    rowKey: rowKey(row),
    details: [
      { dbname: 'ck', value: row[1] },
      { dbname: 'InPosition', value: row[2] },
    ],
    infos: { pInfos: [{ dbname: 'unit', value: row[3] }] },
  })) as unknown as DetailCard[];
  window.newApp = reactive({ bill, lvwData: field, detailList });
});

const page = () => window.newApp!;
const rows = () => page().lvwData!.listview!.rows;
const answer = (...newdatas: { celldbname: string | null; newvalue: string }[]) =>
  ({ header: {}, body: { callback: { newdatas } } }) as PageDocument;
const settled = () => new Promise((done) => void setTimeout(done));
const change = (position: number) =>
  window.mxFeildChangeCallback({ dbname: 'ck', callback: [{ procname: 'CkChange' }] }, position);

it('posts the row whose cell changed', async () => {
  posted.mockResolvedValue(answer());
  page().detailList![1]!.details[1]!.value = 'typed';
  change(1);
  await settled();
  const { url, session, options, pairs } = lastRequest();
  expect([url, session, options]).toEqual(['http://erp/page.ashx', 's1', { unguarded: true }]);
  expect(pairs).toEqual([
    ['__sys_msgid', ''],
    ['__msgid', 'sys.listview.cellcallback'],
    ['__callname', 'CkChange'],
    ['__lvwid', 'lines'],
    ['__rowindex', '1'],
    ['__cellindex', 1],
    ['__coldbname', 'ck'],
    ['__lvwheaders', '[{dbname:"id"},{dbname:"ck"},{dbname:"InPosition"},{dbname:"unit"}]'],
    ['__currrowdata', '["2","B","typed","kg"]'],
    ['title', '5'],
    ['cate', '张三'],
  ]);
  change(7);
  rows().splice(0);
  change(0);
  expect(posted).toHaveBeenCalledOnce();
});

it('writes the answer into the row that asked, wherever that stands by then', async () => {
  let arrive!: (answer: PageDocument) => void;
  posted.mockReturnValue(new Promise((resolve) => (arrive = resolve as typeof arrive)));
  change(1);
  rows().reverse();
  rows().unshift(['4', 'D', 'd1', 'kg']);
  page().detailList!.shift();
  arrive(
    answer(
      { celldbname: null, newvalue: 'x' },
      { celldbname: 'inposition', newvalue: 'b9' },
      { celldbname: 'UNIT', newvalue: '' },
    ),
  );
  await settled();
  expect(rows().map((row) => row.join())).toEqual(['4,D,d1,kg', '3,C,c1,kg', '2,B,b9,', '1,A,a1,kg']);
  expect(page().detailList!.map(cellNames)).toEqual([
    ['B', 'b9', ''],
    ['C', 'c1', 'kg'],
  ]);
});

it('asks again about a row in which something was entered meanwhile', async () => {
  posted.mockImplementation(async () => {
    const newvalue = `for ${rows()[1]![2]}`;
    await settled();
    return answer({ celldbname: 'unit', newvalue });
  });
  change(1);
  page().detailList![1]!.details[1]!.value = 'b2';
  await vi.waitFor(() => expect(rows()[1]!.join()).toBe('2,B,b2,for b2'));
  expect(posted).toHaveBeenCalledTimes(2);
});

it('drops the answer for a row that is gone', async () => {
  let arrive!: (answer: PageDocument) => void;
  posted.mockReturnValue(new Promise((resolve) => (arrive = resolve as typeof arrive)));
  change(1);
  rows().splice(1, 1);
  page().detailList!.splice(1, 1);
  arrive(answer({ celldbname: 'InPosition', newvalue: 'b9' }));
  await settled();
  expect(rows().flat()).not.toContain('b9');
});

it('asks the user what the server wants to know; a refusal leaves the card, and is asked for no more', async () => {
  const question = `<ajaxscript>var breakcallbacksign='s1';var result=(window.confirm("继续吗？")?1:0);</ajaxscript>`;
  posted.mockResolvedValueOnce(question as never).mockResolvedValueOnce(question as never);
  posted.mockResolvedValue(answer({ celldbname: 'unit', newvalue: 't' }));
  vi.spyOn(ui, 'confirm').mockResolvedValueOnce('cancel').mockResolvedValueOnce('confirm');
  change(1);
  // A form that was being saved meanwhile stays; the next tap saves it.
  expect(await completeForm()).toBe(false);
  expect(await completeForm()).toBe(true);
  expect([posted.mock.calls.length, rows()[1]!.join()]).toEqual([1, '2,B,b1,kg']);

  change(1);
  expect(await completeForm()).toBe(true);
  expect(rows()[1]!.join()).toBe('2,B,b1,t');
  const [, first, second] = allRequests();
  const consent = { sysbreakscriptitem_s1: '1' };
  expect(second).toEqual({
    ...first,
    pairs: [...first!.pairs, ...Object.entries(consent)],
    values: { ...first!.values, ...consent },
  });
});
