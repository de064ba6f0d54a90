/** Shows a page from outside the ERP server under the client's own title bar. */
import type { TopBarRecord } from '@/frame/top-bar';
import { cleanSite } from '@/shell/markup';
import { fetchForeign } from '@/shell/requests';
import { currentWindow } from '@/shell/surface';
import { followLink } from '@/shell/web-links';
import { isAppleDevice } from './apple-device';

export class LinkViewer {
  topbar: TopBarRecord = { topbarTitle: '', tools: [] };
  /** The address shown in the frame. */
  url = '';
  /** What takes the place of the frame where it would stay blank. */
  markup = '';
  /** Why there is nothing to show. */
  notice = '';

  onPageLoad(): void {
    const page = currentWindow() as ReturnType<typeof currentWindow> & { title?: string };
    this.topbar.topbarTitle = document.title = page?.title ?? '';
    followLink(
      page?.url ?? '',
      (url) => this.load(url),
      (notice) => (this.notice = notice),
    );
  }

  load(url: string): void {
    if (isAppleDevice()) void this.loadHtml(url);
    else this.loadIframe(url);
  }

  loadIframe(url: string): void {
    this.url = url;
  }

  /** A failure is told by the request, and leaves the page as it was. */
  async loadHtml(url: string): Promise<void> {
    const text = await fetchForeign(url).catch(() => undefined);
    if (text !== undefined) this.markup = withWholeAddresses(cleanSite(text), url);
  }

  /** A link in the markup opens here, not in place of the client's page. */
  follow(event: Event): void {
    const link = (event.target as Element).closest('a');
    if (!link) return;
    event.preventDefault();
    followLink(link.href, (url) => this.load(url));
  }
}

function withWholeAddresses(markup: string, url: string): string {
  const page = new DOMParser().parseFromString(markup, 'text/html');
  page.head.append(Object.assign(page.createElement('base'), { href: url }));
  // Read as a property, an address is whole.
  for (const image of page.images) image.setAttribute('src', image.src);
  for (const link of page.querySelectorAll<HTMLAnchorElement>('a[data-link]')) {
    link.href = link.dataset.link!;
    link.setAttribute('href', link.href);
    delete link.dataset.link;
  }
  return page.body.innerHTML;
}
