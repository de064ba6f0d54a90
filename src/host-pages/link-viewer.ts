/** Shows a page from outside the ERP server under the client's own title bar. */
import type { TopBarRecord } from '@/frame/top-bar';
import { cleanSite } from '@/shell/markup';
import { fetchForeign } from '@/shell/requests';
import { currentWindow } from '@/shell/surface';
import { isAppleDevice } from './apple-device';

export class LinkViewer {
  topbar: TopBarRecord = { topbarTitle: '', tools: [] };
  /** The address shown in the frame. */
  url = '';
  /** What takes the place of the frame where it would stay blank. */
  markup = '';

  onPageLoad(): void {
    const page = currentWindow() as ReturnType<typeof currentWindow> & { title?: string };
    window.__currwin = page;
    this.topbar.topbarTitle = document.title = page?.title ?? '';
    this.load(page?.url ?? '');
  }

  load(url: string): void {
    // A script, or a file of the phone, is no page of another site.
    if (!/^https?:\/\//i.test(url)) return;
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
    this.load(link.href);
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
