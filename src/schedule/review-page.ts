/** Pages on which plans are reviewed: a sheet in which the review is written, or taken from a template. */
import { postToService, readService } from '@/own-pages/service';
import { t } from '@/shell/language';
import { holdPage } from '@/shell/leaving';
import { stored } from '@/shell/native';
import { latest } from '@/shell/latest';
import type { BillRecord, Field, FieldOption, PageDocument, ToolButton } from '@/shell/page-document';

export abstract class ReviewPage {
  /** The sheet is open. */
  isDp = false;
  /** What was tapped to open it: its address names the plan. */
  delObj: ToolButton = {};
  /** The form that the review is posted with, once it has come. */
  btnpageobj: BillRecord = {};
  dpmsg = '';
  /** What is wrong with the text. */
  suffix = '';
  /** The template that was taken. */
  cur: number | undefined = undefined;
  private ask = latest();
  private opened = 0;

  /** The field that holds the review. */
  protected get reviewField(): Field | undefined {
    return this.btnpageobj.groups?.[0]?.fields[0];
  }
  get reviewTemplates(): FieldOption[] {
    return this.reviewField?.source?.options ?? [];
  }

  /** Where the review goes, below the host URL. */
  protected abstract get reviewAddress(): string;
  /** Whether the answer says that the review is there. */
  protected abstract isReviewSaved(answer: PageDocument): boolean;
  /** "保存" without a form to post. */
  protected reviewIsMissing(): void {}
  /** The answer doesn't say so. */
  protected reviewIsRefused(): void {}

  /** Opens the sheet. Its form comes while the user writes. */
  async btnDialog(button: ToolButton): Promise<void> {
    // What the sheet holds of another plan may not go out for this one.
    if (button.url !== this.delObj.url) this.btnpageobj = {};
    this.delObj = button;
    this.isDp = true;
    this.opened += 1;
    const form = readService<PageDocument>(...this.reviewRequest(button.url, []));
    // The user has been told of a failure by then.
    await this.ask(form, ({ body }) => void (this.btnpageobj = body?.bill ?? {})).catch(console.warn);
  }

  private reviewRequest(path = '', datas: object[]) {
    const body = { datas, model: 'bill', action: 'init', session: stored('session') };
    // The user may turn to another plan at once.
    return [`${info.hosturl}/${path}`, body, { unguarded: true }] as const;
  }

  curopitons({ n }: FieldOption, place: number): void {
    this.cur = place;
    this.dpmsg = n;
  }

  closeCondition(): void {
    this.isDp = false;
    this.reset();
  }
  reset(): void {
    this.dpmsg = this.suffix = '';
    this.cur = undefined;
  }

  /** The sheet closes at once. When the review can't be saved, it is there again with what was written. */
  async saveReview(): Promise<void> {
    const { dpmsg, cur, reviewField, opened } = this;
    if (!dpmsg) {
      this.suffix = t('内容不能为空');
      return;
    }
    if (!reviewField) return this.reviewIsMissing();
    const review = this.reviewRequest(this.reviewAddress, [{ id: reviewField.id, val: dpmsg }]);
    const save = postToService<PageDocument>(...review).then((answer) => {
      if (this.isReviewSaved(answer)) return app.sendMessage('onRefreshMessage');
      this.reviewIsRefused();
      throw answer;
    });
    this.closeCondition();
    // The user has been told of a failure by then.
    await holdPage(save).catch(() => {
      if (opened === this.opened) Object.assign(this, { isDp: true, dpmsg, cur });
    });
  }
}
