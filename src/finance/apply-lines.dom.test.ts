import { beforeEach, expect, it, vi } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { allRequests, valueOf } from '@/shell/fake-post';
import { privateScript } from '@/shell/private-script';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { expenseApplication, expenseLine } from './apply-lines';
import { ExpensePage } from './expense-page';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => void vi.mocked(post).mockReset());

const soon = () => new Promise((resolve) => setTimeout(resolve));

function openApplication() {
  const columns = { id: {}, kind: { display: 'readonly', uitype: 'textbox' } };
  const rows = ['差旅费', '办公费', '招待费'].map((kind, place) => [place + 1, kind]);
  const group = detailGroup(columns, rows, { dbname: 'paysqList', nshow: true });
  const page = openEditor(
    { caption: '费用申请添加', groups: [{ ...group, title: '申请明细', dbname: 'DetailInfo' }] },
    { page: new ExpensePage(), script: () => privateScript(expenseApplication()) },
  );
  const ask = vi.fn();
  page.$refs.dialog = { creatDialog: ask } as never;
  return { page, ask };
}

const answer = (body: PageDocument['body'], scripttext?: string) => ({ header: {}, body, scripttext });

it.each([
  ['the server has deleted them', answer({ callback: { scripttext: '' } }), [2]],
  ['the server says so', answer({ message: { text: '删除成功' } }), [2]],
  ['the bill was changed elsewhere', answer({}, 'app.uiConfirm("该单据已被他人修改")'), [1, 2, 3]],
  ['no answer has come', undefined, [1, 2, 3]],
  ['a page of another kind has come', '<h1>404</h1>' as never, [1, 2, 3]],
])('ticked lines leave the application when %s', async (_, reply, left) => {
  const { page, ask } = openApplication();
  const tellsOfChange = vi.spyOn(app, 'uiConfirm').mockResolvedValue();
  page.deleteDetail();
  expect(ask).not.toHaveBeenCalled();

  page.changeSelDi(0);
  page.changeSelDi(2);
  page.deleteDetail();
  expect(ask).toHaveBeenCalledOnce();
  page.cancelDelete();
  expect(post).not.toHaveBeenCalled();

  vi.mocked(post).mockResolvedValueOnce(reply);
  page.deleteDetail();
  page.sureDelete();
  await soon();
  expect(valueOf('__msgId')).toBe('MobileBatchDelete');
  expect((JSON.parse(valueOf('currrowdata') as string) as { id: number }[]).map(({ id }) => id)).toEqual([
    1, 3,
  ]);
  expect(page.lvwData.listview!.rows.map(([id]) => id)).toEqual(left);
  expect(tellsOfChange).toHaveBeenCalledTimes(reply?.scripttext ? 1 : 0);
});

it('asks what the server asks, and deletes the same lines then', async () => {
  const { page } = openApplication();
  page.changeSelDi(1);
  const question = `<ajaxscript>var breakcallbacksign='x';window.confirm("已有借款")</ajaxscript>`;
  vi.mocked(post).mockResolvedValueOnce(question).mockResolvedValueOnce(answer({}));
  vi.spyOn(ui, 'confirm').mockResolvedValue('confirm');
  window.sureDeletSelect!();
  await soon();
  await soon();
  const [first, second] = allRequests();
  expect(second!.values).toEqual({ ...first!.values, sysbreakscriptitem_x: '1' });
  expect(page.detailList).toHaveLength(2);
});

it('takes lines that were changed on a page of their own', async () => {
  const { page } = openApplication();
  const groups = [{ ...page.bill.groups![0]!, fields: [] }];
  vi.mocked(post).mockResolvedValue(answer({ callback: { newbill: { groups } } }));
  for (const line of [undefined, 'line 1']) {
    app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === 'edit-details-save')!.fun(line as never);
    await soon();
  }
  const [first, second] = allRequests();
  expect([first!.values.addData, second!.values.addData]).toEqual([undefined, 'line 1']);
  expect(first).toMatchObject({ cmdkey: 'SYSBillFieldCallBack', cmdtxt: 'OnScanfChildrenRefresh' });
});

it.each([
  ['费用申请明细添加', true],
  ['费用申请明细修改', false],
])('%s: goes on with a further line: %s', (title, goesOn) => {
  const page = openEditor(
    { ui: { title }, groups: [] },
    { page: new ExpensePage(), script: () => privateScript(expenseLine()) },
  );
  expect([page.isClearMarginBottom, page.isBottomDoubleBtns]).toEqual([true, goesOn]);
});
