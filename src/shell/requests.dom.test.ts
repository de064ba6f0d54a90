import { createServer, type IncomingHttpHeaders, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { AxiosError } from 'axios';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { type FakePage, languageText, openFakePage } from './fake-page';
import { post, type RequestOptions } from './requests';

const json = JSON.stringify;

let server: Server;
let origin: string;
let answer: (response: ServerResponse) => void;
let received: { headers: IncomingHttpHeaders; url?: string }[];

beforeAll(async () => {
  server = createServer((request, response) => {
    response.setHeader('Access-Control-Allow-Origin', '*');
    response.setHeader(
      'Access-Control-Allow-Headers',
      'content-type, x-requested-with, machine-type, machine-token, quorvel-hosturl, token, qvextra-lng',
    );
    if (request.method === 'OPTIONS') return void response.end();
    received.push({ headers: request.headers, url: request.url });
    request.resume().on('end', () => answer(response));
  });
  await new Promise<void>((done) => void server.listen(0, done));
  origin = `http://localhost:${(server.address() as AddressInfo).port}`;
});
afterAll(() => {
  server.close();
  server.closeAllConnections();
});

let page: FakePage;
const toast = vi.fn();
const showErrorLog = vi.fn();

afterEach(() => window.dispatchEvent(new Event('pagehide')));
beforeEach(() => {
  received = [];
  answer = (response) => response.end('{}');
  page = openFakePage({}, { hosturl: `${origin}/sysa`, mestoken: 'secret-1' });
  page.answers['Push.getClientInfo'] = 'secret-2';
  info.hosturl = `${origin}/sysa`;
  Object.assign(ui, { toast: toast.mockReset(), ShowErrorLog: showErrorLog.mockReset() });
});

const lack = (action: string) => {
  throw new Error(`no ${action}`);
};

/** What the host was told about its loading animation. */
const animations = () =>
  page
    .asked()
    .filter(([action]) => action === 'loadingAnim')
    .map(([, type]) => type);

/** The lines of the log, once the page is left. */
function logged(): unknown[] {
  window.dispatchEvent(new Event('pagehide'));
  return page.asked().filter(([action]) => action === 'writeLogInfo');
}

/** What became of a request: the answer or the rejection, what was shown, and the message of a log-out. */
async function outcome(text: string, options?: RequestOptions) {
  answer = (response) => response.end(text);
  const settled = await post(`${origin}/page`, '{}', options).then(
    (resolved) => ({ resolved }),
    (rejected) => ({ rejected }),
  );
  const logOut = page.asked().find(([action]) => action === 'logOut');
  return {
    ...settled,
    ...(toast.mock.calls[0] && { toast: toast.mock.calls[0][0] }),
    ...(showErrorLog.mock.calls[0] && { errorBox: showErrorLog.mock.calls[0][0] }),
    ...(logOut && { loggedOut: logOut[1] }),
  };
}

describe('what a request carries', () => {
  test('headers, for the company’s own servers alone', async () => {
    await post(`${origin}/page`, '{"a":1}');
    expect(received[0]!.headers).toMatchObject({
      'content-type': 'application/json',
      'x-requested-with': 'com.quorvel.erp',
      'machine-type': 'Android',
      'machine-token': 'secret-2',
      'quorvel-hosturl': `${origin}/sysa`,
      token: 'secret-1',
    });
    expect(received[0]!.headers).not.toHaveProperty('qvextra-lng');

    page.store.hosturl = info.hosturl = 'http://erp.example/sysa';
    await expect(post(`${origin}/page`, '{}')).rejects.toContain('不属于公司');
    expect(toast).toHaveBeenCalledOnce();
    expect(received).toHaveLength(1);

    page.store.mesb = origin;
    page.store.language = languageText({}, 'cn');
    window.languageData = '';
    await post(`${origin}/page`, '{}');
    expect(received[1]!.headers).toMatchObject({
      'quorvel-hosturl': 'http://erp.example/sysa',
      'qvextra-lng': '1',
      token: 'secret-1',
    });
    await post(`${origin}/page`, '{}', { plainHeaders: true });
    expect(Object.keys(received[2]!.headers)).not.toEqual(
      expect.arrayContaining([expect.stringMatching(/^(token|qvextra-lng)$/)]),
    );
  });

  test('a host without an animation or a push service gets its pages', async () => {
    page.answers['Push.getClientInfo'] = lack;
    window.quorvelWeb!.execCallback = (_service, _args, action) => action === 'loadingAnim' && lack(action);
    await post(`${origin}/page`, '{}');
    expect(received).toMatchObject([{ headers: { 'machine-type': 'Android' } }]);
    expect(received[0]!.headers).not.toHaveProperty('machine-token');
  });

  test('the log tells of the request, the answer and the failure without secrets', async () => {
    answer = (response) => response.end(json({ header: { status: 0, session: 'secret-3' }, body: { a: 1 } }));
    const datas = [
      { id: 'num1', val: 5 },
      { id: 'newpassword', val: 'secret-4' },
      { id: 'link', val: 'list.asp?MobTaken=secret-5&ord=7' },
      { id: 'row', val: json({ pwd: 'secret-6', name: 'n' }) },
      { id: 'sms', val: json([{ content: 'secret-10' }]) },
    ];
    await post(`${origin}/page?ord=7&session=secret-7&sort=1`, json({ session: 'a"secret-8', datas }));
    const lines = logged() as [string, string][];
    expect(lines).toHaveLength(2);
    expect(json(lines)).not.toContain('secret-');
    const [request, result] = lines.map(([, text]) => String(text));
    expect(request).toContain(`请求接口：${origin}/page?ord=7&session=&sort=1  --####--  参数：{"datas":[`);
    expect(request).toContain('{"id":"num1","val":5}');
    expect(request).toContain('list.asp?MobTaken=&ord=7');
    expect(request).toContain('请求头：{');
    expect(result).toContain('响应结果：{"header":{"status":0},"body":{"a":1}}');

    answer = (response) => response.end(`<a href="x?token=secret-9">`);
    await post(`${origin}/page`, json({ session: 'a"secret-11' }), { silent: true });
    expect(json(logged())).not.toContain('secret-');

    // A request that nobody waits for any more is told of, too.
    const before = logged().length;
    const last = post(`${origin}/page`, '{}', { silent: true });
    expect(logged()).toHaveLength(before + 1);
    await last;
  });

  test('the loading animation stays hidden when asked, and ends with the answer', async () => {
    await post(`${origin}/page`, '{}');
    expect(animations()).toEqual([1, 0]);
    await post(`${origin}/page`, '{}', { loadingAnim: 0 });
    expect(animations()).toEqual([0, 0]);
  });
});

/** Posts from a click on an element of these classes. */
const tap = (names: string) => {
  const button = document.createElement('button');
  button.className = names;
  document.body.append(button);
  const request = new Promise((resolve, reject) =>
    button.addEventListener('click', () => void post(`${origin}/page`, '{}').then(resolve, reject)),
  );
  button.click();
  button.remove();
  return request.then(
    () => 'sent',
    (reason) => reason,
  );
};

/** The window takes a message, which has the page ask something, before the tap reaches its button. */
const tapWithMessage = () => {
  const followed = new Promise((resolve) => {
    const take = () => void post(`${origin}/page`, '{}').then(() => resolve('sent'), resolve);
    window.addEventListener('click', take, { capture: true, once: true });
  });
  return Promise.all([followed, tap('save')]);
};

describe('repeated taps', () => {
  const busy = '数据正在加载中，亲稍后~';

  test('a second one within a second is refused, but not one on a tab or a dialog button', async () => {
    const clock = vi.spyOn(Date, 'now');
    const start = 1_700_000_000_000;
    const tapAt = (time: number, names: string) => {
      clock.mockReturnValue(start + time);
      return tap(names);
    };
    clock.mockReturnValue(start);
    await post(`${origin}/page`, '{}', { unguarded: true });
    expect(await tapAt(0, 'save')).toBe('sent');
    expect(await tapAt(400, 'save')).toBe(busy);
    for (const names of [
      'tab-item',
      'label-item',
      'sort-bar-item',
      'message-button',
      'msg-btn',
      'radio-1',
      'choice',
    ])
      expect(await tapAt(400, `x ${names}`), names).toBe('sent');
    await post(`${origin}/page`, '{}');
    expect(await tapAt(900, 'save')).toBe(busy);
    expect(toast).not.toHaveBeenCalled();
    expect(await tapAt(1100, 'save')).toBe('sent');
    expect(received).toHaveLength(11);
    clock.mockRestore();
  });

  test('what follows from a message that the window takes at a tap isn’t refused, nor does it hold up the tap', async () => {
    expect(await tapWithMessage()).toEqual(['sent', 'sent']);
    expect(await tapWithMessage()).toEqual(['sent', busy]);
  });

  test('a question answered at once keeps its request', async () => {
    expect(await tap('save')).toBe('sent');
    const answers = ['msg-btn', 'confirm-main'].map((main) => {
      const asked = new Promise((resolve) => {
        const send = () => void post(`${origin}/page`, '{}').then(() => resolve('sent'), resolve);
        if (main === 'msg-btn') void ui.confirm('?').then(send);
        else ui.plus_nativeUI_confirm('?', send);
      });
      document.querySelector<HTMLElement>(`.${main}`)!.click();
      return asked;
    });
    expect(await Promise.all(answers)).toEqual(['sent', 'sent']);
  });
});

describe('answers', () => {
  const message = (text: string, data?: unknown) =>
    json({ header: { status: 0 }, body: { message: { text, data } } });

  test.each<[name: string, text: string, expected: object]>([
    [
      'a document',
      '{"header":{"status":"0"},"body":{}}',
      { resolved: { header: { status: '0' }, body: {} } },
    ],
    [
      'logged out',
      json({ header: { status: 2, message: 'm' } }),
      { rejected: 'm', toast: 'm', loggedOut: 'm' },
    ],
    ['logged out silently', json({ header: { status: 2 } }), { rejected: undefined, loggedOut: '' }],
    [
      'asked to log in again',
      json({ header: { status: 1, message: '请重新登录！' } }),
      { rejected: '请重新登录！', toast: '请重新登录！', loggedOut: '请重新登录！' },
    ],
    [
      'refused',
      json({ header: { status: 1, message: '没有权限' } }),
      { rejected: '没有权限', toast: '没有权限' },
    ],
    ['refused with a code', json({ header: { status: 1, message: 404 } }), { rejected: 404, toast: 404 }],
    [
      'a failure with a code',
      json({ header: { status: 0 }, body: { message: { text: 404, data: 7 } } }),
      { rejected: 7, toast: 404 },
    ],
    ['without a status', json({ header: { message: 'm' } }), { rejected: 'm', toast: 'm' }],
    ['a failure with data', message('数量不足', 7), { rejected: 7, toast: '数量不足' }],
    [
      'blamed on the server',
      message('服务器端异常：该打印模板内没有盖印章相关参数'),
      { rejected: expect.anything(), toast: '该打印模板内没有盖印章相关参数' },
    ],
  ])('%s', async (_name, text, expected) => {
    expect(await outcome(text)).toEqual(expected);
  });

  test.each([
    ['保存成功！', true],
    ['Saved SUCCESSFULLY', true],
    ['获取产品价格方案数据！', true],
    ['该客户需要审核！', true],
    ['保存成功，3 条未完成', true],
    ['工序未完成，不能汇报', false],
    ['提交不成功', false],
    ['审批未成功', false],
    ['请求未能成功完成', false],
    ['The list is incomplete', false],
    ['Unsuccessful', false],
  ])('"%s" is a success: %s', async (text, isSuccess) => {
    page.store.language = languageText({ 成功: 'success', 完成: 'complete' });
    expect(await outcome(message(text))).toHaveProperty(isSuccess ? 'resolved' : 'rejected');
  });

  test('texts', async () => {
    expect(await outcome(`{header:{status:0},body:{a:'1'}}`)).toEqual({
      resolved: { header: { status: 0 }, body: { a: '1' } },
    });
    const question = `<ajaxscript>var breakcallbacksign="a";if(window.confirm('?')){}</ajaxscript>`;
    expect(await outcome(question)).toEqual({ resolved: question });
    expect(await outcome(`hide();ui.toast('changed')`)).toEqual({ resolved: undefined, toast: 'changed' });
    toast.mockClear();
    const unreadable = `<h1>Can't open</h1>`;
    expect(await outcome(unreadable, { silent: true })).toEqual({ resolved: unreadable });
    expect(await outcome(unreadable)).toEqual({ resolved: unreadable, errorBox: unreadable });
  });

  test.each([
    [' OK\r\n', true],
    ['操作成功', true],
    [`ui.toast('已删除完成')`, true],
    ['删除失败：已有汇报', false],
    ['派工单已完成，不能删除', false],
    ['<!DOCTYPE html><html>登录成功', false],
    [`ui.toast('已有汇报')`, false],
  ])('"%s" says that something is done: %s', async (text, isDone) => {
    const { errorBox, toast, ...settled } = await outcome(text, { onlyConfirms: true });
    expect(settled).toEqual(isDone ? { resolved: undefined } : { rejected: text });
    expect(Boolean(errorBox)).toBe(!isDone && !toast);
  });

  test('nothing, and half a document, are failures on the way', async () => {
    const failed = { rejected: expect.any(AxiosError), toast: '访问不太顺畅，请稍后再试' };
    for (const text of [' \r\n', 'null', '{"header":{"status":0},"body":{"message":{"te']) {
      toast.mockClear();
      expect(await outcome(text), text).toEqual(failed);
    }
    toast.mockClear();
    for (const text of ['', 'null']) {
      expect(await outcome(text, { mayBeEmpty: true }), text).toEqual({ resolved: undefined });
    }
    expect(await outcome('null', { anyValue: true })).toEqual({ resolved: null });
    expect(await outcome('"5"', { anyValue: true })).toEqual({ resolved: '5' });
    expect(await outcome('', { anyValue: true })).toEqual(failed);
    expect(await outcome('<h1>', { anyValue: true })).toMatchObject({ rejected: '<h1>', errorBox: '<h1>' });
    showErrorLog.mockClear();
    toast.mockClear();
    expect(await outcome('', { silent: true })).toEqual({ resolved: undefined });
    expect(await outcome('{"header":', { silent: true })).toEqual(failed);
    toast.mockClear();
    expect(await outcome('{"header":', { dispensable: true })).toEqual({ rejected: expect.any(AxiosError) });
  });

  test('a null among records keeps its place where layouts and tabs go by places', async () => {
    const field = { dbname: 'a' };
    const bill = { groups: [{ fields: [null, field] }], cmdbuttons: [null, { dbname: 'b' }] };
    const report = { sstabs: [null, { url: 'a' }], searchs: [null], adsearchs: [field, null] };
    const nothing = { keepsPlace: true };
    expect(await outcome(json({ body: { bill, report } }))).toEqual({
      resolved: {
        body: {
          bill: { groups: [{ fields: [nothing, field] }], cmdbuttons: [{ dbname: 'b' }] },
          report: { sstabs: [nothing, { url: 'a' }], searchs: [nothing], adsearchs: [field, nothing] },
        },
      },
    });
  });

  test('what a server leaves out of a document is missing, and its lists are there', async () => {
    const group = { dbname: 'base', title: null };
    const field = {
      unit: null,
      htmlattrs: null,
      callback: null,
      value: null,
      files: [{ filepath: null, dbhwnd: 5 }],
      listview: { headers: null, rows: [[null]] },
      dynattributes: [null, { n: 'display', v: null }, { n: 'max', v: 5 }],
    };
    const callback = { layouts: null, newbill: { groups: [group, { fields: [field] }] } };
    expect(
      await outcome(
        json({
          header: { status: 0 },
          body: {
            callback,
            bill: { groups: null, cmdbuttons: null },
            report: {
              sorts: { sortoptions: null },
              cols: null,
              listview: { headers: [{ index: '2' }], showmaps: ['0'], vheaders: [[{ colindex: '0' }]] },
            },
          },
        }),
      ),
    ).toEqual({
      resolved: {
        header: { status: 0 },
        body: {
          callback: {
            newbill: {
              groups: [
                { dbname: 'base', fields: [] },
                {
                  fields: [
                    {
                      value: null,
                      files: [{ dbhwnd: 5 }],
                      listview: { headers: [], rows: [[null]] },
                      dynattributes: [
                        { n: 'display', v: '' },
                        { n: 'max', v: '5' },
                      ],
                    },
                  ],
                },
              ],
            },
          },
          bill: { cmdbuttons: [] },
          report: {
            sorts: {},
            listview: { headers: [{ index: 2 }], showmaps: [0], vheaders: [[{ colindex: 0 }]] },
          },
        },
      },
    });
  });

  test('a silent request resolves with errors, and shows none', async () => {
    const refused = { header: { status: 1, message: 'no' }, body: { message: { text: '数量不足' } } };
    expect(await outcome(json(refused), { silent: true })).toEqual({ resolved: refused });
    expect(await outcome(json(refused), { params: { silent: true, ord: 7 } })).toEqual({ resolved: refused });
    expect(received[1]!.url).toBe('/page?silent=true&ord=7');
  });
});

/** What is shown when a request fails. */
const failing = async (options?: RequestOptions) => {
  toast.mockClear();
  const failure = await post(`${origin}/page`, '{}', options).catch((error: unknown) => error);
  expect(failure).toBeInstanceOf(AxiosError);
  return toast.mock.calls[0]?.[0];
};

test('failures are shown, those of silent requests too', async () => {
  answer = (response) => void response.writeHead(500).end('broken');
  expect(await failing()).toBe('访问不太顺畅，请稍后再试');
  expect(await failing({ silent: true })).toBe('访问不太顺畅，请稍后再试');
  expect(logged()).toHaveLength(4);
  const without = (failure: AxiosError) =>
    failing({ silent: true, adapter: () => Promise.reject(failure) } as RequestOptions);
  expect(await without(new AxiosError('timeout of 60000ms exceeded', 'ECONNABORTED'))).toBe('连接超时');
  expect(await without(new AxiosError('Network Error', 'ERR_NETWORK'))).toBe('网络连接失败，请稍候重试');
});
