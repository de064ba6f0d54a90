/*
 * Opens expense pages in a DOM and drives them as a user would, checking what their fields show,
 * which buttons they have and what they post. Cases build an ExpensePage with openEditor, as a
 * rule with the private script of the claim form, the claim line or the cost sharing, and then
 * call the page's methods or the hooks that the script has put on window. `post` is a mock, so
 * each case decides what the server answers and when, and lastRequest reads back what was sent.
 * The window and the mock are shared by all cases, which is why some of the hooks and all recorded
 * calls are cleared before each one.
 */
import { flushPromises, mount } from '@vue/test-utils';
import { AxiosError } from 'axios';
import { beforeEach, expect, it, vi } from 'vitest';
import { isIncomplete } from '@/document/form-changes';
import { lastRequest } from '@/shell/fake-post';
import { privateScript } from '@/shell/private-script';
import type { Cell, Field, Group, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { withThousands } from '@/document/numbers';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import TopBar from '@/frame/TopBar.vue';
import { ExpensePage } from './expense-page';
import { runBottomButton } from '@/editor/saving';
import { claimForm } from './claim-form';
import { claimLine } from './claim-line';
import { costSharing } from './cost-sharing';

// Only `post` is replaced; the other exports of the module stay real, because they are spread in
// first. Vitest lifts this call above the imports, so the pages get the mock as well.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const folder = 'http://erp/sysn/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/';
const readonly = { display: 'readonly', uitype: 'textbox' };

/**
 * Hooks outlive the page that set them, since they sit on window. Without their removal, a page
 * opened with one script could still find those of another.
 */
const hooks = ['dealBxData', 'dealBxBtnData', 'dealFtData', 'updateFtData', 'checkIsUpdateGruops', 'bxBack'];
beforeEach(() => {
  for (const name of hooks) delete (window as unknown as Record<string, unknown>)[name];
  // Drops queued answers along with the recorded calls, so that counts of posts start from zero
  // and no `Once` answer leaks into the next case.
  vi.mocked(post).mockReset();
});

const columns = { kind: readonly, count: readonly, remark: readonly, amount: readonly };
/**
 * Cells stand in the order of the keys of `columns`: kind, count, remark, amount. Numbers come
 * both as text and as numbers, and some are empty; an empty one adds nothing, so the counts make 2
 * + 3 = 5 and the amounts 1200.5 + 300 = 1500.5.
 */
const lines: Cell[][] = [
  ['差旅费', 2, '', '1200.5'],
  ['招待费', '', '', 300],
  ['交通费', 3, '', ''],
];

/**
 * The head is group 0 and the lines are group 1, so whatever is passed in `more` starts at group
 * 2. The cases below rely on that when they read `groups![2]`.
 */
function openClaim(more: Group[] = [], rows = lines) {
  const details = detailGroup(columns, rows, { dbname: 'BxDetailList', nshow: true });
  const head: Field[] = [{ dbname: 'Money', title: '金额', fronttext: '￥' }, { dbname: 'Num' }];
  return openEditor(
    { caption: '费用报销添加', groups: [{ dbname: 'base', fields: head }, details, ...more] },
    {
      url: `${folder}DetailInfoAdd.ashx`,
      page: new ExpensePage(),
      script: () => privateScript(claimForm()),
    },
  ) as ExpensePage;
}

// Only the digits before the point are grouped, and a minus sign isn't counted as one of them:
// '-999' gets no comma. Decimals stay as they are written, and empty text stays empty instead of
// turning into 0.
it.each([
  [999, '999'],
  ['-999', '-999'],
  [1000, '1,000'],
  ['-1234.5', '-1,234.5'],
  ['1234567.891', '1,234,567.891'],
  ['999.5', '999.5'],
  ['', ''],
])('writes %s as %s', (amount, text) => expect(withThousands(amount)).toBe(text));

it('adds up the lines of a claim, in its head and in what it posts', () => {
  const page = openClaim();
  // With 1 as its second argument getBaseValue gives the value as shown, with the `fronttext` of
  // the field before it; with 0 it gives the title.
  expect([page.getBaseValue('Money', 1), page.getBaseValue('Num', 1)]).toEqual(['￥ 1500.50', 5]);
  // The bill, from which the claim is posted, holds the bare total without the currency sign.
  expect(page.bill.groups![0]!.fields.map(({ value }) => value)).toEqual(['1500.50', 5]);
  expect(page.getBaseValue('Money', 0)).toBe('金额');
  // A single amount is grouped but not padded: 1200.5 becomes '1,200.5', while the total above has
  // two decimals and no comma.
  expect(page.getMxMoneyValue(page.detailList[0]!, 3)).toBe('￥ 1,200.5');
  // Without buttons for adding, the lines are there to be chosen.
  expect(page.isEditModel).toBe(true);
});

const field = (dbname: string, value: string): Field => ({ dbname, value });

it('switches the payee once a second, and takes the one that the server names', async () => {
  // The clock must be faked before the page is used, so that the timer started by a click is one
  // that the test can move on.
  vi.useFakeTimers();
  const options = [
    { n: '员工', v: '0' },
    { n: '供应商', v: '1' },
  ];
  const kind = { ...field('PayeeType', '0'), source: { options }, callback: [{ procname: 'PayeeChange' }] };
  // The order of these four fields is that of the values compared at the end: type, payee,
  // account, bank.
  const payment = [kind, field('Payee', 'a'), field('BankAccount', '1'), field('Bank', 'x')];
  const page = openClaim([{ dbname: 'PaybackInfo', visible: true, fields: payment }]);
  expect(page.payeeOptions).toEqual(options);

  // The answer has no value for Bank, though its layout names the field. Bank therefore ends up
  // empty instead of keeping 'x', which belonged to the former payee.
  const renewed = [field('Payee', 'b'), field('BankAccount', '2')];
  const callback = {
    layouts: [{}, {}, { dbname: 'PaybackInfo', fields: payment.map(({ dbname }) => ({ dbname })) }],
    newbill: { groups: [{ dbname: 'PaybackInfo', fields: renewed }] },
  };
  vi.mocked(post).mockResolvedValue({ header: {}, body: { callback } });
  page.payeeTypeFieClick();
  // A second click within the same second must do nothing. If it counted, the type would be back
  // at '0' or two requests would go out; the checks below expect '1' and one post.
  page.payeeTypeFieClick();
  // Until the answer is there, the account is that of someone else.
  expect(isIncomplete()).toBe(true);
  // The async variant also lets promises settle between timers, which the answer of the mocked
  // post needs before it can reach the fields.
  await vi.advanceTimersByTimeAsync(1000);
  expect([isIncomplete(), vi.mocked(post).mock.calls.length]).toEqual([false, 1]);
  expect(page.bill.groups![2]!.fields.map(({ value }) => value)).toEqual(['1', 'b', '2', '']);
  expect(page.payeeTypeStyle).toMatchObject({ sBgcolor: '#3480FF', sColor: 'white' });
  vi.useRealTimers();
});

it('asks the user to look at a payee that a save has brought', async () => {
  const kind = { ...field('PayeeType', '0'), callback: [{ procname: 'PayeeChange' }] };
  const payee = { ...field('Payee', 'a'), title: '收款人' };
  const account = { ...payee, dbname: 'BankAccount', title: '收款账号', value: '', text: '' };
  // What only comes into sight is nothing new.
  const bank = { ...payee, dbname: 'Bank', title: '开户行', value: '建行' };
  const page = openClaim([
    { dbname: 'PaybackInfo', fields: [kind, payee, account, { ...bank, visible: false }] },
  ]);
  // The payee goes from 'a' to 'b' and the account from nothing to 8, so both of their titles are
  // expected in the message.
  const fields = [kind, { ...payee, value: 'b' }, { ...account, value: 8, text: '建行 5678' }, bank];
  const renewed = { dbname: 'PaybackInfo', fields };
  const callback = { layouts: [{}, {}, renewed], newbill: { groups: [renewed] } };
  // The first answer goes to the click and fails, so the change of payee is still open when the
  // user saves. The second goes to the renewed attempt, which brings another payee, and the third
  // to the save itself.
  vi.mocked(post)
    .mockRejectedValueOnce(new AxiosError('no network'))
    .mockResolvedValueOnce({ header: {}, body: { callback } })
    .mockResolvedValue({ header: {}, body: {} });
  const toast = (ui.toast = vi.fn());
  page.selectDi = [0];
  page.payeeTypeFieClick();
  await runBottomButton(page, {});
  expect(toast).toHaveBeenLastCalledWith('收款人、收款账号 已变更，请核对后重试');
  // Two posts are the failed change and its repetition. The save has been held back, because the
  // user hasn't seen the new payee yet.
  expect(post).toHaveBeenCalledTimes(2);
  // The same button again now goes through: nothing has changed since the message.
  await runBottomButton(page, {});
  expect(lastRequest().cmdkey).toBe('SysBillSave');
});

it('saves the head of a claim as it stands, and only that once', () => {
  // The group without a name becomes group 2, and its field is the mark that tells the server of a
  // save of the head alone.
  const page = openClaim([{ fields: [{ dbname: 'isBaseEdit', value: 0 }] }]);
  const mark = page.bill.groups![2]!.fields[0]!;
  // bxBaseEdit saves by clicking this button in the document, so one has to be there.
  document.body.innerHTML = '<div id="top-btns"><button taction="bill.dosave"></button></div>';
  const seen: unknown[] = [];
  // The listener notes the state at the moment of the click. Flag and mark have to be set by then
  // (true and 1) and taken back afterwards (false and 0), or a later save would count as one of
  // the head too.
  document
    .querySelector('button')!
    .addEventListener('click', () => seen.push(page.isBxBaseClick, mark.value));
  page.bxBaseEdit();
  expect([...seen, page.isBxBaseClick, mark.value]).toEqual([true, 1, false, 0]);
});

const tells = (procname: string) => ({ callback: [{ procname }] });
/**
 * The address is made from the name, so a test can tell from the address of a request which button
 * was used.
 */
const button = (dbname: string, title = dbname) => ({ dbname, title, url: `${dbname}.ashx` });
const [drop, back, save] = ['App_OnDelete', 'App_OnPrePage', 'bill.dosave'].map((name) => button(name));

// The place follows from which buttons the server sends: 1 without the one for going back, 2 with
// all three, 3 without the one for dropping, and 0 when there is nothing but the save. The drop
// button moves to the top bar, and the foot has buttons where there is a way back. A single line
// has its save in the top bar.
it.each([
  ['the first line', [drop!, save!], 1, ['App_OnDelete'], undefined],
  ['a line between', [drop!, back!, save!], 2, ['App_OnDelete'], ['App_OnPrePage', 'bill.dosave']],
  ['the last line', [back!, save!], 3, [], ['App_OnPrePage', 'bill.dosave']],
  ['a single line', [save!], 0, ['bill.dosave'], undefined],
])('%s has the buttons that lead on from there', (_, cmdbuttons, place, tools, foot) => {
  const page = openEditor(
    { ui: { title: '发票' }, cmdbuttons, groups: [] },
    {
      url: `${folder}ListAdd.ashx`,
      page: new ExpensePage(),
      script: () => privateScript(claimLine()),
    },
  ) as ExpensePage;
  expect([page.bxBtnType, page.topbar.tools.map(({ dbname }) => dbname)]).toEqual([place, tools]);
  expect(page.footButtons?.map(({ text }) => text)).toEqual(foot);
});

/** What the last save has said of a further line. */
function lastSave(): unknown[] {
  // `iscontinue` comes from the field of that name in the form, while `bill_dosave_next` is sent
  // along only when a further line is wanted.
  const { cmdkey, values } = lastRequest();
  return [cmdkey, values.iscontinue, values.bill_dosave_next];
}

it.each([
  ['the first line', [drop!, save!]],
  ['a line between', [drop!, back!, save!]],
  ['the last line', [back!, save!]],
])('a line that is added goes on to a further one: %s', async (_, cmdbuttons) => {
  // The field has to be in the form, since its value is what the save posts as `iscontinue`.
  const groups = [{ fields: [{ dbname: 'iscontinue', value: 0 }] }];
  // The command key is added here because the save is recognised by it; the plain buttons above
  // have none.
  const buttons = cmdbuttons.map((one) => ({ ...one, cmdkey: one.dbname }));
  const page = openEditor(
    { ui: { title: '报销明细添加' }, cmdbuttons: buttons, groups },
    { url: `${folder}ListAdd.ashx`, page: new ExpensePage(), script: () => privateScript(claimLine()) },
  ) as ExpensePage;
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  // Attached to the document, not mounted loose, so that the buttons of the bar can be found and
  // clicked there.
  const bar = mount(TopBar, { props: { topbar: page.topbar }, attachTo: document.body });
  // There are two foot buttons whichever commands the server sent: the first saves and goes on,
  // the second saves and ends.
  const [next, end] = page.footButtons!;
  next!.run();
  await vi.waitFor(() => expect(lastSave()).toEqual(['SysBillSave', '1', 'bill.dosave.next']));
  // Lets the first save run to its end, so that the second press isn't taken while the first is
  // still under way.
  await flushPromises();
  end!.run();
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(2));
  // The mark of the first save mustn't stick: '1' has gone back to '0', and the key for a next
  // line is absent.
  expect(lastSave().slice(1)).toEqual(['0', undefined]);
  bar.unmount();
});

it('goes back without a check, and saves only what is right', async () => {
  const page = openEditor(
    { ui: { title: '发票' }, cmdbuttons: [drop!, back!, save!], groups: [] },
    { page: new ExpensePage(), script: () => privateScript(claimLine()) },
  ) as ExpensePage;
  // Makes the check of the form fail throughout, so the two presses differ only in whether they
  // ask for it.
  window.commitBillVeriffields = () => false;
  const told = vi.spyOn(ui, 'success').mockImplementation(() => {});
  const answer: PageDocument = { header: { status: 0 }, body: { message: { text: '保存成功' } } };
  vi.mocked(post).mockResolvedValue(answer);
  // With all three commands, 1 is the save and 0 the way back. The save stops at the failed check
  // and posts nothing; going back posts in spite of it and then shows the message of the answer.
  await page.bxBtnEvent(1);
  expect(post).not.toHaveBeenCalled();
  await page.bxBtnEvent(0);
  expect(lastRequest()).toMatchObject({
    url: expect.stringContaining('App_OnPrePage.ashx'),
    cmdkey: 'App_OnPrePage',
  });
  expect(told).toHaveBeenCalledWith('保存成功');
});

it('saves a first line with the second button, also where the first has no name', async () => {
  const page = openEditor({ groups: [] }, { page: new ExpensePage() }) as ExpensePage;
  // Set directly on the page, as no script runs here. The empty name mustn't make the page skip
  // the first entry, for then 1 would no longer point at the save.
  page.bxCmdBtns = [{ ...drop!, dbname: '' }, save!];
  vi.mocked(post).mockResolvedValue({ header: {}, body: { message: { text: '保存成功' } } });
  await page.bxBtnEvent(1);
  // The first argument of post is the address; the first button still has its own, so a mix-up
  // would show.
  expect(vi.mocked(post).mock.lastCall![0]).toContain('bill.dosave.ashx');
});

it('forgets the chosen invoice when another number is typed, and not before', () => {
  const number: Field = { dbname: 'InvoiceNumber', value: '', callback: [{ procname: 'NumberChange' }] };
  const chosen: Field = { dbname: 'InvoiceID', value: 7, text: '26310234', display: 'readonly' };
  const invoice = { dbname: 'InvoiceNumber_Html', children: [number, chosen] };
  const page = openEditor(
    { ui: { title: '发票' }, groups: [{ fields: [invoice] }] },
    { page: new ExpensePage(), script: () => privateScript(claimLine()) },
  );
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  // Taken from the bill of the page, because that is where the hook makes its changes.
  const [typed, kept] = page.bill.groups![0]!.fields[0]!.children!;
  // The hook is called although the number is still the same, as when a field is merely left. The
  // chosen invoice must survive that, and nothing is posted.
  window.bxCallBack!(typed!);
  expect([kept!.text, vi.mocked(post).mock.calls.length]).toEqual(['26310234', 0]);
  // Now the number differs from the '' known so far, so the invoice is emptied, can be edited
  // again and the server is asked once.
  typed!.value = '123';
  window.bxCallBack!(typed!);
  expect(kept).toMatchObject({ value: '', text: '', display: 'editable' });
  expect(post).toHaveBeenCalledOnce();
});

const options = (...values: number[]) => ({ source: { options: values.map((v) => ({ n: `${v}`, v })) } });
/**
 * An answer as the server gives it after a callback: the new values of the one group, with no
 * layouts.
 */
const lineWith = (fields: Field[]): PageDocument => ({
  header: {},
  body: { callback: { layouts: [], newbill: { groups: [{ dbname: 'line', visible: true, fields }] } } },
});

it('keeps what was entered since an invoice was chosen, unless something else follows from it', async () => {
  const invoice = {
    dbname: 'InvoiceID',
    uitype: 'linkbox',
    value: 7,
    text: '26310234',
    ...tells('InvoiceChange'),
  };
  const composite = {
    dbname: 'InvoiceNumber_Html',
    uitype: 'htmlfield',
    children: [{ dbname: 'InvoiceNumber' }, invoice],
  };
  const shown = { uitype: 'textbox', visible: true, value: '' };
  // Each field stands for one reason to keep or to lose an entry; the expected values at the end
  // are listed in the same order.
  const entered: Record<string, Field> = {
    Intro: shown,
    FeeMoney: { ...shown, uitype: 'moneybox' },
    FeeType: { ...shown, uitype: 'selectbox', ...options(1, 2) },
    // These follow the answer.
    City: { ...shown, uitype: 'selectbox', ...options(1, 2) },
    Project: { ...shown, uitype: 'linkbox' },
    Days: { ...shown, ...tells('DaysChange') },
    Rate: shown,
    Limit: shown,
    // What the server makes of an entry isn't entered.
    Allowance: shown,
  };
  // Gives 9 to every field unless `changes` says otherwise. A 9 at the end thus means that the
  // server's value won, and a 2 that the entry was kept.
  const made = (changes: Record<string, Partial<Field>> = {}) =>
    Object.keys(entered).map((dbname) => ({
      dbname,
      ...entered[dbname],
      value: 9,
      defvalue: 9,
      text: 9,
      ...changes[dbname],
    }));
  const fields = Object.keys(entered).map((dbname) => ({ dbname, ...entered[dbname] }));
  // The formula names Rate, so the entry in Rate has consequences elsewhere and gives way to the
  // answer.
  const total = { dbname: 'Total', formula: '@Rate*2' };
  const page = openEditor(
    {
      ui: { title: '发票' },
      groups: [{ dbname: 'line', visible: true, fields: [composite, ...fields, total] }],
    },
    { page: new ExpensePage(), script: () => privateScript(claimLine()) },
  );
  const field = (name: string) => page.bill.groups![0]!.fields.find(({ dbname }) => dbname === name)!;
  let arrive!: (answer: PageDocument) => void;
  // The first answer is held back until `arrive` is called, which leaves time for entries. The
  // second belongs to the change of Days, the third to the request that follows once the first has
  // come. Their order matters, as each post takes the next one.
  vi.mocked(post)
    .mockReturnValueOnce(new Promise((resolve) => (arrive = resolve as typeof arrive)))
    .mockResolvedValueOnce(lineWith([{ dbname: 'Allowance', ...shown, value: 5, text: 5 }]))
    .mockResolvedValueOnce(
      lineWith(made({ FeeType: options(1, 2), City: options(1, 3), Limit: { value: 8 } })),
    );
  const chosen = page.listCallback({ src: invoice });
  // Everything but the last field gets a 2 while the answer is outstanding. Allowance is left out,
  // since its 5 comes from the server and mustn't pass for an entry.
  for (const name of Object.keys(entered).slice(0, -1)) Object.assign(field(name), { value: '2', text: '2' });
  // Awaited before `arrive`, so that this post surely takes the second answer and has put its
  // value into the form.
  await page.listCallback({ src: field('Days') });
  arrive(lineWith(made()));
  await chosen;
  const values = Object.keys(entered).map((name) => [name, String(field(name).value)]);
  // FeeType keeps 2 because the new options are still 1 and 2, whereas City loses it, as 2 isn't
  // among 1 and 3. Limit shows 8, not 9: the later of the two answers counts.
  expect(Object.fromEntries(values)).toEqual({
    Intro: '2',
    FeeMoney: '2',
    FeeType: '2',
    City: '9',
    Project: '9',
    Days: '9',
    Rate: '9',
    Limit: '8',
    Allowance: '9',
  });
});

/** How the user has answered a question, as it was posted. */
const lastConsent = () => lastRequest().pairs.filter(([name]) => name.startsWith('sysbreakscriptitem_'));

it('leaves a line when its own question is agreed to, and asks all others apart', async () => {
  const page = openEditor(
    { ui: { title: '发票' }, cmdbuttons: [drop!, back!, save!], groups: [] },
    { page: new ExpensePage(), script: () => privateScript(claimLine()) },
  ) as ExpensePage;
  const ask = vi.fn();
  // Stands in for the page's own dialog, so the test can tell it apart from ui.confirm, which puts
  // the server's questions.
  page.$refs.dialog = { creatDialog: ask };
  const close = vi.spyOn(ui, 'close').mockImplementation(() => {});
  const asked = vi.spyOn(ui, 'confirm').mockResolvedValue('confirm');
  const question = `<ajaxscript>var breakcallbacksign='x';window.confirm("超过标准")</ajaxscript>`;

  const choice = { dbname: 'FeeType', callback: [{ procname: 'FeeTypeChange' }] };
  // A question can come after a change of a field or after a save. Both must be repeated with the
  // consent, without touching the dialog for leaving.
  for (const act of [() => page.updateProduct(choice), () => page.bxBtnEvent(1)]) {
    // Reset in each round, so that two posts mean this act and its repetition: the first is
    // answered by the question, the second by an empty document.
    vi.mocked(post).mockReset().mockResolvedValueOnce(question).mockResolvedValue({ header: {}, body: {} });
    void act();
    await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(2));
    expect(lastConsent()).toEqual([['sysbreakscriptitem_x', '1']]);
  }
  // The user has agreed twice, yet nothing has closed: consent to a question of the server isn't
  // consent to leave.
  expect([asked.mock.calls.length, ask.mock.calls.length, close.mock.calls.length]).toEqual([2, 0, 0]);

  // Leaving has its own path: the hook opens the dialog, and only sureDelete, its confirmation,
  // closes the page.
  window.bxBackData!();
  expect(ask).toHaveBeenCalledOnce();
  page.sureDelete();
  expect(close).toHaveBeenCalledOnce();
});

it('shares amounts out by class, and keeps ratio and amount in step', () => {
  const editable = { display: 'editable', uitype: 'numberbox' };
  const shares = {
    '@indexcol': { ...readonly, cansave: 1 as const },
    Sort: readonly,
    Ratio: editable,
    Amount: editable,
    '-BzIntro': {},
  };
  // The amounts are 1000, 2000, 3000 and 4000. The last A comes after a B, so it makes a class of
  // its own instead of joining the first two.
  const rows = ['A', 'A', 'B', 'A'].map((sort, place) => [place, sort, 50, 1000 * (place + 1), 'RMB']);
  const page = openEditor(
    { groups: [detailGroup(shares, rows, { dbname: 'DetailSharingList', nshow: true })] },
    {
      header: { ratebit: 1 },
      url: `${folder}PaySharing.ashx`,
      page: new ExpensePage(),
      script: () => privateScript(costSharing()),
    },
  ) as ExpensePage;
  const { heading } = page.cardStyles.DetailSharingList!;
  const headings = page.detailList.map((card) => heading!(page, card));
  // Only the first card of a class has a heading, with the total of the class: 1000 + 2000 for the
  // first A.
  expect(headings).toEqual(['A(合计:3,000.00)', '', 'B(合计:3,000.00)', 'A(合计:4,000.00)']);

  const { details } = page.detailList[1]!;
  const value = (name: string) => details.find(({ dbname }) => dbname === name)!;
  // Shown numbers start at 1, while the row itself holds 1 for this second card, counted from 0.
  expect(value('@indexcol').value).toBe(2);
  // The class has 3000 in all, so 25 percent of it is 750.00.
  value('Ratio').value = 25;
  page.sumvUpdate(value('Ratio'), 1);
  expect(value('Amount').value).toBe('750.00');
  value('Amount').value = '1000';
  page.sumvUpdate(value('Amount'), 1);
  // 1000 of 3000 is 33.33 percent, cut to one decimal by the `ratebit` of the header. The field
  // has it as text and the row as a number.
  expect([value('Ratio').value, page.lvwData.listview!.rows[1]![2]]).toEqual(['33.3', 33.3]);

  // What is left is counted anew; the rows keep the numbers that the server knows.
  window.deleteMx!({ ...value('@indexcol'), position: 1 } as Field);
  expect(page.detailList.map(({ details }) => details[0]!.value)).toEqual([1, 2, 3]);
  // With the second share gone, A, B and A have one card each, so every class starts and ends at
  // the same position.
  expect(page.detailList.map(({ startIndex, endIndex }) => [startIndex, endIndex])).toEqual([
    [0, 0],
    [1, 1],
    [2, 2],
  ]);
  Bill.NetVerGetBillCBParams();
  expect(page.lvwData.listview!.rows.map(([index]) => index)).toEqual([0, 2, 3]);
});
