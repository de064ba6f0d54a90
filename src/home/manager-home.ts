/** The manager home: entries as icons, tiles, rows and a bottom bar, each of which leads on. */
import { isSet } from '@/document/values';
import { applicationRoot } from '@/shell/addresses';
import { takeBackKey } from '@/shell/back-key';
import { type CardKind, fillFormFromCard, GetDataByCard } from '@/shell/business-card-scan';
import { postWithoutAsking } from '@/shell/consent';
import { pageLanguage, phrase, t } from '@/shell/language';
import { latest } from '@/shell/latest';
import { colourStatusBar } from '@/shell/native';
import { openSubPage } from '@/shell/open-page';
import type { PageDocument } from '@/shell/page-document';
import { openServerPage } from '@/shell/server-pages';
import { currentWindow, windowDocument } from '@/shell/surface';
import type { HomeEntry, HomeRecord, HomeText } from './home-record';

/** The colour of the header's upper edge, which the status bar continues. */
const STATUS_BAR = '#3998FF';

const renewing = latest();

export class ManagerHome {
  chome: HomeRecord | null = null;
  title = '';
  headerIcons: HomeEntry[] = [];
  headerTexts: HomeText[] = [];
  groups: HomeEntry[][] = [];
  rows: HomeEntry[] = [];
  footer: HomeEntry[] = [];
  cardMenuShown = false;

  /** Listens to the other pages at once, and shows the document when the host is ready. */
  start(): void {
    for (const message of ['onRefreshMessage', 'onRefreshMessageFromBill']) {
      app.addMessageEvent(message, () => void this.refresh());
    }
    document.addEventListener('plusready', () => this.show(), { once: true });
  }

  show(): void {
    const page = currentWindow();
    window.__currwin = page;
    colourStatusBar(STATUS_BAR);
    this.pageReady(page?.qvml);
  }

  pageReady(answer: PageDocument | null | undefined): void {
    const home = answer?.body?.chome as HomeRecord | undefined;
    if (!home) return;
    const { header } = home;
    const areas = home.areas ?? [];
    this.chome = home;
    this.title = document.title = home.title ?? '';
    this.headerIcons = (header?.uitype === 'icos' && header.icos) || [];
    this.headerTexts = (header?.uitype === 'text' && header.textitem) || [];
    this.groups = areas.filter(({ uitype }) => uitype === 'icos').map(({ icos }) => icos ?? []);
    this.rows = areas.filter(({ uitype }) => uitype === 'list').pop()?.rowitem ?? [];
    this.footer = home.footer?.icos ?? [];
  }

  async refresh(): Promise<void> {
    const url = windowDocument()?.url ?? '';
    // Who comes back and taps at once isn't kept waiting.
    const question = postWithoutAsking(url, window.getParams({}, 'home'), { unguarded: true });
    // The user has been told of a failure by then, and what is there stays.
    await renewing(question, (answer) => this.pageReady(answer)).catch(console.warn);
  }

  /** The figures of the header, side by side: where there are several, each begins like the first. */
  get figures(): HomeText[][] {
    const texts = this.headerTexts;
    const several = texts.filter(({ texttype }) => texttype === 'big').length > 1;
    const figures: HomeText[][] = [];
    for (const text of texts) {
      if (!figures.length || (several && text.texttype === texts[0]!.texttype)) figures.push([]);
      figures[figures.length - 1]!.push(text);
    }
    return figures;
  }

  /** The style of a tile: by its kind, the number of tiles beside it and the length of the language's words. */
  tileStyle({ icotype = 'comico' }: HomeEntry, group: HomeEntry[]): string {
    return `${icotype}-item${group.length > 2 ? '1' : ''}${pageLanguage() === 'cn' ? '' : '-en'}`;
  }

  /** The count at the corner of an icon; empty when there is none. */
  badge({ number }: HomeEntry): string {
    const count = Number(number);
    if (!(count > 0)) return '';
    return count > 99 ? '99+' : String(count);
  }

  /** What stands at the end of a row. */
  total({ number, unit = '' }: HomeEntry): string {
    if (!number || number === '0') return '';
    return phrase(t('共'), number, unit);
  }

  back(): void {
    currentWindow()?.close();
  }

  /** A tap on an entry. */
  async toPage(entry: HomeEntry): Promise<void> {
    const url = entry.url ?? '';
    if (url.includes('script:')) {
      if (url.replace('script:', '') === 'App_Sys') this.App_Sys();
    } else if (entry.action === '_board') {
      openTracking(url);
    } else {
      await this.openEntry(url);
    }
  }

  private async openEntry(entryUrl: string): Promise<void> {
    const { qvml, qvmodel, qvaction } = currentWindow() ?? {};
    const path = isSet(qvml?.header.ismes) ? `extrasys/mesb/${entryUrl.replace('../', '')}` : entryUrl;
    const url = applicationRoot() + path;
    const envelope = window.getParams({}, qvmodel, qvaction);
    await openServerPage(url, envelope, url, envelope);
  }

  App_Sys(): void {
    this.cardMenuShown = true;
    takeBackKey({ isOpen: () => this.cardMenuShown, leave: () => this.hideBar() });
  }

  hideBar(): void {
    this.cardMenuShown = false;
  }

  GetDataByCard(callback: (text: string) => void, kind: CardKind): void {
    GetDataByCard(callback, kind);
  }

  /** Scans a business card and opens the entry at a place, counted over the whole page, to fill its form. */
  __sys_doscan(index: number, kind: CardKind): void {
    this.GetDataByCard((text) => {
      const entry = [...this.headerIcons, ...this.groups.flat(), ...this.rows, ...this.footer][index];
      void fillFormFromCard(text, kind, async () => entry && this.toPage(entry));
    }, kind);
  }
}

/** Opens the production tracking of the contract or order that a URL's query names. */
function openTracking(url: string): void {
  const query = new URLSearchParams(url.split('?')[1]);
  const [first] = query.values();
  if (first === undefined) return;
  const contractid = query.get('contractid') ?? first;
  const hasmodule = query.get('hasmodule') ?? 0;
  openSubPage('view/produce/pg-home', { data: { contractid, hasmodule } });
}
