/** The lines of a form that scans: the server keeps them, and the form fetches them after each change. */
import { watch } from 'vue';
import { type BillValues, formValues } from '@/document/bill-values';
import { refreshEnvelope } from '@/document/lines-refresh';
import type { PageDocument } from '@/shell/page-document';
import type { RequestOptions } from '@/shell/requests';
import { currentWindow } from '@/shell/surface';
import { form } from './editor-script';
import { LinesBefore } from './lines-before';
import { postForDocument, unasked } from './scan-posts';
import { noteSent } from './server-lines';

export const postRefresh = (page: string | undefined, values: BillValues, options?: RequestOptions) =>
  postForDocument(window.getvirurl(page), refreshEnvelope(values), options);

/** The lines of the form as the server has them. The script of the form may adjust them. */
async function askForLines(values: BillValues): Promise<PageDocument> {
  const answer = await postRefresh(currentWindow()?.url, values, unasked);
  window.checkChangeNum?.(answer);
  return answer;
}

/** How lines are fetched. */
export interface Fetching {
  /** Other fields of the form may come anew with them. */
  renewsForm?: boolean;
  /** The row that was opened on a page of its own, where it may have been edited. */
  edited?: string;
  /** The lines can't be had, though they were asked for twice. */
  lost?(): void;
}

/** A toast has gone by then. */
export const LATER = 2500;

export class ScanLines {
  /** What the form held when the oldest request went out whose outcome it doesn't show yet. */
  private before: LinesBefore | undefined;
  /** The server has lines that the form couldn't fetch. */
  isBehind = false;

  /** Follows the lines of a form from its document on, which some forms have by now. */
  follow(page: PageRoot): void {
    watch(
      () => page.bill,
      () => noteSent(page),
      { immediate: true },
    );
  }

  /** Notes the lines as they are, before something goes out that may change them. */
  note(): LinesBefore {
    return (this.before ??= new LinesBefore());
  }

  /** What went out may not have reached the server, nor what it said of the lines. */
  doubt(): void {
    this.before?.doubt();
  }

  /** What went out has changed nothing. */
  forget(): void {
    this.before = undefined;
  }

  private settled(): void {
    this.before = undefined;
    this.isBehind = false;
  }

  /** What earlier posts have brought isn't taken for that of the next one. */
  async catchUp(): Promise<void> {
    if (this.isBehind) await this.hasMoreGoods();
  }

  /** Whether the server has more goods than the form had before the scan. Shows them. */
  async hasMoreGoods(): Promise<boolean> {
    const before = this.note();
    this.isBehind = true;
    const { body } = await askForLines(before.withoutSteps(formValues));
    this.settled();
    const groups = body?.callback?.newbill?.groups;
    if (!groups) return false;
    const growth = before.growth(groups, form().scannedList);
    before.update(groups, body.callback);
    return growth > 0;
  }

  /**
   * Shows the lines as the server has them now, with what the user has entered meanwhile. Gives false when a failure on
   * the way keeps them back: the server may have lines that aren't shown.
   */
  async fetch(
    valuesNow: () => BillValues,
    { renewsForm, edited, lost }: Fetching,
    isLast: boolean,
  ): Promise<boolean> {
    const before = this.note();
    try {
      const { body } = await askForLines(before.withoutSteps(valuesNow));
      const groups = body?.callback?.newbill?.groups;
      if (groups) before.update(groups, body.callback, { edited });
      if (groups && renewsForm) window.dealPageData(body.callback!);
      this.settled();
    } catch (failure) {
      this.isBehind = true;
      console.warn(failure);
      if (failure instanceof Error && !isLast) return false;
      lost?.();
    }
    return true;
  }
}
