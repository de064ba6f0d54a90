/*
 * Runs the printing page from startPrinting onwards against a fake host and a mocked post, which
 * looks up its reply in answers by the command in the address. open() starts a new page and waits
 * for its first requests; tests then change answers, call the page's methods and compare the last
 * query, the toasts and the state that the page shows. The answers are restored before each test,
 * while page and host are replaced by each open(). The last tests mount the seal and printer
 * choices by themselves.
 */
import { mount, type VueWrapper } from '@vue/test-utils';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import { withoutSecrets } from '@/shell/log';
import { post } from '@/shell/requests';
import type { PrintingPage } from './printing-page';
import { radioChange } from './seal-settings';
import SealSelectBox from './SealSelectBox.vue';
import SpLayer from './SpLayer.vue';
import { startPrinting } from './start';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const posted = vi.mocked(post);
const toasts: unknown[] = [];
let page: PrintingPage;
let host: FakePage;

/** Answers by the command in the query. */
const answers: Record<string, unknown> = {};
/**
 * One path starts with "~/" and the other with "/"; both must end up directly under the server's
 * root.
 */
const files = { pdfurl: '~/files/a.pdf', jpegurl: '/files/a.jpg', filesize: '3KB' };

async function open(extras: object = {}): Promise<void> {
  const view = { qvml: { header: {} }, url: 'sort=5&ord=7', title: '远程打印', shareTitle: '', ...extras };
  host = openFakePage(view as never, { hosturl: 'http://sysa.erp/sysa' });
  // The host name starts with sysa as well, so the expected addresses prove that just the folder
  // of that name is dropped.
  info.hosturl = 'http://sysa.erp/sysa';
  ui.toast = (message) => void toasts.push(message);
  startPrinting();
  page = window.newApp as PrintingPage;
  await settle();
}

/** The title under which a file was shared. */
function shared(): string {
  // Takes the first share that the current host was asked for; open() brings a new host, so shares
  // of an earlier page don't count.
  const [, request] = host.asked().find(([action]) => action === 'share')!;
  return (JSON.parse(request as string) as { shareTitle: string }).shareTitle;
}

/**
 * Safe to wait on, although requests follow each other: getTypes starts getPdfurl before its own
 * name leaves the list, so the list isn't empty in between.
 */
const settle = () => vi.waitFor(() => expect(page.loading).toEqual([]));
/**
 * Empties the list as it reads it, so each check sees the toasts since the last one.
 */
const told = () => toasts.splice(0);
const lastQuery = () => String(posted.mock.lastCall![0]).split('?')[1];
/**
 * The order matters, since queries are compared as text: seal parameters and DataType come after
 * these.
 */
const file = 'sort=5&ord=7&templateid=1&__msgid=getpdfurl&getimg=1';

beforeEach(() => {
  told();
  // Puts back whatever a test has replaced, as the object is shared by all tests.
  Object.assign(answers, {
    gettemplatelist: {
      data: [
        { Id: 1, Title: '合同' },
        { Id: 2, Title: '清单' },
      ],
    },
    getsignlist: { data: [{ id: 9, title: '公章' }] },
    getpdfurl: { data: files },
    getprinterlist: { list: [{ printerid: 3, printername: '前台' }] },
    print: { message: '发送成功' },
  });
  posted.mockReset().mockImplementation(async (url) => {
    const query = new URLSearchParams(url.split('?')[1]);
    // The preview service names its command __msgid, the printers' service names it t.
    return answers[query.get('__msgid') ?? query.get('t')!];
  });
});

it('shows the bill of its address through the first template', async () => {
  await open();
  // The file comes third because its request needs the first template's id, while the seals are
  // asked for without waiting.
  expect(posted.mock.calls.map(([url]) => url)).toEqual([
    'http://sysa.erp/SYSN/view/comm/TemplatePreview.ashx?sort=5&__msgid=gettemplatelist',
    'http://sysa.erp/SYSN/view/comm/TemplatePreview.ashx?sort=5&__msgid=getsignlist',
    `http://sysa.erp/SYSN/view/comm/TemplatePreview.ashx?${file}`,
  ]);
  expect([page.printObj.text, page.preview]).toEqual(['合同', 'http://sysa.erp/files/a.jpg']);
  expect(page.shareObject).toEqual({
    url: 'http://sysa.erp/files/a.pdf',
    filesize: '3KB',
    shareType: 'link',
    pdfurl: '~/files/a.pdf',
  });

  // The capital Sort must be understood too, and DataType brings ModeType with it.
  await open({ url: 'http://erp/SYSN/view/comm/TemplatePreview.ashx?Sort=8&ord=7&DataType=a&ModeType=b' });
  expect(lastQuery()).toBe(`${file.replace('5', '8')}&DataType=a&ModeType=b`);
});

it('seals as the user says, with a password that no log line holds', async () => {
  await open();
  page.sealObj.value = '9';
  // No password has been typed yet, so this ends in a toast and sends nothing.
  await page.sealConfirm();
  page.typedPassword = `a'b&c d"e,f`;
  await page.sealConfirm();
  // The quote, the ampersand, the space and the comma are all escaped, so the password stays one
  // parameter and can be cut from the log as a whole.
  const password = 'password=a%27b%26c+d%22e%2Cf';
  expect(lastQuery()).toBe(`${file}&Hsignature=9&${password}`);
  expect(withoutSecrets(posted.mock.lastCall![0])).toBe(`http://sysa.erp/SYSN/view/comm/TemplatePreview.ashx?${file}&Hsignature=9&password=`); // prettier-ignore

  const tap = (group: number, option: number) => {
    const datas = page.redioGroupArr[group]!;
    radioChange(datas, datas.source.options[option]!);
  };
  // Ticking the second way of sealing adds the group for its position, which the next tap uses.
  tap(0, 1);
  tap(1, 0);
  await page.getPdfurl();
  expect(lastQuery()).toBe(`${file}&Hsignature=9&pagingseal=9&horizontal=Left&vertical=Center&${password}`);
  // Unticks the first way: Hsignature turns to 0 while pagingseal stays, and the position is Right
  // again.
  tap(0, 0);
  await page.getPdfurl();
  expect(lastQuery()).toBe(`${file}&Hsignature=0&pagingseal=9&horizontal=Right&vertical=Center&${password}`);

  // With the second way unticked too, the position group goes, and confirming stops at the missing
  // choice before it looks at the password.
  tap(0, 1);
  expect(page.redioGroupArr).toHaveLength(1);
  await page.sealConfirm();
  expect(told()).toEqual(['请输入印章使用密码', '请选择印章方式']);
});

it('keeps what is shown when the server makes no file, and says why', async () => {
  await open();
  page.sealObj.value = '9';
  page.typedPassword = 'right';
  await page.sealConfirm();
  // Sealing has closed the settings. With them open again, a wrong password is told through msg
  // beside the field and not by a toast.
  page.selectSeal();
  answers.getpdfurl = { message: 'Wrong Password' };
  await page.getPdfurl();
  expect([page.msg, page.showSetInfo, page.failed]).toEqual(['密码不正确', true, ['getPdfurl']]);
  page.closeCondition();
  // With msg set, a retry opens the settings and sends nothing, since the same password would fail
  // again.
  page.retry();
  expect(page.showSetInfo).toBe(true);
  page.closeCondition();
  // The settings are closed now, so each refusal is a toast; the empty answer gets the default
  // text.
  for (const answer of [{ message: 'Wrong Password' }, { message: '没有权限' }, {}]) {
    answers.getpdfurl = answer;
    await page.getPdfurl();
  }
  expect(told()).toEqual(['密码不正确', '没有权限', '没有找到您的模板文件，请上传模板文件后重试！']);
  expect(page.shareObject.pdfurl).toBe(files.pdfurl);

  // A text in place of an object is the picture alone: it can be seen, but there is no file to
  // share.
  answers.getpdfurl = { data: '~/files/only.jpg' };
  page.retry();
  await settle();
  expect([page.preview, page.shareObject, page.failed]).toEqual(['http://sysa.erp/files/only.jpg', {}, []]);
});

it('sends nothing but what is seen: an unused seal goes, a used one stays, an old preview waits', async () => {
  await open();
  const choose = (seal: string) => {
    page.sealObj.value = seal;
    page.selectSeal();
  };
  const template = (id: string) => {
    page.printObj.value = id;
    return page.getPdfurl();
  };
  // Kept to let the server accept again after the refusals below.
  const right = answers.getpdfurl;
  choose('9');
  // No password was given, so closing drops the seal and the next query has no Hsignature.
  page.closeCondition();
  await template('2');
  expect([lastQuery(), page.isCurrent]).toEqual([file.replace('templateid=1', 'templateid=2'), true]);

  choose('9');
  page.typedPassword = 'wrong';
  answers.getpdfurl = { message: 'Wrong Password' };
  await page.sealConfirm();
  // The refusal left the file of template 2 on show, and 2 is still chosen.
  expect(page.isCurrent).toBe(true);
  page.closeCondition();
  expect([page.sealObj.value, page.failed]).toEqual(['', []]);

  choose('9');
  const sealing = page.sealConfirm();
  // Closes while the request is under way. The password is still set, so the seal stays for now;
  // the refusal then clears the password and closes once more, which drops the seal and the
  // failure.
  page.closeCondition();
  await sealing;
  expect([page.sealObj.value, page.failed]).toEqual(['', []]);

  choose('9');
  page.typedPassword = 'right';
  answers.getpdfurl = right;
  await page.sealConfirm();
  // After one successful sealing, closing keeps the choice, so seal 8 goes out with the known
  // password.
  choose('8');
  page.closeCondition();
  answers.getpdfurl = { message: 'Wrong Password' };
  await template('1');
  expect(lastQuery()).toBe(`${file}&Hsignature=8&password=right`);

  posted.mockClear();
  // Template 1 was refused, so the file on show is still that of template 2. Neither printing nor
  // sharing may go ahead.
  await page.topBarClick();
  page.shareToApp();
  expect(posted).not.toHaveBeenCalled();
  expect(host.asked().some(([action]) => action === 'share')).toBe(false);
  // The server still refuses, but the choice is again the template on show, so its file can be
  // printed.
  await template('2');
  await page.topBarClick();
  expect(page.showSpLayer).toBe(true);
});

it('shows the template that was chosen last, whichever file comes first', async () => {
  await open();
  const ends: ((answer: unknown) => void)[] = [];
  posted.mockImplementation(() => new Promise((resolve) => void ends.push(resolve)));
  const both = [page.getPdfurl(), page.getPdfurl()];
  // The second request is answered first; the late answer to the first one must not replace it.
  ends[1]!({ data: { ...files, pdfurl: '~/new.pdf' } });
  ends[0]!({ data: { ...files, pdfurl: '~/old.pdf' } });
  await Promise.all(both);
  expect(page.shareObject.pdfurl).toBe('~/new.pdf');
});

it('prints once on the chosen printer, and lets the user try again', async () => {
  await open();
  await page.topBarClick();
  expect(page.showSpLayer).toBe(true);
  answers.print = { message: '打印机未开机' };
  posted.mockClear();
  // The second call finds the page busy and returns, so one print job is sent.
  await Promise.all([page.confirmSp({ selectId: [3] }), page.confirmSp({ selectId: [3] })]);
  expect(posted).toHaveBeenCalledTimes(1);
  expect(lastQuery()).toBe('t=print&printerid=3&pdfurl=%7E%2Ffiles%2Fa.pdf');
  expect(lastRequest().pairs.slice(1)).toEqual([
    ['printerid', '3'],
    ['pdfurl', '~/files/a.pdf'],
  ]);
  // Any message but the one of success leaves the printers open for another try.
  expect(page.showSpLayer).toBe(true);
  answers.print = { message: '发送成功' };
  await page.confirmSp({ selectId: [3] });
  expect(page.showSpLayer).toBe(false);

  // An empty list means that no printer is set up. A missing list is a failure, told in the
  // server's words or, without any, in the default ones.
  for (const answer of [{ list: [] }, { list: null, message: '服务未启动' }, {}]) {
    answers.getprinterlist = answer;
    await page.topBarClick();
  }
  expect([page.showSpLayer, told()]).toEqual([
    false,
    [
      '打印机未开机',
      '发送成功',
      '远程打印机未配置，请您先安装客户端配置打印机',
      '服务未启动',
      '连接远程打印服务端失败!',
    ],
  ]);
});

it('shares the file under the name of the bill and the day', async () => {
  // Months count from 0, so this is 5 March, written as 20240305 with padded parts.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 2, 5) });
  await open({ title: '分享', shareTitle: '合同详情' });
  // Under this title the foot button shares instead of listing printers.
  await page.topBarClick();
  expect(shared()).toBe('合同单20240305.pdf');
  await open();
  // Called directly, since the button would print here. Without a share title, the path itself is
  // the name.
  page.shareToApp();
  expect(shared()).toBe('~/files/a.pdf');
  vi.useRealTimers();
});

it('says nothing of templates when the server answers with a page, and lets the user try again', async () => {
  answers.gettemplatelist = '<h1>Bad gateway</h1>';
  await open();
  // A page in place of data counts as a failed request, not as an empty list, so the toast about
  // templates must not appear.
  expect([told(), page.failed]).toEqual([[], ['getTypes']]);
});

it('asks for no file without a template', async () => {
  answers.gettemplatelist = { data: [] };
  await open();
  await page.topBarClick();
  // The two requests are those for templates and seals.
  expect([posted.mock.calls.length, page.hasTemplates]).toEqual([2, false]);
  // Told once when the empty list arrives and once when the button is tapped.
  expect(told()).toEqual(Array(2).fill('暂无分享文件，请前往PC端设置打印模板'));
});

let shown: VueWrapper | undefined;
afterEach(() => shown?.unmount());

it.each([
  ['a text', '没有电子章权限', ['没有电子章权限']],
  ['an empty list', [], ['请前往PC端上传电子章']],
  ['nothing', undefined, []],
])('says why there are no seals: the server sent %s', async (_, options, notices) => {
  await open();
  shown = mount(SealSelectBox, { props: { datas: { value: '', text: '', options } } });
  await shown.find('.field-choice').trigger('click');
  // A text is shown as it is and an empty list gives advice, but without any answer there is
  // nothing to say.
  expect(told()).toEqual(notices);
});

it('forgets the printer when the choice closes', async () => {
  await open();
  const datas = { options: [{ printerid: 3, printername: '前台' }], isRadio: true };
  const layer = (shown = mount(SpLayer, { props: { datas, show: true } }));
  const tap = async (selector: string) => {
    // Searched in the whole document, because the sheet isn't looked for inside the mounted
    // wrapper.
    document.querySelector<HTMLElement>(`.choice-sheet ${selector}`)!.click();
    await layer.vm.$nextTick();
  };
  await tap('.choice');
  await tap('.choice-confirm');
  expect(layer.emitted('spconfirm')).toMatchObject([[{ selectId: [3], selectName: ['前台'] }]]);
  await layer.setProps({ show: false });
  await layer.setProps({ show: true });
  await tap('.choice-confirm');
  // The count stays at 1: after reopening, the earlier choice is gone, so confirming gives a toast
  // and no event.
  expect([layer.emitted('spconfirm')!.length, told()]).toEqual([1, ['还未选择打印机']]);
});
