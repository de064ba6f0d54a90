/** Buttons of lists that are posted with their row. */
import type { CardItem } from '@/cards/card';
import { followScript, requestRowButton } from '@/cards/row-buttons';
import type { ListPage } from '@/list/list-page';
import { openBelowRoot } from '@/list/page-command';
import type { Consent } from '@/shell/questions';

const follow = followScript(openBelowRoot);

/**
 * The page is looked up when the button is posted, not when this module loads, so the list that
 * goes along is that of the page then open.
 */
export function postButton(button: CardItem, consent?: Consent): Promise<void> {
  const page = window.newApp as ListPage;
  return requestRowButton(page, button, { list: page.listview, consent, follow });
}
