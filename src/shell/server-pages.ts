/** The ways in which server texts, and buttons in them, open further server pages. */
import { clientHostUrl } from './addresses';
import { postAndAsk } from './consent';
import { t } from './language';
import { latest } from './latest';
import { expectPage } from './opening';
import type { PageDocument } from './page-document';
import { isRefused } from './save-check';
import { runServerScript } from './server-script';
import { currentWindow } from './surface';

declare global {
  interface AppMembers {
    /** Opens the server page that a link in server markup names. */
    OpenUrl(url: string): void;
  }
  interface UiMembers {
    /** Opens, or saves to, the server page of a tapped element in server markup. */
    CQVMLPage(element: Element): void;
    /** Goes on to another server page; from a form back to its list. */
    Redirect(url: string, target?: string | null): void;
  }
  interface Window {
    /**
     * Posts what the approver choice has put together; ends when the answer has been dealt with. Gives whether
     * there was one.
     */
    layerConfirm(url: string, envelope: string): Promise<unknown> | void;
  }
}

type Use = (answer: PageDocument) => unknown;

/** Posts an envelope and hands the answer over. A failure has been shown by then. */
const send = (url: string, envelope: string, use: Use): Promise<unknown> =>
  expectPage(
    postAndAsk(url, envelope).then(
      (answer) => use(answer as PageDocument),
      () => {},
    ),
  );

const askForPage = latest();
/** The newest request, as long as it has no answer. */
let wanted: string | undefined;

/**
 * Posts to a server page and opens the page that shows the answer. Of several taps on a slow server the last one counts, and
 * a repeated one only once. `address` is what the page is told of its own, `params` what else it gets.
 */
export async function openServerPage(
  url: string,
  body: string | object,
  address = url,
  ...params: string[]
): Promise<void> {
  const request = `${url} ${JSON.stringify(body)}`;
  if (request === wanted) return;
  wanted = request;
  const open = (answer?: PageDocument | string) => answer && ui.CQVMLPageHandle(answer, address, ...params);
  // The user has been told of a failure by then.
  await askForPage(postAndAsk(url, body), open).catch(console.warn);
  if (request === wanted) wanted = undefined;
}

/** Steps of forms whose earlier step stays open below. */
const furtherSteps = [
  'MobilePayBackSureAddSecond.ashx',
  'MobilePhone/Expenses/Reimbursement/DetailInfoAdd.ashx',
  'Expenses/Reimbursement/PaySharing.ashx',
];

const leadsBackToList = (url: string, target?: string | null) =>
  url.includes('list.ashx') ||
  url.includes('StocktakingList.ashx') ||
  (target?.includes('self') && url.includes('List.ashx') && !url.includes('MobilePayBackSureList.ashx'));

function Redirect(url: string, target?: string | null): void {
  const address = window.getvirurl(url);
  const goOn = async (answer: PageDocument) => {
    await ui.CQVMLPageHandle(answer, address);
    if (!furtherSteps.some((step) => url.includes(step))) ui.close();
  };
  if (url.includes('SYSN/view/sales/price/PriceMobileList.ashx')) {
    void send(address, window.getParams(), goOn);
  } else if (leadsBackToList(url, target)) {
    app.sendMessage('onRefreshMessage');
    ui.close();
  } else {
    void send(address, window.getParams(null, 'bill', 'init'), (answer) => {
      const script = answer?.body?.callback?.scripttext;
      return script?.includes('ui.toast') ? runServerScript(script) : goOn(answer);
    });
  }
}

function OpenUrl(url: string): void {
  if (!url) return;
  const address = url.includes('../') ? window.getvirurl(url) : `${clientHostUrl()}/${url}`;
  const envelope = window.getParams(window.Bill?.NetVerGetBillCBParams(), 'bill', 'init');
  void send(address, envelope, (answer: PageDocument | string | undefined) => {
    if (typeof answer === 'string') {
      if (answer.includes('alert(')) return ui.toast(answer.replace(/<[^>]*>/g, ''));
    } else {
      // The record was changed elsewhere.
      const scripts = [answer?.body?.callback?.scripttext, answer?.scripttext];
      const notice = scripts.find((script) => script?.includes('app.RefreshPage('));
      if (notice) return runServerScript(notice);
      const { editCbName } = window.newApp ?? {};
      if (answer && editCbName) answer.editCbName = editCbName;
    }
    return ui.CQVMLPageHandle(answer, address);
  });
}

function CQVMLPage(element: Element): void {
  const text = element.textContent ?? '';
  const saves = text.includes(t('保存'));
  if ((saves && isRefused()) || window.commitBillVeriffields?.() === false) return;
  const page = currentWindow();
  const named = element.getAttribute('url') || page?.url || page?.qvml?.url;
  if (!named) return;
  const url = window.getvirurl(named);
  const posts = saves || text.includes(t('确认')) || text.includes(t('确定'));
  const values = posts ? window.Bill?.NetVerGetBillCBParams() : undefined;
  const envelope = window.getParams(values, 'bill', 'init', saves ? 'SysBillSave' : undefined);
  void send(url, envelope, (answer) => ui.CQVMLPageHandle(answer, url));
}

export const serverPageMembers = {
  app: { OpenUrl } satisfies Partial<AppMembers>,
  ui: { CQVMLPage, Redirect } satisfies Partial<UiMembers>,
};

export function layerConfirm(url: string, envelope: string): Promise<unknown> {
  return send(url, envelope, (answer) => {
    const body = answer?.body;
    if (!body) return false;
    if (body.message) ui.toast(body.message.text);
    else if (body.callback?.scripttext) runServerScript(body.callback.scripttext);
    else {
      app.sendMessage('onRefreshMessage');
      app.RefreshPage();
      ui.close();
    }
    return true;
  });
}
