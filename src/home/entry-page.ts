/**
 * The entry page: the host calls it with a page of the client or with a server page, which then opens over it.
 * Meanwhile, and after a failure, it says how things stand.
 */
import './entry-page.css';
import { clientHostUrl } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import { t } from '@/shell/language';
import { stored } from '@/shell/native';

declare global {
  interface Window {
    /** Opens a page; the host's only call. */
    initBrige(url: string, params: HostEnvelope): Promise<void>;
  }
}

/** The request envelope as the host hands it over, not as text. */
interface HostEnvelope {
  datas: { id: string; val: unknown }[];
}

/** The edition with a neutral loading picture. */
const BRANDED = 'com.qvhrw.ledgerly';
const LOADING = '数据正在为您准备中';
const NO_NETWORK = '网络不太顺畅,请检查网络连接';
const FAILED = '访问不太顺畅，请稍后再试';

export function startEntryPage(): void {
  document.title = '加载中';
  document.getElementById('app')!.innerHTML = `
    <main class="entry" aria-live="polite">
      <img id="loading-gif" alt="" />
      <p id="span-tips"></p>
    </main>`;
  show(LOADING, 'gif_loading.gif', '4.2rem');
  // Nothing but the stored language counts here: the page has no document.
  window.loadInternationalWord = (word) => window.loadStoregeInternationalWord(word);
  window.initBrige = initBrige;
}

function show(tip: string, picture?: string, width?: string): void {
  const image = document.getElementById('loading-gif') as HTMLImageElement;
  if (picture) image.src = `../assets/img/${picture}`;
  if (width) image.style.width = width;
  document.getElementById('span-tips')!.textContent = tip;
}

async function initBrige(url: string, params: HostEnvelope): Promise<void> {
  if (stored('AppId') === BRANDED) show('', 'gif_loading_common.gif', '2.5rem');
  else show(t(LOADING));
  if (url.includes('.html')) {
    window.host?.webview.create(url, '', { zindex: 2 });
    return;
  }
  params.datas.push({ id: 'ClientHostUrl', val: clientHostUrl() });
  try {
    const answer = await postWithoutAsking(url, JSON.stringify(params), { loadingAnim: 0 });
    if (!(await ui.CQVMLPageHandle(answer, url))) showFailure(url);
  } catch (failure) {
    showFailure(url, failure);
  }
}

function showFailure(url: string, failure?: unknown): void {
  const isNetwork = failure instanceof Error && failure.message === 'Network Error';
  const tip = t(isNetwork ? NO_NETWORK : FAILED);
  if (isNetwork) show(tip, 'icon_net_error.png', '8.2rem');
  else show(tip, 'tui-sp.png');
  if (url.includes('Construction/ConstructionMobileTaskList.ashx')) app.loginOut(tip);
}
