/** Where a tap on a tool of the top bar leads. */
import { titleHolds } from '@/document/titles';
import type { CardKind } from '@/shell/business-card-scan';
import { t } from '@/shell/language';
import { openSubPage } from '@/shell/open-page';
import type { BillRecord } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { windowDocument } from '@/shell/surface';
import { ignoresSaves, whenComplete } from './commands';
import type { DialogOptions } from './message-dialog';
import { questionDialog } from './second-confirmation';
import type { Tool } from './tools';
import type { TopBar } from './top-bar';

interface Tap {
  bar: TopBar;
  tool: Tool;
  bill?: BillRecord;
  /** The title of the bill. */
  title: string;
}

/** Takes the tap, or leaves it to the next one. */
type Road = (tap: Tap) => boolean;

/** A function of the private script, while it is defined, takes all taps. */
const scripted =
  (name: 'doSaveCommit' | 'multiClick' | 'listTopbarBtnSave' | 'showSelectGongxu'): Road =>
  ({ tool }) => {
    if (!window[name]) return false;
    // The others may have parameters that aren't meant for the tool.
    if (name === 'listTopbarBtnSave') window[name](tool);
    else window[name]();
    return true;
  };

const leftToPage =
  (isPages: Road): Road =>
  (tap) => {
    const takes = isPages(tap);
    if (takes) tap.bar.emit('btnclick', tap.tool);
    return takes;
  };

/** The save button of a page on which one detail is edited; the private script takes the detail over. */
function finishesDetail({ title }: Tap): boolean {
  const { productfinish, newApp: page } = window;
  if (!productfinish) return false;
  if (title === t('入库确认')) {
    page?.commit?.();
    return true;
  }
  const holds = (word: string) => titleHolds(title, word);
  const isOther =
    title === t('预计划添加') ||
    (holds('详情') && !holds('编辑')) ||
    holds('审批执行') ||
    holds('出库申请') ||
    !holds('明细');
  if (isOther) return false;
  // The form gets the line as the server has completed it.
  if (!ignoresSaves())
    void whenComplete(() => maySave() && typeof productfinish === 'function' && productfinish());
  return true;
}

/** Scans a business card for the form that another tool opens. */
function scansCard({ bar, tool: { action, url = '' } }: Tap): boolean {
  const [, position, kind] = /__sys_doscan\(\s*(\d+)\s*,\s*(\d+)\s*\)/.exec(url) ?? [];
  if (action !== '_client' || position === undefined) return false;
  bar.__sys_doscan(Number(position), Number(kind) as CardKind);
  return true;
}

function openToolPage(path: string, extras: object): true {
  openSubPage(path, extras);
  return true;
}

function opensTracking({ tool: { action, url = '' } }: Tap): boolean {
  if (action !== '_board' || !url.includes('produce/pg-home')) return false;
  const query = new URLSearchParams(url.split('?')[1]);
  const contractid = query.get('contractid') ?? [...query.values()][0];
  return openToolPage('view/produce/pg-home', { data: { contractid } });
}

const PREVIEW = 'comm/TemplatePreview.ashx';

function opensPrinting({ tool, bill }: Tap): boolean {
  const { title, caption, openurl, cmdkey = '' } = tool;
  const isPreview = [tool.url, openurl].some((address) => address?.includes(PREVIEW));
  const isPrint = [title, caption].some((label) => label?.includes(t('远程打印')));
  if (!isPreview && !isPrint) return false;
  return openToolPage('view/subpage/pg-remote-print', {
    qvml: { header: {} },
    url: tool.url || openurl || `SYSN/view/${PREVIEW}?${cmdkey}`,
    title: title || caption || '',
    shareTitle: bill?.caption || bill?.ui?.title || '',
  });
}

/** The first that takes the tap ends it. */
const roads: Road[] = [
  scripted('doSaveCommit'),
  // While the rows of a list are being ticked, the tools wait.
  () => Boolean(window.isEditModelIng),
  scripted('multiClick'),
  leftToPage(({ bar: { tools, isPrivate } }) => {
    return isPrivate && tools.length === 1 && tools[0]!.dbname === 'documentApproval';
  }),
  scripted('listTopbarBtnSave'),
  finishesDetail,
  scripted('showSelectGongxu'),
  leftToPage(({ bar, tool: { cmdkey }, title }) => {
    const isOwn = title === t('设置库存预警显示策略');
    return bar.isPrivate || isOwn || cmdkey === 'bill.dodelete' || cmdkey === 'bill.doscan';
  }),
  scansCard,
  opensTracking,
  opensPrinting,
];

/** What the user is asked before the tool's command goes out. */
function questionFor({ tool, title }: Tap): DialogOptions | undefined {
  const isDeletion =
    (tool.title || tool.caption || '').includes(t('删除')) &&
    (tool.cmdkey?.includes('dodelete') || tool.ico?.includes('delete') || title.includes(t('盘点单详情')));
  if (!isDeletion) return tool.remark ? questionDialog(tool.remark) : undefined;
  const page = window.newApp;
  const pageTitle = page?.topbar?.topbarTitle;
  if (pageTitle === t('入库包装详情') || pageTitle === t('出库包装详情')) {
    return questionDialog(t('确定要删除吗？存在关联子级包装时将按照全部删除进行处理！'));
  }
  const { needCheck, title: question = '', content } = page?.deleteInfo ?? {};
  return needCheck ? { ...questionDialog(question), content } : questionDialog(t('您确定要删除该信息吗?'));
}

/** Ends when a command that the tap has sent has been dealt with. */
export async function tapTool(bar: TopBar, tool: Tool): Promise<void> {
  const bill = windowDocument()?.body?.bill;
  const tap: Tap = { bar, tool, bill, title: bill?.ui?.title ?? '' };
  if (roads.some((takes) => takes(tap))) return;
  const question = questionFor(tap);
  if (question) bar.askBefore(tool, question);
  else await bar.toolsClick(tool);
}
