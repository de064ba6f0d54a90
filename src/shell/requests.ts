/**
 * Requests to servers. Everything that is common to them happens here: repeated taps are refused, the host shows
 * its loading animation, and failures and error messages are shown. A page only handles good answers.
 */
import {
  AxiosError,
  type AxiosResponse,
  create as createClient,
  type InternalAxiosRequestConfig,
  isAxiosError,
} from 'axios';
import { isOwnServer, leadsElsewhere } from './addresses';
import { storedLanguage, t } from './language';
import { tryLiteral } from './literals';
import { log, logSoon, withoutSecrets, writeLogToNavi } from './log';
import { callService, pushToken, stored, tryHost } from './native';
import type { DocumentHeader, MessageRecord, PageDocument } from './page-document';
import { runServerScript } from './server-script';
import { tidyDocument } from './tidy-document';

declare global {
  interface AppMembers {
    /** Shows (1) or hides (0) the host's loading animation. */
    loadingAnim(type: 0 | 1): void;
    /** Has the host log the user out, with a message. */
    loginOut(message: string): void;
  }
  interface Window {
    /** When the last guarded tap or request came, and for how long it keeps further taps from asking again. */
    lastClickTime: number;
    outClickTime: number;
    /** Whether a guarded tap may go on; if so, the next one has to wait. */
    isFinishEvent(): boolean;
    /** Whether a tap would have to wait now. */
    isFinishCallbak(): boolean;
    /** Puts the rules for requests and answers on the HTTP client. */
    addRequestHeaders(): void;
    /** Appends a line to the host's log. */
    writeLogToNavi(text: string): void;
  }
}

export interface RequestOptions {
  /** 0 leaves the host's loading animation out. */
  loadingAnim?: 0 | 1;
  /** The caller looks for errors in the answer itself; none is shown, and none rejects. */
  silent?: boolean;
  /** The page does without the answer: the user isn't told when none comes. */
  dispensable?: boolean;
  /** The server is told neither the user's token nor the language. */
  plainHeaders?: boolean;
  /** More of what the page shows: it doesn't wait for the last tap, nor does the next tap wait for it. */
  unguarded?: boolean;
  /** The server says all that it has to by answering; the text may be empty. */
  mayBeEmpty?: boolean;
  /** Null and texts in quotes are answers like any other; a text that is no value at all rejects. */
  anyValue?: boolean;
  /** The answer only says whether something is done. A text that says so is as good as none; any other rejects. */
  onlyConfirms?: boolean;
  /** A text that the caller knows what to do about; any other is shown to the user. */
  expectedText?: string;
  /** Values for the query of the URL. A `silent` among them counts as the option. */
  params?: Record<string, unknown>;
}

type RequestConfig = InternalAxiosRequestConfig & RequestOptions;

const client = createClient();

let logOuts = 0;
/** How often the user had to log in again. The server hasn't looked at what was asked then. */
export const countLogOuts = () => logOuts;

const FOREIGN = '该地址不属于公司的服务器，无法访问';

/** Posts an envelope, or an object, to a server page. No other host gets one, whoever names it. */
export async function post<T = PageDocument>(
  url: string,
  body: string | object,
  options?: RequestOptions,
): Promise<T> {
  if (leadsElsewhere(url)) {
    ui.toast(t(FOREIGN));
    throw t(FOREIGN);
  }
  return (await client.post<T>(url, body, options)).data;
}

export async function get<T = PageDocument>(url: string, options?: RequestOptions): Promise<T> {
  return (await client.get<T>(url, options)).data;
}

/**
 * The text of a page on a foreign server. The server learns nothing about the user, and its text is only read: the rules
 * for answers, which may post and open pages, are for the company's own servers.
 */
export async function fetchForeign(url: string): Promise<string> {
  app.loadingAnim(1);
  const request = { params: { silent: true }, timeout: TIMEOUT, responseType: 'text' } as const;
  const { data } = await createClient().get<string>(url, request).catch(onFailure);
  app.loadingAnim(0);
  return data;
}

const TIMEOUT = 60000;
const BUSY = '数据正在加载中，亲稍后~';

/** In the class names of elements whose taps are always served: tabs, sort items, options, answers to questions. */
const quickElements = ['tab', 'sort-bar-item', 'message-button', 'msg-btn', 'radio', 'choice'];

/** The click that the page is handling. */
function currentClick(): MouseEvent | undefined {
  const event = window.event as MouseEvent | undefined;
  return event?.button === 0 ? event : undefined;
}

/**
 * At each click, the window takes the messages of other pages first. What follows from these nobody has tapped, and it
 * doesn't keep the tap itself waiting.
 */
function followsMessage(): boolean {
  const place = currentClick()?.currentTarget;
  return Boolean(place) && !(place instanceof Node);
}

/** Whether the page is handling a click that the guard counts. */
function isGuardedClick(excepted: string[]): boolean {
  const event = currentClick();
  const names = (event?.currentTarget as Element | null)?.getAttribute?.('class') ?? '';
  return Boolean(event) && !excepted.some((name) => names.includes(name));
}

function onRequest(request: RequestConfig): RequestConfig {
  const { url = '', data, headers, unguarded, plainHeaders } = request;
  const isFree = unguarded || followsMessage() || window.isFinishEvent();
  if (!isFree && isGuardedClick([...quickElements, 'label-item'])) throw t(BUSY);
  app.loadingAnim(request.loadingAnim ?? 1);
  request.silent = Boolean(request.silent || request.params?.silent || data?.silent);
  request.timeout = TIMEOUT;
  if (!headers.hasContentType() && !(data instanceof FormData)) headers.setContentType('application/json');
  headers.set(headersFor(url));
  if (plainHeaders) for (const name of ['token', 'qvextra-lng']) headers.delete(name);
  // An envelope is JSON text by now. It may hold thousands of lines: nothing looks through them before they go out.
  const isText = typeof data === 'string';
  if (isText) request.transformRequest = [];
  const values = isText ? data : withoutSecrets(data);
  const sent = withoutSecrets(headers.toJSON());
  logSoon(() => [`请求接口：${withoutSecrets(url)}`, `参数：${withoutSecrets(values)}`, `请求头：${sent}`]);
  return request;
}

function headersFor(url: string): Record<string, string | null> {
  const language = storedLanguage()?.language;
  if (language) window.languageObj = language;
  return {
    'X-Requested-With': 'com.quorvel.erp',
    'Machine-Type': info.IsIOS() ? 'IPhone' : 'Android',
    'Quorvel-HostUrl': info.hosturl,
    'qvextra-lng': language ? (language.languageType === 'cn' ? '1' : '3') : null,
    // Other servers don't learn who the user is.
    ...(isOwnServer(url) && {
      'Machine-Token': pushToken() || null,
      token: stored('mestoken') || null,
    }),
  };
}

function onAnswer(response: AxiosResponse): AxiosResponse {
  const { url = '', silent = false } = response.config as RequestConfig;
  // The page changes the document that it gets, but not the text that it came in.
  const answer: string = response.request?.responseText ?? withoutSecrets(response.data);
  logSoon(() => [`响应接口：${withoutSecrets(url)}`, `响应结果：${withoutSecrets(answer)}`]);
  app.loadingAnim(0);
  if (window.isFinishCallbak() && isGuardedClick(quickElements)) throw t(BUSY);
  if (typeof (response.data ?? '') === 'string') response.data = readText(response);
  tidyDocument(response.data);

  const { header, body } = (response.data ?? {}) as Partial<PageDocument>;
  if (header && isLoggedOut(header)) app.loginOut(header.message ?? '');
  if (silent) return response;
  if (header && !isGood(header.status)) {
    if (header.message) ui.toast(header.message);
    throw header.message;
  }
  if (body?.message?.text && !readsAsSuccess(String(body.message.text))) {
    showFailure(body.message);
    throw body.message.data ?? response.data;
  }
  return response;
}

/** What a text answer stands for: a loosely written document, a server script, or itself. */
function readText(response: AxiosResponse): unknown {
  const { config, request, data } = response;
  const { silent, mayBeEmpty = silent, anyValue, onlyConfirms, expectedText } = config as RequestConfig;
  // The client has read it.
  if (anyValue && data !== request?.responseText) return data;
  const text = String(data ?? '');
  if (!text.trim() && mayBeEmpty) return undefined;
  const document = tryLiteral(text);
  if (document && typeof document === 'object') return document;
  // Nothing, or half a document, is a failure on the way: the server may have done what was asked.
  if (/^\s*(?:[[{]|$)/.test(text))
    return onFailure(new AxiosError('Incomplete answer', 'ERR_BAD_RESPONSE', config, request, response));
  // A question of the server, which the page asks.
  if (text.includes('ajaxscript') || (expectedText && text.includes(expectedText))) return text;
  if (isCarriedOut(text)) {
    if (onlyConfirms && tellsFailure(text)) throw text;
    return undefined;
  }
  if (onlyConfirms && saysDone(text)) return undefined;
  if (!silent) ui.ShowErrorLog(text);
  if (anyValue || onlyConfirms) throw text;
  return text;
}

/** Runs a text that is a script. The user sees any other one, and one that fails. */
function isCarriedOut(text: string): boolean {
  try {
    return runServerScript(text);
  } catch {
    return false;
  }
}

const isGood = (status: unknown) => status === 0 || status === '0' || status === '';

const isLoggedOut = ({ status, message }: DocumentHeader) =>
  Number(status) === 2 || (Number(status) === 1 && String(message).includes(t('重新登录')));

/** Success words that say the opposite. */
const negated = /(?:未能?|不能?|没有?|无法)(?:成功|完成)+|incomplete|unsuccessful/gi;

/** Whether a message of the server says that all went well. */
export function readsAsSuccess(message: string): boolean {
  const text = message.replace(negated, '').toLowerCase();
  const words = ['成功', '完成', t('成功'), t('完成'), '获取产品价格方案数据！', t('该客户需要审核！')];
  return words.some((word) => text.includes(word.toLowerCase()));
}

/** Whether a script tells the user something else than that all went well. */
export const tellsFailure = (script = ''): boolean =>
  /\bui\.(?:toast|showToast|error|warning|other)\(/.test(script) && !readsAsSuccess(script);

/** What refuses may say what is done, too: "已完成，不能删除". So may a page that comes in place of the answer. */
const refusing = /失败|不能|不可|不允许|无法|错误|fail|error|cannot|can't|<html/i;

/** Whether a text, in the place of a document, says that a change is done. */
export const saysDone = (text: string): boolean =>
  /^\s*ok\s*$/i.test(text) || (readsAsSuccess(text) && !refusing.test(text));

function showFailure(message: MessageRecord): void {
  const text = String(message.text);
  const blamesServer = text.includes(t('服务器端异常：该打印模板内没有盖印章相关参数'));
  if (blamesServer) message.text = text.replace(t('服务器端异常：'), '');
  ui.toast(message.text);
}

function onFailure(failure: unknown): never {
  app.loadingAnim(0);
  const notice = isAxiosError(failure) && !isDispensable(failure) && noticeOf(failure);
  if (notice) ui.toast(t(notice));
  log(`请求错误：${withoutSecrets(failure instanceof Error ? failure.message : failure)}`);
  throw failure;
}

const isDispensable = ({ config }: AxiosError) =>
  Boolean((config as RequestOptions | undefined)?.dispensable);

/** What the user is told about a request without a good answer. */
function noticeOf({ code, message, response }: AxiosError): string | undefined {
  if (code === 'ERR_NETWORK') return '网络连接失败，请稍候重试';
  if (message.includes('timeout of')) return '连接超时';
  return response && '访问不太顺畅，请稍后再试';
}

export const requestMembers = {
  loadingAnim: (type) => tryHost(() => callService('ServiceManager', 'loadingAnim', [type])),
  loginOut(message) {
    logOuts += 1;
    callService('ServiceManager', 'logOut', [message]);
  },
} satisfies Partial<AppMembers>;

export const requestFunctions = {
  lastClickTime: 0,
  outClickTime: 1000,
  isFinishEvent() {
    if (window.isFinishCallbak()) return false;
    window.lastClickTime = Date.now();
    return true;
  },
  isFinishCallbak: () => Date.now() - window.lastClickTime <= window.outClickTime,
  addRequestHeaders() {
    const { request, response } = client.interceptors;
    request.clear();
    response.clear();
    // At once, while the page still handles the click.
    request.use(onRequest, null, { synchronous: true });
    response.use(onAnswer, onFailure);
  },
  writeLogToNavi,
} satisfies Partial<Window>;
