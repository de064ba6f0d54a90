/** A form for suggestions, which needs no host: it also stands on the company's web site, and in the feedback screen. */
import { cleanMarkup } from '@/shell/markup';
import { product, productPage } from './product';

declare global {
  interface Window {
    /** Checks the entries and sends them. */
    buy?(): void;
    /** Follows the request: shows that it is under way, and then its answer. */
    updatePage_buy?(): void;
  }
}

const FAILED = '网络连接失败，请稍候重试';

export class FeedbackForm {
  name = '';
  phone = '';
  email = '';
  company = '';
  hope = '';
  /** The feedback screen puts a query of its own behind the user's name. */
  uid = new URLSearchParams(location.search).get('uid')?.split('?')[0] ?? '';
  sort1 = '';
  sort2 = '';
  state: 'writing' | 'sending' | 'answered' = 'writing';
  /** The server's answer, as cleaned markup. */
  answer = '';
  private request?: XMLHttpRequest;

  clear(): void {
    this.name = this.phone = this.email = this.company = this.hope = '';
  }

  buy(): void {
    if (!this.name) return window.alert('请填写您的姓名！');
    if (!this.phone) return window.alert('请填写联系电话！');
    const { uid, name, company, phone, email, hope, sort1, sort2 } = this;
    const values = Object.entries({ uid, name, company, phone, email, hope, sort1, sort2 });
    const query = [
      // The server page reads "%uXXXX", as only `escape` writes it.
      ...values.map(([key, value]) => `${key}=${escape(value)}`),
      `timestamp=${Date.now()}`,
      `date1=${Math.floor(Math.random() * 101)}`,
    ];
    const former = this.request;
    this.request = undefined;
    former?.abort();
    this.request = new XMLHttpRequest();
    this.request.addEventListener('readystatechange', () => window.updatePage_buy?.());
    this.request.open('GET', `${productPage(product.feedbackHandler)}?${query.join('&')}`);
    this.request.send();
    return undefined;
  }

  updatePage_buy(): void {
    const { request } = this;
    if (!request) return;
    this.state = 'sending';
    if (request.readyState !== XMLHttpRequest.DONE) return;
    this.request = undefined;
    const isGood = request.status >= 200 && request.status < 300 && request.responseText.trim();
    this.answer = isGood ? cleanMarkup(request.responseText) : '';
    this.state = isGood ? 'answered' : 'writing';
    if (!isGood) window.alert(FAILED);
  }
}
