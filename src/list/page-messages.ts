/** What other pages tell the list page. */
import { listHooks } from '@/cards/list-script';
import { fixedDecimals } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { serviceEnvelope } from '@/frame/plain-envelope';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import { readCall, tryLiteral } from '@/shell/literals';
import type { PageDocument } from '@/shell/page-document';
import { renewOn } from '@/shell/refresh';
import { takesFindings } from '@/shell/scanner';
import { currentWindow, windowDocument } from '@/shell/surface';
import { load } from './list-data';
import type { ListPage } from './list-page';
import { searchForCode, takeSearch } from './list-search';
import { quietPost } from './quiet-post';
import type { SearchAnswer } from './search-bar';

/** The page for keywords answers. */
export const listenForSearch = (page: ListPage) =>
  app.addMessageEvent<SearchAnswer>(page.searchEventName, (answer) => takeSearch(page, answer));

export function listenToPages(page: ListPage): void {
  app.addMessageEvent('pdplanNotAllow', () => ui.toast(t('不是已选仓库中的产品')));
  app.addMessageEvent<boolean>('pdplanIsAdd', (isThere) => tellAddition(page, isThere));

  listenForSearch(page);
  if (page.takesCodes) app.addMessageEvent<string>('scanSearch', (code) => void searchForCode(page, code));

  const refresh = onceInARow(
    () => void load(page, 1, page.repeatsQuery ? page.askedBy : page.startConditions()),
  );
  renewOn('onRefreshMessage', refresh);
  renewOn<{ recid?: string } | null>('SysRefreshOpenerPage', (target) => {
    if (page.refreshesForAll || !target?.recid || target.recid === currentWindow()?.id) refresh();
  });
  renewOn('onRefreshAllMessage', () => void renewDocument(page));
  app.addMessageEvent<PageDocument | null>('SysRefreshAddToContract', (answer) => {
    const text = answer?.body?.message?.text ?? '';
    if (page.selectProCb && isAddition(text)) app.sendMessage(page.selectProCb);
    void renewButtons(page);
  });
  app.addMessageEvent('refreshMoveListProducts', (lines) => {
    window.msgData = lines;
    showChosen(page);
  });
  app.addMessageEvent('mes', callPageFunction);
}

/** A page that closes after a save tells so in several messages, which arrive together. */
function onceInARow(act: () => void): () => void {
  let isDue = false;
  return () => {
    if (isDue) return;
    isDue = true;
    setTimeout(() => {
      isDue = false;
      act();
    });
  };
}

function tellAddition(page: ListPage, isThere: boolean): void {
  ui.toast(`${t(isThere ? '不可重复添加' : '加入盘点成功')}！`);
  if (!isThere) countAddition(page);
}

/** One more has been chosen. */
export function countAddition({ bottomBtns: { proInfo }, qvml }: ListPage): void {
  if (!proInfo) return;
  const count = Number(proInfo.nums) + 1;
  const { numberbit } = qvml.header;
  proInfo.nums = isEmpty(numberbit) ? count : fixedDecimals(count, Number(numberbit));
}

/** Whether a message says that something has been added. */
export function isAddition(text: string): boolean {
  const holds = (word: string) => text.includes(word) || text.toLowerCase().includes(t(word).toLowerCase());
  return holds('加入') && holds('成功');
}

/** Shows what the server has counted in the choice of products. */
function showChosen({ bottomBtns: { proInfo, btn } }: ListPage): void {
  const answer = parseJson<Chosen | Chosen[]>(window.msgDataJson);
  const chosen = Array.isArray(answer) ? answer[0] : answer;
  if (!chosen) return;
  if (proInfo && chosen.totalNum !== undefined) proInfo.nums = chosen.totalNum;
  if (btn && chosen.buttonTxt !== undefined) btn.caption = chosen.buttonTxt;
}

interface Chosen {
  totalNum?: number | string;
  buttonTxt?: string;
}

/** Hands the newest document of the list to the private script, for its buttons. */
export async function renewButtons({ qvml: { url = '' } }: ListPage): Promise<void> {
  if (!listHooks().dealButtons) return;
  const answer = await quietPost(url, window.getParams()).catch(() => undefined);
  if (answer) listHooks().dealButtons?.(answer);
}

async function renewDocument({ ownModel }: ListPage): Promise<void> {
  const url = windowDocument()?.url;
  if (!url?.includes('http')) return;
  const answer = await quietPost(url, serviceEnvelope(ownModel)).catch(() => undefined);
  const view = currentWindow();
  if (!answer || !view) return;
  // The answer doesn't say where it comes from.
  view.qvml = Object.assign(answer, { url });
  listHooks().dealButtons?.(answer);
}

/** The equipment server's script for the page: one call of a function of the private script, with a text. */
function callPageFunction(script: unknown): void {
  if (!takesFindings()) return;
  const call = readCall(String(script ?? ''));
  const [text, ...others] = call?.args ?? [];
  const argument = tryLiteral(text);
  if (typeof argument !== 'string' || others.length) return;
  if (call!.name === 'jumpUrl') window.jumpUrl?.(argument);
  if (call!.name === 'search') window.search?.(argument);
}
