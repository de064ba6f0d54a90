/** What lies over the pages with posts: who has read one, who may see it, and the box for a reply. */
import { t } from '@/shell/language';
import { changeStatusBar } from '@/shell/rich-content';
import { fetchVisiblePeople, type Person, type ReadersSheetMethods, showReaders } from './people';
import type { ReplyBoxMethods } from './reply-box';

export class PostSheets {
  replyBox?: ReplyBoxMethods;
  readers?: ReadersSheetMethods;
  isShown = false;
  /** Those who may see a post that isn't there for all. */
  visiblePeople: Person[] = [];

  /** On some pages, the status bar keeps its colour over those who may see a post. */
  constructor(private readonly dimsBar: boolean) {}

  async showReaders(ord: unknown): Promise<void> {
    await showReaders(this.readers, 'interaction', ord, t('互动查看')).catch(console.warn);
  }

  async showVisible(ord: unknown): Promise<void> {
    const people = await fetchVisiblePeople('interaction', ord).catch(console.warn);
    if (!people) return;
    if (this.dimsBar) changeStatusBar(0);
    this.visiblePeople = people;
    this.isShown = true;
  }
  hideVisible(): void {
    if (this.dimsBar) changeStatusBar(1);
    this.isShown = false;
  }

  openReply(ord: string, hint: string): void {
    if (!this.replyBox) return;
    this.replyBox.holderText = hint;
    this.replyBox.showComment(ord);
  }
}
