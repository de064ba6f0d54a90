import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import { toRaw } from 'vue';
import { noteEntered } from '@/document/entries';
import { completeForm } from '@/document/form-changes';
import { lastRequest, readEnvelope, valueOf } from '@/shell/fake-post';
import type { CallbackRecord, Cell, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { detailGroup, openEditor } from './fake-editor';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
});

const open = () =>
  openEditor({
    groups: [
      { dbname: 'base', fields: [{ dbname: 'company', value: 3 }, { dbname: 'phone' }] },
      detailGroup({ title: {} }, [['a']]),
    ],
  });
const phone = (value: string): PageDocument => {
  const callback: CallbackRecord = {
    newbill: { groups: [{ dbname: 'base', fields: [{ dbname: 'phone', value, text: value }] }] },
  };
  return { header: {}, body: { callback } };
};
const choice = { dbname: 'company', callback: [{ procname: 'CompanyChange' }] };

test('a choice is told to the server, and changes what depends on it', async () => {
  const page = open();
  vi.mocked(post).mockResolvedValue(phone('138'));
  await page.listCallback({ title: '供应商', src: choice });
  expect(lastRequest()).toMatchObject({
    url: 'http://erp/page.ashx',
    model: 'Bill',
    action: 'init',
    session: null,
    cmdkey: 'SYSBillFieldCallBack',
    cmdtxt: 'CompanyChange',
    values: { company: '3' },
  });
  expect(page.bill.groups![0]!.fields[1]!.value).toBe('138');
  expect(page.detailList).toHaveLength(1);
});

const partLines = (rows: Cell[][]) =>
  detailGroup({ '-id': {}, title: {}, num1: {}, remark: { display: 'editable' } }, rows);

test.each([
  ['none', []],
  ['null', null],
  ['more', [8, 9, 7]],
  ['as many others', [8, 9]],
])(
  'lines stay as they are shown where a choice concerns the other fields, though its answer brings %s',
  async (_, ids) => {
    vi.stubGlobal('meshandle', () => {});
    const page = openEditor({
      groups: [
        { dbname: 'base', fields: [choice, { dbname: 'phone' }] },
        partLines([
          [1, 'a', 2, ''],
          [2, 'b', 3, ''],
        ]),
      ],
    });
    page.detailList[1]!.details[0]!.value = 'typed';
    const answer = phone('138');
    const lines = partLines((ids ?? []).map((id) => [id, 'x', 1, '']));
    if (!ids) Object.assign(lines.fields[0]!, { listview: null });
    answer.body.callback!.newbill!.groups!.push(lines);
    answer.body.callback!.layouts = [{ dbname: 'base', visible: true }];
    vi.mocked(post).mockResolvedValue(answer);
    for (const choose of [() => page.listCallback({ src: choice }), () => page.applyCallback(choice)]) {
      await choose();
      expect(page.bill.groups![0]!.fields[1]!.value).toBe('138');
      expect(page.detailList.map(({ infos }) => infos.pName.value)).toEqual(['a', 'b']);
      page.details.writeCards();
      const [list] = page.bill.groups![1]!.fields;
      expect(list!.listview!.rows.map((row) => row.join())).toEqual(['1,a,2,', '2,b,3,typed']);
    }
  },
);

test('an answer that a newer one has overtaken is dropped', async () => {
  const page = open();
  let answerFirst: ((answer: PageDocument) => void) | undefined;
  vi.mocked(post)
    .mockReturnValueOnce(new Promise((resolve) => (answerFirst = resolve as typeof answerFirst)))
    .mockResolvedValueOnce(phone('new'));
  const first = page.applyCallback(choice);
  await page.applyCallback(choice);
  answerFirst!(phone('old'));
  await first;
  expect(page.bill.groups![0]!.fields[1]!.value).toBe('new');
});

test('a script may take choices over; without an event nothing is posted', async () => {
  const page = open();
  await page.listCallback({ dbname: 'sort' });
  const listCallback = vi.fn();
  vi.stubGlobal('listCallback', listCallback);
  await page.listCallback(choice);
  expect(listCallback).toHaveBeenCalledWith(page, choice);
  expect(post).not.toHaveBeenCalled();
  vi.mocked(post).mockResolvedValue(phone('1'));
  await page.listCallback(choice, 1);
  expect(post).toHaveBeenCalledOnce();
});

test('an answer that would undo what was entered meanwhile is asked for again', async () => {
  const page = open();
  const entered = page.bill.groups![0]!.fields[1]!;
  vi.mocked(post)
    .mockImplementationOnce(async () => {
      entered.value = entered.text = '139';
      return phone('');
    })
    .mockImplementationOnce(async (_url, envelope) => phone(readEnvelope(envelope).values.phone as string));
  await page.listCallback(choice);
  expect(entered.value).toBe('139');
  // The field keeps its record, and with it its component and the focus.
  expect(toRaw(page.bill.groups![0]!.fields[1])).toBe(toRaw(entered));
});

/** A form with a price, what has followed from it, and a line with a remark. */
const priced = (prices: string[], remark: string) => [
  {
    dbname: 'base',
    fields: ['price', 'total', 'rate'].map((name, place) => ({
      dbname: name,
      title: name,
      uitype: 'moneybox',
      value: prices[place]!,
    })),
  },
  detailGroup({ title: {}, remark: { display: 'editable' } }, [['a', remark]], { dbname: 'lines' }),
];

test('a save stops where it replaces what was entered, and not for what has followed from that', async () => {
  const page = openEditor({ groups: priced(['88.00', '88.00', '7.00'], 'mine') });
  const [price, , rate] = page.bill.groups![0]!.fields;
  for (const field of [price!, rate!]) noteEntered(field);
  noteEntered(page.detailList[0]!.details[0]!, 0);
  const callback = { newbill: { groups: priced(['5', '5', '7'], 'theirs') } } as CallbackRecord;
  vi.mocked(post)
    .mockRejectedValueOnce(new AxiosError('no network'))
    .mockImplementation(async () => structuredClone({ header: {}, body: { callback } }));
  const toast = (ui.toast = vi.fn());
  await page.listCallback(choice);
  expect([await completeForm(), await completeForm()]).toEqual([false, true]);
  expect(toast.mock.calls).toEqual([['price、产品明细 已变更，请核对后重试']]);
});

const writes = (row: number, column: string, value: string): PageDocument => {
  const scripttext = `window.ListView.SVR_UpdateCellsValue("lines",[${row}],"${column}","${value}",1)`;
  return { header: {}, body: { callback: { scripttext } } };
};

test('an answer names lines by their places, and is asked for again when a line has been deleted since', async () => {
  const page = openEditor({ groups: [detailGroup({ title: {} }, [['a'], ['b'], ['c']])] });
  vi.mocked(post)
    .mockImplementationOnce(async () => {
      page.details.remove([page.detailList[0]!]);
      return writes(1, 'title', 'new');
    })
    .mockResolvedValueOnce(writes(0, 'title', 'new'));
  await page.listCallback(choice);
  expect(page.lvwData.listview!.rows.map(([title]) => title)).toEqual(['new', 'c']);
});

test('an answer that writes into lines is asked for again when one was typed into since', async () => {
  const remark = { cansave: 1, display: 'editable' } as const;
  const page = openEditor({ groups: [detailGroup({ title: {}, remark }, [['a', '']])] });
  const typed = () => page.detailList[0]!.details[0]!;
  vi.mocked(post)
    .mockImplementationOnce(async () => {
      typed().value = 'mine';
      return writes(0, 'remark', 'theirs');
    })
    .mockResolvedValueOnce(writes(0, 'title', 'new'));
  await page.listCallback(choice);
  expect([valueOf('lines'), typed().value]).toEqual([expect.stringContaining('mine'), 'mine']);
});

test('what a choice posts, and where to, follows from its shape', async () => {
  const page = open();
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  const src = { dbname: 'repair', url: 'list.asp?a=1', id: 'repair_sl', value: 7 };
  await page.listCallback({ src });
  expect(lastRequest()).toMatchObject({ url: 'http://erp/DealAdd_refresh.asp?a=1&listID=7', model: 'bill' });

  await page.listCallback({ action: 'x:OlderEvent:y', COMPANY: 5 });
  expect(lastRequest()).toMatchObject({
    url: 'http://erp/page.ashx?__msgid=sysfieldcallback',
    values: { __billbackevent: 'OlderEvent', company: 5 },
  });
  expect(lastRequest()).not.toHaveProperty('model');

  vi.mocked(post).mockClear();
  await page.listCallback({ src: { ...src, id: 'other' }, callback: { procname: 'x' } });
  await page.listCallback({ Receiver: 'a', Mobile: '138' });
  expect(post).not.toHaveBeenCalled();
});

test('on some pages, a chosen row fills the fields of the same names', async () => {
  const page = open();
  const held = () => page.bill.groups![0]!.fields.map(({ value }) => value);
  await page.listCallback({ Company: 5, PHONE: '138' });
  expect(held()).toEqual([3, undefined]);
  page.choicesFillForm = true;
  await page.listCallback({ company: 7, uitype: 'selectbox' });
  expect(held()).toEqual([3, undefined]);
  await page.listCallback({ Company: 5, PHONE: '138' });
  expect(held()).toEqual([5, '138']);
});

test('the server may ask back; the choice is posted again with the consent', async () => {
  const page = open();
  const question = `<ajaxscript>var breakcallbacksign='s';window.confirm("?")</ajaxscript>`;
  const hooks = { listCallbackConfirm: vi.fn(), initListviewData: vi.fn(), updateProduct: vi.fn() };
  for (const [name, hook] of Object.entries(hooks)) vi.stubGlobal(name, hook);
  vi.mocked(post).mockResolvedValueOnce(question);
  await page.listCallback(choice);
  expect(hooks.listCallbackConfirm).toHaveBeenCalledWith(choice, question);
  expect(hooks.updateProduct).not.toHaveBeenCalled();

  Object.assign(window, { originData: choice, sysbreakscriptitem_: 's' });
  vi.mocked(post).mockResolvedValueOnce(phone('1'));
  await page.sureDelete();
  expect(lastRequest().values).toMatchObject({ sysbreakscriptitem_s: '1' });
  expect([window.listCallbackConfirmData, window.sysbreakscriptitem_]).toEqual([null, '']);
  expect(hooks.initListviewData).toHaveBeenCalledOnce();
});

test('new cells of the detail list reach their row', async () => {
  const page = open();
  const scripttext = 'window.ListView.SVR_UpdateCellsValue("lines",[0],"title","new",1)';
  vi.mocked(post).mockResolvedValue({ header: {}, body: { callback: { scripttext } } });
  await page.listCallback(choice);
  expect([page.detailList[0]!.infos.pName.value, page.lvwData.listview!.rows[0]![0]]).toEqual(['new', 'new']);
});

test('a warehouse concerns all rows, whichever are ticked', async () => {
  const page = open();
  const ticks: number[][] = [];
  vi.spyOn(Bill, 'NetVerGetBillCBParams').mockImplementation(() => {
    ticks.push(page.selectDi);
    return new Map();
  });
  vi.mocked(post).mockResolvedValue(phone('1'));
  await page.applyCallback({ ...choice, dbname: 'ck' });
  expect([ticks[0], page.selectDi]).toEqual([[0], []]);
});

const unit = (formula: string) =>
  openEditor({
    caption: '明细编辑',
    groups: [
      {
        fields: [
          { dbname: 'commUnitAttr', defvalue: '{vformula:{long:1}}' },
          { dbname: 'formula_long', formula, value: 1 },
          { dbname: 'a_1', value: 2 },
          { dbname: 'b', value: 1.5 },
          { dbname: 'Big', value: 1.5 },
        ],
      },
    ],
  }).bill.groups![0]!.fields[1]!.value;

test('the formula of a unit gives a quantity when the page of a line opens', () => {
  expect([unit('@a_1*@b'), unit('@a_1*@Big'), unit('@a_1*@none')]).toEqual([3, 1, 1]);
});
