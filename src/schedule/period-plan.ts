/** The page on which the plan of a week, month or year is read: its groups, one below the other. */
import type { ListCard } from '@/cards/card';
import type { CardHost } from '@/cards/card-host';
import { statusClass } from '@/cards/status-tags';
import { titleHolds } from '@/document/titles';
import { isListViewGroup } from '@/detail/group-kinds';
import { openAddress, openMore } from '@/frame/server-links';
import { t } from '@/shell/language';
import type { Field, Group, ListView, PageDocument, ToolButton } from '@/shell/page-document';
import { planCards, planReplies } from './plan-cards';
import { periodLine } from './plan-dates';
import { PlanDetail } from './plan-detail';
import { planText } from './plan-text';

type PlanGroupKind = 'details' | 'replies' | 'list' | 'fields';

/**
 * The name is tested before the content: a group called 明细 counts as details even if it holds a
 * list view. Either caption or title may carry the word.
 */
export function planGroupKind(group: Group): PlanGroupKind {
  const isNamed = (word: string) => titleHolds(group.caption, word) || titleHolds(group.title, word);
  if (isNamed('明细')) return 'details';
  if (isNamed('洽谈进展')) return 'replies';
  return isListViewGroup(group) ? 'list' : 'fields';
}

/**
 * The view asks this class for cards and texts, and the work is done by the functions of
 * plan-cards and plan-text, which get the page itself.
 */
export class PeriodPlan extends PlanDetail implements CardHost {
  /** Which week, month or year it is. */
  dataBill = '';
  /** The list whose cards were made last. */
  listview?: ListView = undefined;
  /** Each group has cards of its own. */
  list: ListCard[] = [];
  /**
   * Tools run at once here, even when they carry a remark.
   */
  protected override asksFirst = false;

  override pageReady(document: PageDocument): void {
    super.pageReady(document);
    const { groups, caption = '' } = this.bill;
    // Reads the first field of the first group by place, not by name; if it is missing, an empty
    // text is passed on.
    this.dataBill = periodLine(caption, String(groups?.[0]?.fields[0]?.text ?? ''));
  }

  protected override isToRead(title: string): boolean {
    return title.includes(t('详情'));
  }

  /**
   * Not a mere reading: for a list view, planCards also stores the list in `listview`, which later
   * requests name.
   */
  dealProductMx(field?: Field, caption?: string) {
    return planCards(this, field, caption);
  }
  dealReplyMx(field?: Field) {
    return planReplies(this, field);
  }
  dealFieldText(field: Field): string {
    return planText(field);
  }
  testStatus(status: string): string {
    return statusClass(status);
  }

  /**
   * The address was put into sourceData when the card was made.
   */
  liClick({ sourceData }: ListCard) {
    return this.toOtherPage(sourceData);
  }
  async toOtherPage({ url, links }: Pick<Field, 'url' | 'links'>): Promise<void> {
    // An own url goes before the first link. With neither, nothing is opened.
    const address = url || links?.[0]?.url;
    if (address) await openAddress(window.getvirurl(address));
  }
  toMorePage(bar: ToolButton): Promise<void> {
    return openMore(bar);
  }
}
