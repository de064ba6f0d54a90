/*
 * Drives a sheet laid over a bill on a fake page, with the server's answers queued in `posted`.
 * `openSheet` builds the bill, lets `addBillLayer` make the sheet's data and hands that to a new
 * `CommitSheet`; `save` queues one answer, taps the submit button and gives the values of the last
 * command. The page, the sheet and its data are shared variables that are set anew before each
 * test, so a test that needs another bill calls `openSheet` again before it taps.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { CommitLayer } from '@/document/commit-layer';
import { registerFieldCheck } from '@/document/field-checks';
import type { Field, PageDocument } from '@/shell/page-document';
import { CommitSheet } from './commit-sheet';
import {
  answerWith,
  type FakeBill,
  field,
  lastCommand,
  openFakeBill,
  posted,
  question,
  scriptAnswer,
} from './fake-bill';
import { askInPage } from './second-confirmation';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

/**
 * The cmdkey makes `isSave` take the command for a save. The same button also serves in the
 * approvers' sheet, where `saveButtonOf` has to find it before a choice is posted.
 */
const submit = { dbname: 'bill.dosave', cmdkey: 'bill.dosave', title: '提交审批' };
const ask = vi.fn();
const askOutside = vi.fn();
let page: FakeBill;
let sheet: CommitSheet;
let datas: CommitLayer;

function openSheet(
  fields: Field[],
  caption = '采购添加',
  values: Field[] = [field('a', 'x'), field('b', 'y')],
): void {
  // The discount sits in the bottom bar, not among the bill's fields, so `c_zk` reaches a save
  // only by way of `discountValues`.
  page = openFakeBill(
    { caption, groups: [{ visible: true, fields: values }] },
    { bottomTools: { info: {}, btns: [], preferentialInfo: [{ children: [field('c_zk', 0.9)] }] } },
  );
  window.addBillLayer([{ title: '采购结算', groups: [{ fields }], commandbuttons: [submit] }]);
  datas = window.newApp!.commitLayerData!;
  sheet = new CommitSheet({ datas });
  sheet.element = document.body;
  // There are two places for a question: `ask` stands for the dialog within the sheet,
  // `askOutside` for the one on the page below.
  const refs = {
    dialog: { creatDialog: askOutside },
    commitLayer: { $refs: { dialog2: { creatDialog: ask } } },
  };
  window.confirmDialog = (answer, origin) => askInPage(refs, answer, origin);
}

/**
 * The answer is queued for one post only. If the tap posts nothing, it stays in the queue for the
 * next post, and the values given back are those of an earlier command.
 */
async function save(answer?: PageDocument | string): Promise<Record<string, unknown>> {
  posted.mockResolvedValueOnce(answer);
  await sheet.btmToolsBtnEvent(submit);
  return lastCommand().values;
}

beforeEach(() => {
  // A reset also drops queued answers and implementations, so nothing left over from one test
  // answers the next.
  for (const mock of [posted, ask, askOutside]) mock.mockReset();
  openSheet([field('a', 'new'), field('b', undefined), { children: [field('d', '', { defvalue: 5 })] }]);
});

it('posts the bill with its own values', async () => {
  // The sheet's `new` wins over the bill's `x`; `b` is undefined on the sheet, so the bill's `y`
  // stays; `d` is empty and falls back to its `defvalue`, 5. `discountValues` turns 0.9 into text.
  expect(await save()).toEqual({ a: 'new', b: 'y', c_zk: '0.9', d: 5 });
  expect(lastCommand().cmdkey).toBe('SysBillSave');
  await sheet.btmToolsBtnEvent({ cmdkey: 'print', tag: 'saveprint' });
  expect(lastCommand()).toMatchObject({ cmdkey: undefined, values: { __cmdtag: 'saveprint' } });
});

it('asks each of its fields first', async () => {
  const submitValidate = vi.fn().mockReturnValue(false);
  const element = document.body.appendChild(document.createElement('input'));
  const leave = registerFieldCheck({ element, level: 1, submitValidate });
  await sheet.btmToolsBtnEvent(submit);
  leave();
  expect(submitValidate).toHaveBeenCalledWith(true);
  expect(posted).not.toHaveBeenCalled();
});

it('is posted once, however slow the server, and again as soon as it has answered', async () => {
  let answer!: (answer: unknown) => void;
  // The first post stays open until `answer` is called, so the second tap falls while the command
  // is on its way.
  posted.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const first = sheet.btmToolsBtnEvent(submit);
  await sheet.btmToolsBtnEvent(submit);
  expect(posted).toHaveBeenCalledTimes(1);
  answer(question('付款日期早于采购日期; 是否继续？'));
  await first;
  expect(ask).toHaveBeenCalledWith(expect.objectContaining({ title: '付款日期早于采购日期; 是否继续？' }));
  await sheet.sureDelete();
  expect(posted).toHaveBeenCalledTimes(2);
  // The consent goes along as a value of its own, named after the key in the question, beside all
  // that was posted before.
  expect(lastCommand().values).toMatchObject({ a: 'new', sysbreakscriptitem_a1b2: '1' });
});

it.each([
  ['a cancel', () => sheet.cancelDelete()],
  ['the answer', () => sheet.sureDelete()],
  ['a failure', () => (posted.mockRejectedValueOnce('连接超时'), sheet.sureDelete())],
])('forgets the consent after %s', async (_, end) => {
  await save(question('继续?'));
  await end();
  // Exactly these keys: a `sysbreakscriptitem_` left over from the question would answer it
  // unasked in the next save.
  expect(Object.keys(await save())).toEqual(['a', 'b', 'c_zk', 'd']);
});

it('has questions asked outside when it is closed, and keeps a consent that a script still needs', async () => {
  sheet.closeLayer();
  await save(question('继续?'));
  expect(ask).not.toHaveBeenCalled();
  expect(askOutside).toHaveBeenCalled();
  // With this set, the consent outlives an answer that holds no script.
  window.ApproveData = {};
  posted.mockResolvedValueOnce(answerWith({}));
  await sheet.sureDelete();
  expect(await save()).toHaveProperty('sysbreakscriptitem_a1b2');
  // `beforeEach` doesn't clear this, so it would carry over into the tests that follow.
  delete window.ApproveData;
});

it('ends with a script, or asks for approvers and posts them', async () => {
  // `checkboxs` isn't among the `singleKinds` of `approversOf`, so `isRadio` is false and several
  // approvers can be chosen.
  const approvers = {
    groups: [{ fields: [field('approver', '', { uitype: 'checkboxs' }), field('kind', 3)] }],
  };
  const callback = { newbill: { layers: [{ ...approvers, commandbuttons: [submit] }] } };
  await save(answerWith({ callback }));
  expect(sheet).toMatchObject({ showSpLayer: true, layerData: { dbname: 'approver', isRadio: false } });
  posted.mockResolvedValueOnce(scriptAnswer('ui.toast("提交成功")'));
  // 4 comes before 2 on purpose: the ids are posted in the order of the choice, as `4,2`, not
  // sorted.
  const selectData = [4, 2].map((v) => ({ v, n: '' }));
  await sheet.confirmSp({ selectData, selectId: [4, 2], selectName: [], datas: sheet.layerData });
  expect(lastCommand()).toMatchObject({
    cmdkey: 'SysBillSave',
    values: { a: 'new', approver: '4,2', kind: 3 },
  });
  expect(sheet.showSpLayer).toBe(false);
  expect(page.effects()).toEqual(['message SysRefreshAddToContract', 'toast 提交成功']);

  // The server may have questions about them, one after the other.
  ui.confirm = vi.fn().mockResolvedValue('confirm');
  for (const answer of [question('超预算?', 's1'), question('继续?', 's2'), scriptAnswer('ui.toast("好")')])
    posted.mockResolvedValueOnce(answer);
  await sheet.confirmSp({ selectData, selectId: [4, 2], selectName: [], datas: sheet.layerData });
  expect(lastCommand().values).toMatchObject({ approver: '4,2', sysbreakscriptitem_s2: '1' });
  // The third command carries the consent to `s2` alone; the one to `s1` went with the second.
  expect(lastCommand().values).not.toHaveProperty('sysbreakscriptitem_s1');
  expect(page.effects()).toContain('toast 好');

  // The choice belongs to the button that saves.
  posted.mockResolvedValueOnce(answerWith({}));
  // Without a `bill.dosave` button `addApprovers` has no field to put the choice in, so `approver`
  // keeps its empty value although two were chosen.
  const datas = { ...sheet.layerData, commandbuttons: [] };
  await sheet.confirmSp({ selectData, selectId: [4, 2], selectName: [], datas });
  expect(lastCommand()).toMatchObject({ cmdkey: undefined, values: { approver: '', kind: 3 } });

  // The user has gone back to the bill while the server was thinking.
  sheet.closeLayer();
  await save(answerWith({ callback }));
  expect(sheet.showSpLayer).toBe(false);
});

it('takes the fields that the server makes anew for the choice of a person', async () => {
  const newbill = { groups: [{ fields: [field('b', 'renewed'), field('unknown', 1)] }] };
  posted.mockResolvedValueOnce(answerWith({ callback: { newbill } }));
  await sheet.applyCallback({ callback: [{ procname: 'PersonChange' }] });
  expect(lastCommand()).toMatchObject({ cmdkey: 'SYSBillFieldCallBack', cmdtxt: 'PersonChange' });
  // Unlike a save, a callback goes out without the discount.
  expect(lastCommand().values).not.toHaveProperty('c_zk');
  // `b` is replaced, `unknown` has no counterpart on the sheet and is dropped, and the last entry
  // is the group around `d`, which has no value itself.
  expect(datas.body.fields.map(({ value }) => value)).toEqual(['new', 'renewed', undefined]);
});

it('is posted with what a choice brings, however late that comes', async () => {
  let answer!: (answer: unknown) => void;
  posted.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  void sheet.applyCallback({ callback: [{ procname: 'PersonChange' }] });
  // The callback has to post first, since it takes the pending answer from the queue. Awaiting the
  // save here would never end, because it waits for that answer.
  const saved = save();
  answer(answerWith({ callback: { newbill: { groups: [{ fields: [field('b', 'renewed')] }] } } }));
  expect(await saved).toMatchObject({ a: 'new', b: 'renewed' });
});

it.each<[title: string, answer: string | PageDocument, consent: 'confirm' | 'cancel', isSaved: boolean]>([
  ['项目添加', 'OK', 'cancel', true],
  ['项目添加', '合同已关联报价，是否继续？', 'cancel', false],
  ['项目添加', '合同已关联报价，是否继续？', 'confirm', true],
  ['项目添加', answerWith({ message: { text: '无权关联该合同' } }), 'cancel', false],
  ['采购添加', '', 'cancel', true],
])('%s: a check that answers %j and a %s', async (title, answer, consent, isSaved) => {
  // The bill's caption decides whether a check comes first: 项目添加 has one, 采购添加 has none.
  openSheet([], title, [field('Contract', 12)]);
  // Where the check says `OK`, the consent is `cancel`, so the save would fail if the user were
  // asked at all.
  ui.confirm = vi.fn().mockResolvedValue(consent);
  // Answers go by address, not by order, so the check and the save can't take each other's.
  posted.mockImplementation(async (url) => (url.includes('Chance.ashx') ? answer : undefined));
  await sheet.btmToolsBtnEvent(submit);
  expect(posted.mock.calls.some(([url]) => url.includes('order.ashx'))).toBe(isSaved);
  // The check is the first post, and it carries the bill's contract 12 as text. The row with an
  // empty answer makes no check, so there is nothing to compare.
  if (answer) expect(posted.mock.calls[0]![2]!.params).toMatchObject({ ContractID: '12', silent: true });
});
