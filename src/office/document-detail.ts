/** The page on which a document of the company is read: what it is, its files, and how its approval goes. */
import { cellContent } from '@/document/cells';
import { useListDialog } from '@/frame/list-dialog';
import { previewWritten } from '@/frame/previews';
import type { ApprovalStep } from '@/frame/StepBar.vue';
import type { Tool } from '@/frame/tools';
import type { TopBarRecord } from '@/frame/top-bar';
import { readService, refuseAnswer } from '@/own-pages/service';
import { openServerPage } from '@/shell/server-pages';
import { serverOrigin, storedHostUrl } from '@/shell/addresses';
import { pageLanguage, t } from '@/shell/language';
import { latest } from '@/shell/latest';
import type { Field, Group, ListView, PageDocument, ToolButton } from '@/shell/page-document';
import { renewOn } from '@/shell/refresh';
import { currentWindow, windowDocument } from '@/shell/surface';
import { stampOf, stampPicture } from './approval-stamps';
import { documentEnvelope } from './document-envelope';

/** Names that go on for longer are shown in a dialog. */
const SHORT = 40;

/** How many stamps there are for documents. Those behind them are for requests. */
const STAMPS = 6;

const isNothing = (text: string) => text.includes(t('没有信息'));
/** What a group with a single field holds. */
const given = (group?: Group) => String(group?.fields[0]?.defvalue ?? '');
const textOf = (value: unknown) => String(cellContent(value).text ?? '');

const [PASSED, REFUSED, WAITING] = [1, 0, 4];
function resultType(result: string): number {
  const word = window.loadChineseWord(result);
  const holds = (...parts: string[]) => parts.some((part) => word.includes(part));
  if (holds('未通过')) return REFUSED;
  if (holds('通过', '归档')) return PASSED;
  return holds('拒绝', '否决') ? REFUSED : WAITING;
}

function stepsIn({ headers, rows }: ListView): ApprovalStep[] {
  const signature = headers.findIndex(({ dbname }) => dbname === 'signid');
  return (rows ?? []).map((row, place) => {
    const [, handleUser, handleTime, handleResult = '', handleOpinion] = row.map(textOf);
    const sign = textOf(row[signature]);
    return {
      id: place + 1,
      handleUser,
      handleTime,
      handleResult,
      handleOpinion,
      sign: sign && `${storedHostUrl()}/${sign}`,
      type: resultType(handleResult),
    };
  });
}

export class DocumentDetail {
  topbar: TopBarRecord = { topbarTitle: '', tools: [], privateBtnEvent: true };
  wTitle = '';
  wNo = '';
  wType = '';
  wLevel = '';
  wLimitTime = '';
  /** The stamp of the approval; 0 for none. */
  wState = 0;
  wAddUser = '';
  wAddTime = '';
  wShareUser = '';
  /** As markup, with a paragraph for each. */
  wFiles = '';
  docApprovalRecode = '';
  recodeList: ApprovalStep[] = [];
  /** The dialog with the names of all who may read it. */
  readonly names = useListDialog((text) => text.split(' ').filter(Boolean));
  private readonly ask = latest();

  onPageLoad(): void {
    renewOn('onRefreshMessage', () => this.getDetails());
    const document = windowDocument();
    if (document) this.init(document);
  }

  init({ body: { bill = {} } }: PageDocument): void {
    const { ui, cmdbuttons, groups = [] } = bill;
    const [base, share, files, approval] = groups as (Group | undefined)[];
    const value = (place: number) => textOf(base?.fields[place]?.value);

    this.topbar = { topbarTitle: ui?.title, tools: this.dealTools(cmdbuttons ?? []), privateBtnEvent: true };
    document.title = ui?.title ?? '';
    const [wTitle, wNo, wType, wLevel, wLimitTime, , state] = [0, 1, 2, 3, 4, 5, 6].map(value);
    Object.assign(this, { wTitle, wNo, wType, wLevel, wLimitTime, wAddUser: value(10), wAddTime: value(11) });
    const stamp = stampOf(state!);
    if (stamp && stamp <= STAMPS) this.wState = stamp;

    this.wShareUser = isNothing(given(share)) ? '' : given(share);
    const words = given(files).replace(/<[^>]*>/g, '');
    this.wFiles = isNothing(words) ? words : given(files);
    this.docApprovalRecode = approval?.title ?? '';
    const { listview }: Field = approval?.fields[0] ?? {};
    this.recodeList = listview ? stepsIn(listview) : [];
  }

  get hasFiles(): boolean {
    return Boolean(this.wFiles) && !isNothing(this.wFiles);
  }

  imgReflect(state: number): string {
    return stampPicture(state, pageLanguage());
  }

  /** The document may have been changed, approved or shared on another page. */
  async getDetails(): Promise<void> {
    const view = currentWindow();
    if (!view?.url) return;
    const question = readService<PageDocument>(view.url, documentEnvelope(), { unguarded: true });
    // The user has been told of a failure by then, and what is there stays.
    await this.ask(question, (answer) => {
      if (!answer.body?.bill) refuseAnswer(answer);
      view.qvml = answer;
      this.init(answer);
    }).catch(console.warn);
  }

  // The server's commands

  dealTools(tools: Tool[]): Tool[] {
    // Here, an address is all that a command has.
    return tools.filter(({ visible }) => visible !== false).map((tool) => ({ action: '_page', ...tool }));
  }
  topBarClick({ url }: ToolButton): Promise<void> {
    return openServerPage(window.getvirurl(url), documentEnvelope());
  }

  // Those who may read it

  get hasMoreUsers(): boolean {
    return this.wShareUser.length > SHORT;
  }
  showMoreShareUser(): void {
    if (this.hasMoreUsers) this.names.creatDialog({ content: this.wShareUser });
  }
}

// The files

/** Has the links to files carry whole addresses, which the host opens and the web view doesn't follow. */
export function prepareFiles(element: Element): void {
  for (const link of element.querySelectorAll('a')) {
    const { link: address = '' } = link.dataset;
    if (!address.startsWith('/') && !address.includes('http')) continue;
    link.title ||= link.textContent;
    link.setAttribute('url', address.startsWith('/') ? `${serverOrigin()}/${address}` : address);
    delete link.dataset.link;
  }
}

export function tapFile({ target }: Event): void {
  const link = target as HTMLElement;
  const address = link.getAttribute('url') ?? '';
  if (link.tagName === 'A' && address.includes('http')) previewWritten(address, link.title);
}
