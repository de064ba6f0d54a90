/** What the pages have in common on which a plan is read: its commands, its review, and how they are renewed. */
import { isSet } from '@/document/values';
import { titleOf } from '@/document/titles';
import { groupTitle } from '@/detail/group-kinds';
import { isPeriodEnd, problemOf } from '@/fields/entry-problem';
import { recordMarkup } from '@/fields/server-markup';
import { holdTaps, isBusy, runCommand } from '@/frame/commands';
import type { Dialog } from '@/frame/message-dialog';
import type { Tool } from '@/frame/tools';
import { postWithoutAsking } from '@/shell/consent';
import { agrees } from '@/shell/dialogs';
import { t } from '@/shell/language';
import { inOrder } from '@/shell/latest';
import { holdToEnd } from '@/shell/leaving';
import { stored } from '@/shell/native';
import type { BillRecord, PageDocument } from '@/shell/page-document';
import { renewOn } from '@/shell/refresh';
import { windowDocument } from '@/shell/surface';
import { planCommand, planReplySteps } from './plan-commands';
import { ReviewPage } from './review-page';

const SAVED = 200;

export abstract class PlanDetail extends ReviewPage {
  /** What is shown. The page's own document stays the one that it was opened with: commands go by that. */
  qvml = {} as PageDocument;
  bill: BillRecord = {};
  /** "listview" for a document of the current server interface, "source" for one of the older. */
  pageType = '';
  topbar = { topbarTitle: '', tools: [] as Tool[] };
  btnDialogtitle = '';
  dialog?: Dialog;
  private renewing = inOrder();

  onPageLoad(): void {
    for (const message of ['onRefreshMessage', 'refreshPlan']) renewOn(message, () => this.renewData());
    const document = windowDocument();
    if (document) this.pageReady(document);
  }

  pageReady(document: PageDocument): void {
    const bill = document.body.bill ?? {};
    this.qvml = document;
    this.bill = bill;
    this.pageType = document.header.version === 'net' ? 'listview' : 'source';
    this.topbar = { topbarTitle: titleOf(bill), tools: bill.tools ?? bill.cmdbuttons ?? [] };
    window.document.title = this.topbar.topbarTitle;
    for (const group of bill.groups ?? []) group.caption = groupTitle(group);
  }

  /** Asks for the plan anew. Until it is there, nothing can be done with the old one. */
  async renewData(): Promise<void> {
    this.topbar.tools = [];
    const answer = postWithoutAsking(
      windowDocument()?.url ?? '',
      { datas: [], model: 'home', session: stored('session') },
      { unguarded: true },
    );
    const show = (document?: PageDocument) => document?.body?.bill && this.pageReady(document);
    // The user has been told of a failure by then.
    await this.renewing(answer, show, '').catch(console.warn);
  }

  /** Markup of the server with whole addresses. */
  dealHtmlValueFromServer(text?: string | number | null): string {
    return recordMarkup(String(text ?? ''));
  }

  // Commands

  /** Whether what a tool says is asked before its command goes out. */
  protected asksFirst = true;

  /** A page to read posts nothing of its bill. */
  protected isToRead(title: string): boolean {
    return title.toLowerCase().includes(t('详情').toLowerCase());
  }

  async btnClick(tool: Tool): Promise<void> {
    const { remark, caption = '' } = tool;
    if (isBusy()) return;
    if (this.asksFirst && remark && !(await holdTaps(() => agrees(remark)))) return;
    if (caption !== t('修改') && caption !== t('删除')) {
      this.btnDialogtitle = caption;
      await this.btnDialog(tool);
    } else if (this.commitBillVeriffields()) {
      const title = windowDocument()?.body.bill?.caption ?? '';
      const done = runCommand(planCommand(tool, this.isToRead(title)), planReplySteps);
      await (caption === t('删除') ? holdToEnd(done) : done);
    }
  }

  /** Whether the base data are complete. What stands behind the last day isn't asked for. */
  commitBillVeriffields(): boolean {
    const { model, bill } = windowDocument()?.body ?? {};
    const fields = (model === 'bill' && bill?.groups?.[0]?.fields) || [];
    let areDatesCompared = false;
    for (const field of fields.filter(({ notnull }) => isSet(notnull))) {
      if (areDatesCompared && field.uitype === 'datebox') return true;
      const problem = problemOf(field, fields);
      if (problem) ui.toast(problem);
      if (problem) return false;
      areDatesCompared ||= field.uitype === 'datebox' && isPeriodEnd(field);
    }
    return true;
  }

  // The review

  protected override get reviewAddress(): string {
    return this.btnpageobj.tools?.[0]?.url ?? '';
  }
  protected override isReviewSaved({ body }: PageDocument): boolean {
    return Number(body?.message?.wait) === SAVED;
  }
  protected override reviewIsMissing(): void {
    this.reviewIsRefused();
  }
  protected override reviewIsRefused(): void {
    this.dialog?.creatDialog({ content: t('保存失败') });
  }
  confirmbtn(): Promise<void> {
    return this.saveReview();
  }
}
