/** The page router: opens the page that shows a server's answer. */
import { billRoute } from './bill-routes';
import { parseJson } from './json';
import { colourStatusBar } from './native';
import { openPage } from './open-page';
import type { PageDocument } from './page-document';
import { otherRoute } from './report-routes';
import type { ExtrasProfile } from './routes';
import { runServerScript } from './server-script';
import type { WindowExtras } from './surface';
import { tidyDocument } from './tidy-document';

declare global {
  interface UiMembers {
    /**
     * Opens the page that shows the answer, starts the scanner for it, or runs the script that it carries.
     * Tells whether it did any of these. `params` goes on to pickers; `paramsmsgid` makes the name of the web
     * view unique. The other arguments mean nothing here.
     */
    CQVMLPageHandle(
      data: unknown,
      newurl: string,
      params?: Params,
      isback?: unknown,
      mustmenu?: unknown,
      lmTop?: unknown,
      func?: unknown,
      target?: unknown,
      opentype?: unknown,
      paramsmsgid?: string | number | null,
      initfun?: unknown,
    ): Promise<boolean>;
  }
}

/** A picker's `querystring`; some callers hand over the envelope that they have posted. */
type Params = WindowExtras['querystring'] | string | null;

const KEY_LENGTH = 20;

/** The name of the page's web view without its "h_": the server's choice, or made from the URL. */
function windowKey({ header }: PageDocument, url: string, messageId?: string | number | null): string {
  if (header.pagesign) return header.pagesign;
  const path = url.replace(info.hosturl, '').replace(/[/.]/g, '').split('?')[0]!;
  return path.slice(-KEY_LENGTH) + (messageId ?? '');
}

function extrasFor(profile: ExtrasProfile, document: PageDocument, params: Params = null) {
  return {
    qvml: document,
    url: document.url,
    ...(profile === 'list' ? { qvmodel: 'bill', qvaction: 'init' } : { qvmodel: 'home', qvaction: '' }),
    ...(profile !== 'plain' && params && { querystring: params }),
    isback: 1,
    lmsrlTop: false,
    lMenuData: null,
  } satisfies Omit<WindowExtras, 'querystring'>;
}

/** The page document in an answer; nothing when there is none. */
function readDocument(answer: unknown, url: string): PageDocument | undefined {
  const read = (typeof answer === 'string' ? parseJson(answer) : answer) as PageDocument | null | undefined;
  // Any other document has been tidied with the answer that brought it.
  if (typeof answer === 'string') tidyDocument(read);
  const document = read?.data || read;
  if (!document?.header || !document.body) return undefined;
  document.url = url;
  return document;
}

/** Runs a script that comes beside a page or in place of one. One that can't be run keeps no page from opening. */
function run(script: string | undefined): boolean {
  try {
    return runServerScript(script);
  } catch (error) {
    console.error(error);
    return false;
  }
}

/** Documents of these models leave their callback script to the page. */
const silentModels = ['bill', 'source', 'home', 'chome'];

export const routerMembers = {
  async CQVMLPageHandle(
    data,
    newurl,
    params,
    _isback,
    _mustmenu,
    _lmTop,
    _func,
    _target,
    _opentype,
    paramsmsgid,
  ) {
    // The record was changed elsewhere: the answer only says so.
    const notice = (data as PageDocument | null | undefined)?.scripttext;
    if (notice && /ui\.toast\(|app\.RefreshPage\(/.test(notice)) return run(notice);

    const document = readDocument(data, newurl);
    if (!document) return false;
    const prefill = ui.onCQVMLPageHandle(document);
    if (prefill) await prefill;
    colourStatusBar('#ffffff');

    const { model = '', report, callback } = document.body;
    if (model === 'report' && !report) return false;
    const ran = !silentModels.includes(model) && run(callback?.scripttext);

    const fieldName = typeof params === 'object' ? params?.dbname : undefined;
    const route = model === 'bill' ? billRoute(document) : otherRoute(document, fieldName);
    if (!route?.opens) return ran;
    if (typeof route.opens === 'object') {
      window.LoadBillScanfBox(document, undefined, route.opens.overlay);
      return true;
    }
    // Text keeps the order of the sort fields on its way through the host.
    if (route.sortFields === 'as text' && report?.orderfields && typeof report.orderfields === 'object')
      report.orderfields = JSON.stringify(report.orderfields);
    openPage(route.opens, {
      id: `h_${windowKey(document, newurl, paramsmsgid)}`,
      extras: extrasFor(route.extras, document, params),
    });
    return true;
  },
} satisfies Partial<UiMembers>;
