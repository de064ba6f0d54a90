/** The page on which a notice of the company is read. */
import type { Dialog } from '@/frame/message-dialog';
import { questionDialog } from '@/frame/second-confirmation';
import type { TopBarRecord } from '@/frame/top-bar';
import { postToService, readService } from '@/own-pages/service';
import { openServerPage } from '@/shell/server-pages';
import { t } from '@/shell/language';
import { latest } from '@/shell/latest';
import { holdToEnd } from '@/shell/leaving';
import type { BillRecord, PageDocument, ToolButton } from '@/shell/page-document';
import { expectClose, renewOn } from '@/shell/refresh';
import { changeStatusBar } from '@/shell/rich-content';
import { currentWindow, windowDocument } from '@/shell/surface';
import { belowHost, DELETION, noticeEnvelope } from './notice';
import { fetchVisiblePeople, type Person, type ReadersSheetMethods, showReaders } from './people';

const blank = { title: '', author: '', time: '', content: '', shareCount: '', readCount: '' };

/** What the page shows. The document has it in these places. */
function readNotice({ groups = [] }: BillRecord): typeof blank {
  const text = (group: number, place: number) => String(groups[group]?.fields[place]?.text ?? '');
  return {
    title: text(0, 0),
    author: text(0, 2),
    time: text(0, 3),
    content: text(1, 0),
    shareCount: text(1, 2) === t('公开') ? '' : text(1, 4),
    readCount: text(1, 5),
  };
}

/** Portraits lie in the folder of the older pages, whose name may stand there in capitals. */
const portrait = ({ HeadPortrait }: Person) => `sysa${(HeadPortrait ?? '').replace(/SYSA/g, '')}`;

const renewing = latest();

export class NoticeDetail {
  topbar: TopBarRecord = { topbarTitle: '', tools: [], privateBtnEvent: true };
  notice = blank;
  visiblePeople = { isShown: false, people: [] as Person[] };
  readers?: ReadersSheetMethods;
  dialog?: Dialog;
  private url = '';
  private ord: unknown = '';
  private deleteUrl = '';

  onPageLoad(): void {
    renewOn('onRefreshMessage', () => void this.reload().catch(console.warn));
    const { url = '', body } = windowDocument() ?? {};
    const bill = body?.bill;
    if (!bill) return;
    this.url = url;
    this.ord = bill.value;
    Object.assign(this.topbar, { topbarTitle: bill.caption ?? '', tools: bill.tools ?? [] });
    document.title = bill.caption ?? '';
    this.loadDetailData(bill);
  }

  private loadDetailData(bill: BillRecord): void {
    this.notice = readNotice(bill);
    this.deleteUrl = bill.tools?.[1]?.url ?? '';
  }

  private reload(): Promise<void> {
    return renewing(
      readService<PageDocument>(this.url, noticeEnvelope(), { unguarded: true }),
      ({ body }) => {
        if (body?.bill) this.loadDetailData(body.bill);
      },
    );
  }

  // The tools

  async topBarClick({ caption, url = '' }: ToolButton): Promise<void> {
    if (caption === t('修改')) return openServerPage(belowHost(url), noticeEnvelope());
    // Where there is only one, it is the one that deletes.
    this.deleteUrl ||= url;
    this.dialog?.creatDialog(questionDialog(`${t(DELETION)}?`));
    return undefined;
  }

  async sure(): Promise<void> {
    // The user has been told of a failure by then, and the notice stands.
    const question = postToService(belowHost(this.deleteUrl), noticeEnvelope());
    const answer = await holdToEnd(question).catch(console.warn);
    if (!answer) return;
    expectClose();
    app.sendMessage('onRefreshMessage', { msg: t('删除成功') });
    currentWindow()?.close();
  }

  // Those who may read it, and those who have

  async shareClick(): Promise<void> {
    const people = await fetchVisiblePeople('notice', this.ord).catch(console.warn);
    if (!people) return;
    changeStatusBar(0);
    this.visiblePeople = {
      isShown: true,
      people: people.map((person) => ({ ...person, HeadPortrait: portrait(person) })),
    };
  }
  hideVisible(): void {
    changeStatusBar(1);
    this.visiblePeople.isShown = false;
  }

  async readClick(): Promise<void> {
    await showReaders(this.readers, 'notice', this.ord, t('公告查看')).catch(console.warn);
  }
}
