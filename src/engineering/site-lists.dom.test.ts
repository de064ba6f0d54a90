/*
 * Runs the private scripts of several lists and one form against a fake page and checks what the
 * user would see and what is posted. For a list, rowOf turns named cells into an answer of the
 * server, open loads the script and fetches that one row, and summary reduces the card to plain
 * values. The tests share the queue of answers in posted and the clock in now. An answer has to be
 * queued before the call that uses it up, in the order of the requests.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openEditor } from '@/editor/fake-editor';
import { listOf, openList, posted, summary } from '@/list/fake-list';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { Cell, ColumnHeader } from '@/shell/page-document';

// Everything in the module but post stays real. Vitest lifts this call above the imports, so they
// already get the replaced post.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
let now = Date.now();
beforeEach(() => {
  // This drops recorded calls and unused answers as well, so none of them reach the next test. The
  // last test relies on it when it expects no calls at all.
  posted.mockReset();
  // Date alone is faked, so real timers go on running. The clock starts each test at least 100
  // seconds later than the one before and never runs back.
  vi.useFakeTimers({ toFake: ['Date'], now: (now += 100_000) });
});

/** Cells by the names of their columns. Those with a caption are shown. */
type Cells = Record<string, Cell | [caption: string, cell: Cell, column?: ColumnHeader]>;

function rowOf(cells: Cells) {
  const columns = Object.entries(cells).map(([dbname, cell]) =>
    Array.isArray(cell) ? { dbname, title: cell[0], ...cell[2] } : { dbname },
  );
  // Values and columns are both taken from the same object in the same order, which keeps each
  // value under its own column.
  return listOf([Object.values(cells).map((cell) => (Array.isArray(cell) ? cell[1] : cell))], columns);
}

/** Opens a list of one row with its private script. */
async function open(script: () => Promise<unknown>, cells: Cells) {
  // The scripts do their work on loading. Without the reset, a second import of the same script
  // would come from the cache and do nothing for the new page.
  vi.resetModules();
  const opened = openList(Promise.resolve(listOf([])));
  await script();
  // The row is queued after the script has loaded and just before the list is fetched, so that
  // this fetch is the one to receive it.
  posted.mockResolvedValueOnce(rowOf(cells));
  await opened.page.getListData();
  return { ...opened, card: summary(opened.page.list[0]!) };
}

const opens = (linkurl: string) => ({ mobileui: { linkurl } });
/**
 * The sign s1 comes back in the name of the field that carries the user's answer.
 */
const question = `<ajaxscript>var breakcallbacksign='s1';var result=(window.confirm("继续?")?1:0);</ajaxscript>`;

/**
 * A function and not a finished import, because open has to load the script anew for each page.
 */
const surveys = () => import('./scripts/view/sales/pages/engineeringprojects/explore/explorelist');

test('a survey has its links, all of its states, and what can be done with it', async () => {
  const { card } = await open(surveys, {
    Title: ['主题', `<a onclick="app.OpenUrl('Explore.ashx?ord=1',1)"> 勘察<b>1</b> </a>`],
    CateName: ['人员', '张三'],
    Status: ['状态', '待审批|已完成'],
    mobileCol: ['操作', '[{"Name":"审批","Url":"a?ord=1"},{"Name":"修改","Url":"b"}]'],
    Approver: ['审批人', ''],
    Area: ['面积', 0, { unit: '@unit' }],
    Remark: ['备注', ''],
    unit: '米',
  });
  expect(card).toMatchObject({
    titles: [['勘察1', 'Explore.ashx?ord=1'], '张三'],
    status: ['待审批 ing', '已完成 success'],
    buttons: [
      ['审批', 'a?ord=1'],
      ['修改', 'b'],
    ],
  });
  // The comparison is exact: the empty Approver must be missing while the empty Remark is there.
  // The unit of Area is read from the cell unit, and 0 counts as a value, hence 0 米.
  expect(card.lines).toEqual({ 面积: '0 米', 备注: '' });
  // An empty array, an empty text and a text that is no JSON must each give no buttons and no
  // error.
  for (const actions of ['[]', '', '审批']) {
    expect((await open(surveys, { mobileCol: ['操作', actions] })).card.buttons).toEqual([]);
  }
});

test('labour has one state of each kind, and buttons that are posted with the row', async () => {
  const { page, card } = await open(
    () => import('./scripts/view/sales/pages/engineeringprojects/labor/laborlist'),
    {
      Title: ['主题', '安装'],
      ApprovalStatus: ['审批', '审批通过|归档'],
      AcceptanceResult: ['验收', '待验收'],
      op: ['操作', 'button:[验收,@open==1,1][修改,@open==2][删除]'],
      Id: 1,
      id: 7,
      open: 1,
    },
  );
  // Of 审批通过|归档 just the first state is shown. With open at 1 the button 验收 meets its condition and
  // 修改, which wants 2, does not; 删除, which has none, is not shown either.
  expect(card).toMatchObject({ status: ['审批通过 success', '待验收 ing'], buttons: [['验收', 'callback']] });
  // The first answer to the button is a question, so a dialog opens before the work is done.
  posted.mockResolvedValueOnce(question);
  const creatDialog = vi.fn();
  page.$refs.dialog = { creatDialog } as never;
  await page.toOtherPage(page.list[0]!.buttons[0]!);
  // The row holds both Id 1 and id 7, so 7 proves which column the key comes from.
  expect(valueOf('keyfieldvalue')).toBe(7);
  expect(creatDialog).toHaveBeenCalledWith(expect.objectContaining({ title: '继续?' }));
  // This answers the second request, the one that sure sends with the user's consent.
  posted.mockResolvedValueOnce({ header: {}, body: {} });
  now += 5000;
  vi.setSystemTime(now);
  await page.sure();
  // The field is named after the sign in the question, and 1 stands for yes, as in the script of
  // the question.
  expect(valueOf('sysbreakscriptitem_s1')).toBe('1');
});

test('a safety check leads to pages below the root of the server', async () => {
  const { page, card, effects } = await open(
    () => import('./scripts/view/sales/pages/engineeringprojects/construction/securitychecklist'),
    {
      Title: ['主题', '临时用电', opens('sales/check.ashx?ord={@ID}')],
      CateName: ['人员', '张三', opens('staff?ord={@ID}')],
      ApprovalStatus: ['状态', '待审批|未整改'],
      Project: [
        '项目',
        '厂房',
        { formathtml: "script:app.CLinkHtml('@Project', 'sysn/view/p.ashx?ord='+@ID,1,1)" },
      ],
      op: ['操作', 'button:[整改,@ID>5][审批,!@none]'],
      ID: 9,
    },
  );
  expect(card).toEqual({
    titles: ['临时用电', ['张三', 'staff?ord=9']],
    status: ['待审批 ing'],
    lines: { 项目: '厂房' },
    buttons: [
      ['整改', 'callback'],
      ['审批', 'callback'],
    ],
    url: '/sales/check.ashx?ord=9',
  });
  // The address in the format begins with sysn/; in the finished link that part is gone and a
  // slash leads.
  expect(page.list[0]!.fields[0]!.url).toBe('/view/p.ashx?ord=9');

  // The server may open a page in two ways: through a variable passed to openPage, or by
  // app.OpenUrl with a title. Both have to lead to the same kind of address.
  for (const [address, scripttext] of [
    ['mend.ashx?ord=9', 'var __js_v_vr1="../../sysn/view/mend.ashx?ord=9";;openPage(__js_v_vr1)'],
    ['audit.ashx?ord=', 'app.OpenUrl("../../sysn/view/audit.ashx?ord=","审批")'],
  ]) {
    vi.setSystemTime((now += 5000));
    posted.mockResolvedValueOnce({ header: {}, body: { callback: { scripttext } } });
    // The second answer is for the page that the script of the first one opens.
    posted.mockResolvedValueOnce({ header: {}, body: { model: 'bill' } });
    await page.toOtherPage(page.list[0]!.buttons[0]!);
    const url = `http://erp/sysn/view/${address}`;
    // The page may open only after toOtherPage has finished, so the test waits for it.
    await vi.waitFor(() => expect(effects()).toContainEqual(['page', url]));
    expect(lastRequest().url).toBe(url);
  }
});

test('a choice on the form for a survey is taken back when the user says no to the question about it', async () => {
  const field = { dbname: 'project', text: '二号厂房', value: 2 };
  // The form already holds the new choice, 2, when the question comes.
  const page = openEditor({ groups: [{ fields: [field] }] });
  await import('./scripts/view/sales/pages/engineeringprojects/explore/exploreadd');
  const creatDialog = vi.fn();
  page.$refs.dialog = { creatDialog } as never;
  // Loading the script has put this hook on the window. It receives the field as it was before the
  // choice, with the value 1.
  window.listCallbackConfirm!({ originObj: { dbname: 'project', text: '一号厂房', value: 1 } }, question);
  expect(creatDialog).toHaveBeenCalledWith(
    expect.objectContaining({ title: '继续?', cancelButtontxt: '取消', sureButtontxt: '确定' }),
  );
  // Saying no puts the former text and value back into the field of the form.
  page.cancelDelete();
  expect(page.bill.groups![0]!.fields[0]).toMatchObject({ text: '一号厂房', value: 1 });
  // Refusing is settled in the page alone: no request goes out.
  expect([window.sysbreakscriptitem_, posted.mock.calls]).toEqual(['', []]);
});
