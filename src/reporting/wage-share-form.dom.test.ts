import { beforeEach, expect, test, vi } from 'vitest';
import { openEditor } from '@/editor/fake-editor';
import { noteValues } from '@/fields/former-values';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { Cell, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { showNotice } from './outcomes';
import { WageShareForm } from './wage-share-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void vi.mocked(post).mockReset());

const columns = {
  id: { cansave: 1 },
  worker: { uitype: 'textbox' },
  ratio: { uitype: 'numberbox', display: 'editable', numbit: 2, defvalue: 9 },
} as const;

function list(rows: Cell[][]) {
  const headers = Object.entries(columns).map(([dbname, column], index) => ({
    dbname,
    index,
    nshow: true,
    cansave: 1 as const,
    ...column,
  }));
  return { dbname: 'shares', uitype: 'listview', nshow: true, listview: { headers, showmaps: [1, 2], rows } };
}

const callback = [{ procname: 'OnRoleChange' }];
const open = (url: string, rows: Cell[][], uistate?: string) =>
  openEditor(
    {
      uistate,
      groups: [
        { dbname: 'base', fields: [{ dbname: 'WageShareRole', value: 2, nshow: true }] },
        { dbname: 'lines', fields: [list(rows)] },
      ],
    },
    { url, page: new WageShareForm() },
  ) as WageShareForm;

const shown = (page: WageShareForm) => page.billList.map((card) => card.map(({ text }) => text));

const rows: Cell[][] = [
  [1, '__json:{fieldvalue:7,links:[{title:"甲"},{title:"乙"}]}', 3],
  [2, '<span>丙</span>', ''],
  [3, '<span class="x">丁</span>', 0.5],
];

test('the cells of the server stand on the cards, and go back with what was entered', async () => {
  const page = open('http://erp/a.ashx', rows);
  expect(shown(page)).toEqual([
    ['甲', '3.00'],
    ['丙', '0.00'],
    ['', '0.50'],
  ]);
  page.billList[1]![1]!.value = 40;
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  await page.save();
  const names = lastRequest().pairs.map(([name]) => name);
  expect(names).toEqual(['__billuiinfo', '__uilayout', 'WageShareRole', 'shares']);
  const [, ...lines] = String(valueOf('shares')).split('\u0002\u0004');
  expect(lines.map((line) => line.split('\u0001\u0003'))).toEqual([
    ['1', '7', '3.00'],
    ['2', '丙', '40'],
    ['3', '', '0.50'],
  ]);
});

test.each([
  [1, '37.5'],
  [0, '37.50'],
])('a share has the decimals of its column (%s), or else those of the page', (numbit, expected) => {
  const page = open('http://erp/a.ashx', [[1, '甲', 37.5]]);
  page.lvw!.headers[2]!.numbit = numbit;
  page.dealPageData(page.lvw!);
  expect(page.billList[0]![1]!.value).toBe(expected);
});

test.each([
  ['?wfpId=5&TaskId=3&cateIds=1,2&wsRole=2&WAID=9', '?wfpId=5&TaskId=3&cateIds=1,2&wsRole=4'],
  ['?cateIds=1&TaskId=8&wsRole=2&wfpId=9', '?cateIds=1&TaskId=8&wsRole=4&wfpId=9'],
  ['?wfpId=5', '?wfpId=5&wsRole=4'],
])('another rule is asked about at %s', async (query, asked) => {
  const page = open(`http://erp/a.ashx${query}`, rows);
  const answer: PageDocument = {
    header: {},
    body: {
      callback: {
        scripttext: 'ui.toast("请填写比例");ui.close()',
        layouts: [
          { dbname: 'lines', visible: true, fields: [{ dbname: 'shares', nshow: true, updated: true }] },
        ],
        newbill: { groups: [{ dbname: 'lines', fields: [list([[4, '戊', 50]])] }] },
      },
    },
  };
  vi.mocked(post).mockResolvedValue(answer);
  const [toast, close] = [vi.spyOn(ui, 'toast'), vi.spyOn(ui, 'close')];
  await page.listCallback({ dbname: 'Remark', v: 1 });
  expect(post).not.toHaveBeenCalled();
  await page.listCallback({ dbname: 'WageShareRole', v: 4, n: '手动', callback });
  const { url, pairs } = lastRequest();
  expect(url).toBe(`http://erp/a.ashx${asked}`);
  expect(pairs.map(([name]) => name)).toEqual([
    '__billid',
    '__billbackevent',
    '__billuiinfo',
    '__uilayout',
    'WageShareRole',
    '__RealDomJSON',
  ]);
  expect(JSON.parse(valueOf('__RealDomJSON') as string)).toMatchObject({ ID: 'WageShareRole', Value: '4' });
  expect(shown(page)).toEqual([['戊', '50.00']]);
  expect(toast).toHaveBeenCalledWith('请填写比例');
  expect(close).not.toHaveBeenCalled();
});

test('the rule whose shares are shown asks for nothing, unless another one is on its way or was refused', async () => {
  const page = open('http://erp/a.ashx', rows);
  const field = page.bill.groups![0]!.fields[0]!;
  const choose = (value: number) => {
    noteValues(field);
    field.value = value;
    return page.listCallback({ dbname: 'WageShareRole', v: value, callback });
  };
  page.billList[0]![1]!.value = 2;
  await choose(2);
  expect(post).not.toHaveBeenCalled();

  const question = `<ajaxscript>var breakcallbacksign='s1';var result=(window.confirm("继续吗？")?1:0);</ajaxscript>`;
  vi.spyOn(ui, 'confirm').mockResolvedValueOnce('cancel');
  vi.mocked(post).mockResolvedValueOnce(question as never);
  await choose(4);
  expect([field.value, page.billList[0]![1]!.value]).toEqual([2, 2]);
  await choose(2);
  expect(post).toHaveBeenCalledTimes(1);

  vi.mocked(post).mockRejectedValueOnce('访问不太顺畅').mockResolvedValue({ header: {}, body: {} });
  await choose(3);
  await choose(3);
  await choose(2);
  await choose(2);
  expect(post).toHaveBeenCalledTimes(4);
});

test('an amount outside the rows that is typed while a rule is asked about is told, and then follows from it', async () => {
  const page = open('http://erp/a.ashx', rows);
  const amount = { dbname: 'amount', value: '1', nshow: true };
  page.bill.groups![0]!.fields.push(amount);
  vi.mocked(post).mockImplementation(async () => {
    const v = `${valueOf('amount') as string}0`;
    page.bill.groups![0]!.fields[1]!.value = '5';
    const fields = [{ dbname: 'amount', newattributes: [{ n: 'value', v }] }];
    return { header: {}, body: { callback: { layouts: [{ dbname: 'base', fields }] } } } as PageDocument;
  });
  await page.listCallback({ dbname: 'WageShareRole', v: 4, callback });
  expect(page.bill.groups![0]!.fields[1]!.value).toBe('50');
});

test('what is only looked up is read-only', () => {
  const page = open('http://erp/a.ashx', rows, 'details');
  expect([page.isDetail, page.billList[0]![1]!.display]).toEqual([true, 'readonly']);
});

test('of the script of an answer, only its notice counts', () => {
  open('http://erp/a.ashx', rows);
  const toast = vi.spyOn(ui, 'toast').mockReset();
  showNotice('app.sendMessage("a","b")');
  showNotice('app.sendMessage("a");ui.toast("b")');
  showNotice('var __js_v_vr1="c";;ui.toast(__js_v_vr1);app.sendMessage("a")');
  expect(toast.mock.calls).toEqual([['b'], ['c']]);
});
