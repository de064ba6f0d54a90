/** The private script of a list: how its rows become cards, and what else it adds to the page that shows them. */
import type { ListView, PageDocument } from '@/shell/page-document';
import { type PrivateScript, privateScript } from '@/shell/private-script';
import type { CardHost } from './card-host';
import type { CardRule } from './card-rules';
import { rowCards } from './row-cards';

/** Rows come in a list view; those of older lists in a page document. */
export type ListAnswer = ListView | PageDocument;

/** Makes the cards of an answer, which holds all rows so far. */
export type MakeCards<Page extends CardHost = CardHost> = (
  answer: ListAnswer,
  page: Page,
) => void | Promise<void>;

/** What the button of a card does in the page, given the rows it stands for. */
export type RowAction = (list: ListView, row: number) => void;

declare global {
  interface ListHooks {
    /** Makes the cards. */
    dealPageData?: MakeCards;
  }
}

/** The functions of the private script, as lists know them. */
export const listHooks = () => window as unknown as ListHooks;

const rowActions = new Map<string, RowAction>();
export const rowAction = (name: string) => rowActions.get(name);

export interface ListScript<Page extends CardHost> extends PrivateScript<ListHooks> {
  /** The rules by which cards are made, or a function that makes them. */
  cards?: readonly CardRule[] | MakeCards<Page>;
  rowActions?: Record<string, RowAction>;
}

/** Makes cards by rules. Without rows the cards stay as they are. */
export const cardsBy =
  (rules: readonly CardRule[]): MakeCards =>
  (answer, page) => {
    const table = 'body' in answer ? answer.body.source?.table : answer;
    if (!table?.rows) return;
    page.page = table.page ?? page.page;
    page.list = rowCards(table, table.rows, rules, page);
  };

/** Publishes the private script of a list. */
export function listScript<Page extends CardHost>(script: ListScript<Page>): void {
  const { cards, rowActions: actions = {}, ...others } = script;
  privateScript(others);
  if (cards) listHooks().dealPageData = typeof cards === 'function' ? (cards as MakeCards) : cardsBy(cards);
  for (const name of Object.keys(actions)) rowActions.set(name, actions[name]!);
}
