/** The feedback screen of the settings, a page of the older shell: it shows the company's form for suggestions. */
import { withParameter } from '@/shell/addresses';
import { isCubrel } from './environment';
import { product, productPage } from './product';
import { fill, info, page, ui } from './surface';

/** The form takes the user's name up to a second query, which keeps it from being kept. */
function showForm(): void {
  const user = info.curr.config?.uniqueName ?? '';
  const frame = document.createElement('iframe');
  frame.title = '意见反馈';
  frame.src = `${withParameter(productPage(product.feedback), `uid=${user}`)}?t=${Date.now()}`;
  fill(page.$ID('page-content')!, frame);
}

export function openFeedbackScreen(): void {
  document.title = '系统设置';
  // The styles of this edition lie beside the page.
  if (isCubrel()) {
    document.head.append(
      Object.assign(document.createElement('link'), { rel: 'stylesheet', href: 'cubrel_common.css' }),
    );
  }
  const header = Object.assign(document.createElement('header'), { id: 'page-header', title: '意见反馈' });
  const back = Object.assign(document.createElement('button'), { type: 'button' });
  back.setAttribute('ico', 'back');
  back.setAttribute('aria-label', '返回');
  // The tap that follows a touch would reach the page below.
  back.addEventListener('touchstart', (event) => {
    event.preventDefault();
    ui.close();
  });
  back.addEventListener('click', () => ui.close());
  header.append(back);
  const content = Object.assign(document.createElement('main'), { id: 'page-content' });
  document.getElementById('app')!.append(header, content);
  page.onPageLoad = showForm;
}
