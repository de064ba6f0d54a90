/**
 * The page with what belongs to another record, to read: the products of a project, the details of expenses, and what was
 * negotiated with a contact.
 */
import { markRaw } from 'vue';
import type { CardItem } from '@/cards/card';
import type { CardRule, Step } from '@/cards/card-rules';
import { button, captionedAtLeast, filledLine, hidden, linkByAction, title } from '@/cards/card-steps';
import { quantity } from '@/detail/product-cards';
import { comments } from '@/detail/replies';
import { recordMarkup } from '@/fields/server-markup';
import { nothingCame, opensPage } from '@/frame/reply-steps';
import { isBusy, runCommand } from '@/frame/commands';
import { load, loadAnew } from '@/list/list-data';
import { ListPage } from '@/list/list-page';
import { pageCommand } from '@/list/page-command';
import { plainQuery } from '@/list/report-query';
import { type SearchAnswer, searchEvent } from '@/list/search-bar';
import { t } from '@/shell/language';
import type { PageDocument } from '@/shell/page-document';
import { renewOn } from '@/shell/refresh';
import TalkCard from './TalkCard.vue';

const anyPictures: Step = ({ item }) => void (item.anyPictures = true);

/**
 * `talkRules` takes the first three entries by position, so adding or moving one here changes the
 * talks as well. The button stands before the title because an uncaptioned text with an address
 * would also meet the title's condition while the card has fewer than two headers.
 */
const recordRules: CardRule[] = [
  [{}, anyPictures],
  [{ when: ({ item }) => item.url && item.text && !item.caption }, button],
  [{ when: ({ item, card }) => !item.caption && item.text && card.headers.length < 2 }, title],
  [{}, filledLine],
];

/**
 * A missing text becomes an empty one first; otherwise `String` would make the word "undefined" of
 * it.
 */
const withAddresses: Step = ({ item }) => void (item.text = recordMarkup(String(item.text ?? '')));

/**
 * The content and the comments are recognised by the template in the layout, not by the value in
 * the row. The content needs its caption before the shared rules come, or it would meet the
 * condition for a title.
 */
const talkRules: CardRule[] = [
  [{}, linkByAction],
  [{ when: ({ field }) => field?.text === '{@intro}' }, captionedAtLeast('洽谈内容')],
  [{ when: ({ field }) => field?.text === '{@dp}' }, comments],
  [{}, withAddresses],
  [{ caption: '头像' }, hidden],
  ...recordRules.slice(0, 3),
  [{ caption: '数量' }, quantity],
  [{}, filledLine],
];

/**
 * A list without sorting, tabs or a filter form. `pageReady` decides between two looks, and the
 * requests differ from the usual ones in the name of the page number and in what goes along with
 * further pages.
 */
export class OlderRecords extends ListPage {
  queryProfile = { ...plainQuery, pageName: 'pageIndex' };

  get isSearch(): boolean {
    return false;
  }
  get isSort(): boolean {
    return false;
  }
  /**
   * Stays empty even if the report names several tabs.
   */
  get tabs(): ListPage['tabs'] {
    return [];
  }

  /**
   * A refresh loads page 1 with empty conditions, so a search word isn't sent although it stays in
   * `searchData`. A search stores its word first, because `loadAnew` takes it from there by way of
   * `getQueryCondition`.
   */
  listen(): void {
    renewOn('onRefreshMessage', () => void load(this, 1, {}));
    app.addMessageEvent<SearchAnswer>(searchEvent, ({ keywords = '' }) => {
      this.searchData.val = keywords;
      void loadAnew(this);
    });
  }

  pageReady(document: PageDocument): void {
    const { caption, title: name } = document.body.report ?? {};
    // The title counts when the caption is missing or empty. With neither, the page shows plain
    // records.
    const isTalk = ['洽谈进展', '最新跟进'].some((word) => (caption || name || '').includes(t(word)));
    this.cardRules = { listview: [], source: isTalk ? talkRules : recordRules };
    // `markRaw` keeps Vue from making the component itself reactive when it is stored on the page.
    this.cardView = isTalk ? markRaw(TalkCard) : undefined;
    this.hidesButtons = !isTalk;
    this.groupIndex = 0;
    super.pageReady(document);
    // Comes after `super.pageReady`, so the filtered tools are the ones that stay.
    this.topbar.tools = this.dealTools(this.report.tools ?? []);
  }

  /** There is no filter whose fields the server could name. */
  dealTools(tools: ListPage['topbar']['tools'] & object) {
    // A tool without a caption is kept.
    return tools.filter(({ caption }) => !caption?.includes(t('高级检索')));
  }

  startConditions(): Record<string, unknown> {
    return {};
  }
  getQueryCondition(): Record<string, unknown> {
    return { searchKey: this.searchData.val };
  }

  /** Further rows are asked for as the first ones were, with which the server has told how many there are. */
  async getListData(conditions?: Record<string, unknown>, number = 1): Promise<void> {
    // The page data are taken before the request, since the answer replaces them. If the first
    // answer told of 3 records and the second says 1, the copy put back below still says 3. It is
    // put back when the page now shown is the one that was asked for.
    const { page, shownBy } = this;
    await super.getListData(number > 1 ? shownBy : conditions, number);
    if (number > 1 && this.pageIndex === number) this.page = { ...page };
  }

  /**
   * A click on a row leads nowhere; `toOtherPage` opens the address of an item.
   */
  liClick(): void {}

  /**
   * Does nothing without an address or while another command runs, so a second tap can't open a
   * page twice.
   */
  async toOtherPage({ url }: CardItem): Promise<void> {
    if (url && !isBusy()) await runCommand(pageCommand(this, url), [nothingCame, opensPage]);
  }
}
