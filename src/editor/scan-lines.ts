/** The lines of a form that scans: the server keeps them, and the form fetches them after each change. */
import { watch } from 'vue';
import { type BillValues, formValues } from '@/document/bill-values';
import { refreshEnvelope } from '@/document/lines-refresh';
import { takeMissedLines } from '@/document/seen-choices';
import type { CallbackRecord, PageDocument } from '@/shell/page-document';
import { countLogOuts, type RequestOptions } from '@/shell/requests';
import { currentWindow } from '@/shell/surface';
import { form } from './editor-script';
import { LinesBefore } from './lines-before';
import { postForRows } from './row-adding';
import { postForDocument, unasked } from './scan-posts';
import { type Brought, noteSent } from './server-lines';

export const postRefresh = (page: string | undefined, values: BillValues, options?: RequestOptions) =>
  postForDocument(window.getvirurl(page), refreshEnvelope(values), options);

/** The lines of the form as the server has them. The script of the form may adjust them. */
async function askForLines(values: BillValues): Promise<PageDocument> {
  const answer = await postForRows(window.getvirurl(currentWindow()?.url), refreshEnvelope(values), unasked);
  window.checkChangeNum?.(answer);
  return answer;
}

/** How lines are fetched. */
export interface Fetching extends Brought {
  /** Other fields of the form may come anew with them. */
  renewsForm?: boolean;
  /** The lines can't be had, though they were asked for twice. Without this, saving the form asks once more. */
  lost?(): void;
}

export class ScanLines {
  /** What the form held when the oldest request went out whose outcome it doesn't show yet. */
  private before: LinesBefore | undefined;
  /** How often the form has failed to fetch lines that the server has. */
  misses = 0;

  constructor(
    /** Called when the form shows all lines that the server has. */
    private readonly whenThere?: () => void,
  ) {}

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

  /** The user does without the lines that can't be had. */
  doWithout(): void {
    this.forget();
    this.misses = 0;
  }

  /** What earlier posts have brought isn't taken for that of the next one. */
  async catchUp(): Promise<void> {
    if (this.misses) await this.hasMoreGoods();
  }

  /** Whether the server has more goods than the form had before the scan. Shows them. */
  async hasMoreGoods(): Promise<boolean> {
    const { before, callback } = await this.ask(formValues);
    const groups = callback?.newbill?.groups;
    const growth = groups ? before.growth(groups, form().scannedList) : 0;
    this.show(before, callback);
    return growth > 0;
  }

  /** Shows the lines as the server has them now, with what the user has entered meanwhile. */
  async fetch(valuesNow: () => BillValues, { renewsForm, ...brought }: Fetching): Promise<void> {
    const { before, callback } = await this.ask(valuesNow);
    this.show(before, callback, brought);
    if (renewsForm && callback?.newbill?.groups) window.dealPageData(callback);
  }

  private async ask(valuesNow: () => BillValues) {
    const before = this.note();
    const logOuts = countLogOuts();
    try {
      const { body } = await askForLines(before.withoutSteps(valuesNow));
      return { before, callback: body?.callback };
    } catch (failure) {
      // Who has to log in again needn't read of it twice.
      this.misses += logOuts === countLogOuts() ? 1 : 2;
      throw failure;
    }
  }

  private show(before: LinesBefore, callback?: CallbackRecord, brought?: Brought): void {
    const groups = callback?.newbill?.groups;
    const update = () => groups && before.update(groups, callback, brought);
    const { misses } = this;
    this.before = undefined;
    this.misses = 0;
    // By the second time, the user has seen the form without them for a while.
    if (misses > 1) takeMissedLines(update);
    else update();
    if (groups) this.whenThere?.();
  }
}
