/** The about page: what the user agrees to when he uses the app. */
import type { TopBarRecord } from '@/frame/top-bar';
import { t } from '@/shell/language';
import { callService } from '@/shell/native';
import type { PageDocument } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { product, productPage } from './product';

interface Entry {
  title: string;
  url: string;
}

export class AboutPage {
  topbar: TopBarRecord = { topbarTitle: '', tools: [] };
  list: Entry[] = [];
  /**
   * An empty object under a cast: its members are undefined until something assigns them.
   */
  qvml = {} as PageDocument;

  onPageLoad(): void {
    window.__currwin = currentWindow();
    // One assignment, so the top bar and the document can't show different titles.
    this.topbar.topbarTitle = document.title = t('关于');
    this.list = [
      { title: t('用户服务协议'), url: productPage(product.agreement) },
      { title: t('隐私保护政策'), url: productPage(product.privacy) },
    ];
  }

  openUrl({ url }: Entry): void {
    // Inside the host the native side shows the page; a plain browser opens a tab, which
    // `noopener` keeps from reaching this window.
    if (window.host) this.openNativePage(url);
    else window.open(url, '_blank', 'noopener');
  }

  openNativePage(url: string): void {
    callService('ServiceManager', 'openWebVC', [url]);
  }
}
