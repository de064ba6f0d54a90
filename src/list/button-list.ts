/** Lists whose buttons are posted with their row, and may open further pages. */
import type { CardItem } from '@/cards/card';
import type { CardRule } from '@/cards/card-rules';
import { textIn } from '@/cards/card-steps';
import { listScript, type MakeCards } from '@/cards/list-script';
import { followScript, requestRowButton } from '@/cards/row-buttons';
import type { Consent } from '@/shell/questions';
import type { ListPage } from './list-page';
import { openBelowRoot } from './page-command';

const follow = followScript(openBelowRoot);

/** `question` words what the user is asked; without it, the server does. */
export const postButton =
  (question?: (label: string) => string) =>
  (button: CardItem, consent?: Consent): Promise<void> => {
    const page = window.newApp as ListPage;
    const asked = question?.(textIn(button));
    return requestRowButton(page, button, { list: page.listview, consent, follow, question: asked });
  };

interface Buttons {
  question?: (label: string) => string;
}

/** Publishes the private script of such a list. */
export function buttonList(cards: readonly CardRule[] | MakeCards, { question }: Buttons = {}): void {
  listScript({ cards, hooks: { buttonRequest: postButton(question) } });
  app.OpenUrl = (address) => void openBelowRoot(address);
}
