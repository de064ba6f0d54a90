/*
 * Follows choices on the page of instalments from the pick to the request and back into the cards,
 * and then the saving of the plan. `open` builds a form with both lists of instalments, and
 * `answers` queues one reply of the server. Replies are used up in the order in which they were
 * queued, so each test queues them in the order of the requests it expects. What was sent is read
 * from the mocked `post`.
 */
import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { handlers } from '@/editor/field-events';
import { allRequests, lastRequest } from '@/shell/fake-post';
import type { CallbackRecord, Cell, ColumnHeader, Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { PaybackPlan } from './payback-plan';
import { savePlan } from './payback-saving';
import { paybackScript } from './payback-script';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
// The reset also drops queued replies that a test has left over, which the next one would
// otherwise receive.
beforeEach(() => vi.mocked(post).mockReset());

const edited: ColumnHeader = { display: 'editable', cansave: 1 };
/**
 * The name of the procedure is what the request later carries as `cmdtxt`.
 */
const asks = (procname: string) => ({ callback: [{ procname }] });

/**
 * The group gets a name other than that of its list, so that looking for `paybacklist` finds the
 * list field.
 */
const list = (dbname: string, columns: Record<string, ColumnHeader>, rows: Cell[][]) => {
  const group = detailGroup(columns, rows, { dbname, nshow: true });
  return { ...group, dbname: `${dbname} group` };
};
const shares = (rows: Cell[][]) => list('paybacklist2', { '-Inx': {}, PaybackRatio: edited }, rows);

function open(type: number, ...fields: Field[]): PaybackPlan {
  const amount = { ...edited, dbtype: 'money' };
  const process: ColumnHeader = { ...edited, uitype: 'linkbox', title: '工序' };
  // A row follows the order of these columns: `[2, 2, 400, '', '']` is number 2, task 2, an amount
  // of 400, and neither a process nor a store.
  const columns = { '-Inx': {}, '-TaskID': {}, PayPlanMoney: amount, WFPAID: process, Store: { ...process, title: '仓库', ...asks('OnStore') } }; // prettier-ignore
  const own: Field[] = [{ dbname: 'PlanStageType', value: type }, { dbname: 'PayFPMoney', value: 900 }, ...fields]; // prettier-ignore
  const groups = [
    { dbname: 'base', fields: own },
    list('paybacklist', columns, [[1, 0, 300, '', ''], [2, 2, 400, '', '']]), // prettier-ignore
    shares([[1, 100]]),
  ];
  const page = new PaybackPlan();
  return openEditor({ groups }, { page, script: () => editorScript(paybackScript) }) as PaybackPlan;
}

const answers = (callback: CallbackRecord) =>
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback } } as PageDocument);

test('a template brings the instalments by progress', async () => {
  const page = open(2, { dbname: 'template' });
  // The template replaces the single share of 100 by 30 and 70, so the sum stays 100 while the
  // number of rows goes from one to two. The instalments by the contract keep their two cards.
  answers({ newbill: { groups: [shares([[1, 30], [2, 70]])] } }); // prettier-ignore
  await page.listGongxuCallback({ dbname: 'template', v: 5, ...asks('OnTemplate') });
  expect(lastRequest()).toMatchObject({ cmdtxt: 'OnTemplate', values: { template: 5 } });
  // The question about a template carries the chosen value alone, not the form.
  expect(Object.keys(lastRequest().values)).toEqual(['template']);
  expect([page.details.cards.length, page.amounts.cards.length]).toEqual([2, 2]);
  expect([page.percentPrice, page.details.rows.length]).toEqual(['100', 2]);
  // Without a callback there is no event to ask about, so no request follows.
  await page.listGongxuCallback({ dbname: 'other', v: 1 });
  // The choice of a person means nothing for the plan.
  handlers(page, page.formEvents).applyusercallback?.({ dbname: 'person', ...asks('OnPerson') });
  expect(post).toHaveBeenCalledOnce();
});

test('a plan that is saved as soon as its template is chosen has the instalments of that', async () => {
  const page = open(2, { dbname: 'template' });
  vi.stubGlobal('commitBillVeriffields', () => true);
  // Does what the entry of the page registers under this name.
  vi.stubGlobal('btmToolsBtnEvent', () => void savePlan(page, {}));
  // A share of 0 would keep the plan from being saved, so the save below depends on the shares
  // that the template brings.
  page.details.cards[0]!.details[0]!.value = 0;
  page.sumvUpdate();
  // The first question gets lost, the second brings the template, and the third reply belongs to
  // the save.
  vi.mocked(post).mockRejectedValueOnce(new AxiosError('lost'));
  answers({ newbill: { groups: [shares([[1, 30], [2, 70]])] } }); // prettier-ignore
  answers({});
  // Not awaited, so that `save` is called while the question is still on its way.
  void page.listGongxuCallback({ dbname: 'template', v: 5, ...asks('OnTemplate') });
  page.save();
  const event = 'SYSBillFieldCallBack';
  await vi.waitFor(() =>
    expect(allRequests().map(({ cmdkey }) => cmdkey)).toEqual([event, event, 'SysBillSave']),
  );
  // The shares of the template went out, 30 first and 70 last. `[^]` matches the separators
  // between them, too.
  expect(String(lastRequest().values.paybacklist2)).toMatch(/30[^]*70$/);
});

/**
 * A deep copy, so that the amount changed for the reply doesn't reach the page before the reply
 * does.
 */
const copy = <Copied>(record: Copied): Copied => JSON.parse(JSON.stringify(record));

const cell = (page: PaybackPlan, place: number, name: string) =>
  page.amounts.cards[place]!.details.find(({ dbname }) => dbname === name)!;

test('a process that the server agrees to goes out with the form once more', async () => {
  const page = open(1, { dbname: 'note', value: 'a' }, { dbname: 'callctrl' });
  // The rows differ in `-TaskID`, 0 and 2; the process of the second one can't be edited.
  expect([0, 1].map((place) => cell(page, place, 'WFPAID').display)).toEqual(['editable', 'disedit']);
  const toast = vi.spyOn(ui, 'toast');
  // `Object.assign` returns the cell itself, so the picked field is the one that stands on the
  // card.
  const src = Object.assign(cell(page, 1, 'WFPAID'), { value: 15, text: '车削' });
  // Typed but not yet written to the row. Both requests must carry this 350, and the reply then
  // puts 380 in its place.
  cell(page, 0, 'PayPlanMoney').value = 350;
  // `wpChooseCallback` in the script means that the server agrees and wants the form, which leads
  // to the second request.
  answers({ scripttext: 'ui.toast("已选择");window.wpChooseCallback()' });
  const instalments = copy(page.bill.groups![1]!);
  instalments.fields[0]!.listview!.rows[0]![2] = 380;
  answers({
    layouts: [
      { fields: [{ dbname: 'note', nshow: true, newattributes: [{ n: 'value', v: 'b' }] }] },
      { fields: [{ dbname: 'paybacklist', nshow: true, updated: true }] },
    ],
    newbill: { groups: [instalments] },
  });
  await page.listCallback({ src, position: 1 });
  // `listCallback` doesn't wait for the second request, which is sent on its own once the first is
  // answered.
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(2));
  expect(toast).toHaveBeenCalledWith('已选择');
  const paybacklist = expect.stringContaining('350');
  const values = { callctrl: 'wpChooseCallback', callctrldata: '1,0,15,车削', paybacklist };
  const [first, second] = allRequests();
  expect(first).toMatchObject({ cmdkey: 'SYSBillFieldCallBack', cmdtxt: 'callctrl', values });
  expect(second).toMatchObject({ values });
  // The form that goes out once more is no command, so it has none of the four parts of one.
  for (const name of ['model', 'action', 'cmdkey', 'cmdtxt']) expect(second).not.toHaveProperty(name);
  const [, , note] = page.bill.groups![0]!.fields;
  await vi.waitFor(() => expect(note).toMatchObject({ value: 'b', text: 'b' }));
  expect([0, 1].map((place) => cell(page, place, 'PayPlanMoney').value)).toEqual([380, 400]);
});

test('a work order is noted; any other choice concerns the cell in which it stands', async () => {
  const order: Field = { dbname: 'order', title: '派工/返工单', value: 8, ...asks('OnOrder') };
  // The `ord` of the picked row goes into the field `workassignId`: here 8.
  Object.assign(order, { autocomplete: { returndatacols: 'workassignId=ord' } });
  const page = open(1, order, { dbname: 'workassignId' });
  answers({ scripttext: 'ui.close' });
  await page.listCallback({ src: order, ord: 8 });
  expect(page.WAID).toBe(8);
  expect(lastRequest()).toMatchObject({ cmdtxt: 'OnOrder', values: { workassignId: 8 } });

  answers({});
  // Position 0 is a real card and must not be taken for a missing one. The choice goes out with
  // its row and column instead of a command.
  await page.listCallback({ src: Object.assign(cell(page, 0, 'Store'), { value: 2 }), position: 0 });
  const about = { __callname: 'WPCallback', __rowindex: '0', __coldbname: 'Store', callctrl: 'none' };
  expect(lastRequest().values).toMatchObject(about);

  // The field has a callback, but is neither an order nor a process and stands on no card, so the
  // count stays at two.
  await page.listCallback({ src: { dbname: 'note', title: '备注', ...asks('OnNote') } });
  expect(post).toHaveBeenCalledTimes(2);
});

test('a saved plan closes the page; when the script says so itself, nothing else in it counts', async () => {
  const page = open(1, { dbname: 'note', defvalue: 'x' });
  vi.stubGlobal('commitBillVeriffields', () => true);
  const [send, close] = [vi.spyOn(app, 'sendMessage'), vi.spyOn(ui, 'close').mockReturnValue()];
  const savestage = 'window.savestage({"dbname":"way","value":1})';
  answers({ scripttext: savestage });
  cell(page, 0, 'PayPlanMoney').value = 350;
  // Shows the first row as it is at the time of saving. The 350 in it proves that the cards are
  // written to the rows before the values are gathered.
  Bill.GetLvwData = ({ rows }) => String(rows[0]);
  await savePlan(page, {});
  expect(lastRequest().values.paybacklist).toBe('1,0,350,,');
  expect(send).toHaveBeenCalledWith('SysRefreshPlan_hk', { dbname: 'way', value: 1 });
  const { pairs, ...command } = lastRequest();
  expect(command).toMatchObject({ model: 'bill', action: 'init', cmdkey: 'SysBillSave' });
  // The order counts here as well: fields of the form first, then both lists, although the plan is
  // one by the contract.
  const names = ['PlanStageType', 'PayFPMoney', 'note', 'paybacklist', 'paybacklist2', '__billuiinfo', '__uilayout']; // prettier-ignore
  expect(pairs.map(([name]) => name)).toEqual(names);
  // A field without a value goes out with its default.
  expect(pairs[2]![1]).toBe('x');

  send.mockClear();
  // The script now asks for the closing itself, so the `savestage` behind it must send no message.
  // The spy on `close` isn't cleared in between: one call is expected over both saves.
  answers({ scripttext: `window.AfterSaveConfim();${savestage}` });
  await savePlan(page, {});
  expect(close).toHaveBeenCalledOnce();
  expect(send).not.toHaveBeenCalledWith('SysRefreshPlan_hk', expect.anything());
});

test('a plan by progress is saved when there are no instalments by the contract', async () => {
  const page = open(2);
  page.amounts.list!.rows = null as never;
  vi.stubGlobal('commitBillVeriffields', () => true);
  answers({});
  await savePlan(page, {});
  // Without rows the names of the columns that can be saved still go out, separated by control
  // characters.
  expect(lastRequest().values.paybacklist).toBe('PayPlanMoney\u0001\u0003WFPAID\u0001\u0003Store');
});
