/** A tap on a card: it opens the row's document, or answers the page that the list is there for. */
import { cardCell, type ListCard } from '@/cards/card';
import { listHooks } from '@/cards/list-script';
import { isBusy, runCommand } from '@/frame/commands';
import { answerOpener, closeWith } from '@/frame/picker-answer';
import { nothingCame, opensPage, tells } from '@/frame/reply-steps';
import { t } from '@/shell/language';
import { callService } from '@/shell/native';
import type { ListPage } from './list-page';
import { pageCommand } from './page-command';
import { linkProject } from './project-link';

/**
 * The first test that fits ends the tap, so their order matters: while cards are being ticked, a
 * tap neither answers a page nor opens a document.
 */
export function tapCard(page: ListPage, card: ListCard): Promise<void> | void {
  if (page.showListItemCheck || page.isMultiSelect) return page.checkClick(card);
  // The two parameters are matched as one piece of text, so they count only side by side and in
  // this order; a page without a url goes on to the next test.
  if (page.qvml.url?.includes('&fromPage=native&attendance=report')) return answerHost(card);
  if (page.model === 'callback') {
    if (page.send2server) return linkProject(page, card);
    card.cbModel = 'listCb';
  }
  // A 'callback' card gets here only without send2server, and already carries cbModel 'listCb'; a
  // 'selectBjCb' card is handed over without that mark.
  if (page.model === 'callback' || page.model === 'selectBjCb') return answerOpener(page.cbName, card);
  return openCard(page, card);
}

/** The report of a visit, a native screen, waits for a customer. */
function answerHost(card: ListCard): void {
  const customer = { ord: cardCell(card, 'ord'), name: cardCell(card, 'name') };
  closeWith(() => callService('ServiceManager', 'customBack', [customer]));
}

async function openCard(page: ListPage, card: ListCard): Promise<void> {
  const { url, hasPower } = card.sourceData;
  // Turned into text because includes compares strictly: 0 and '0' both match a refusal '0'.
  if (page.refusals.includes(String(hasPower))) {
    // Only the toast depends on this; a refused card stays shut either way.
    const isSilent =
      listHooks().dealPageData1 &&
      (String(cardCell(card, 'Fromtype')) === '99' || String(cardCell(card, 'ptype')) === '1');
    if (!isSilent) ui.toast(t('无详情查看权限'));
  } else if (url && !isBusy()) {
    // Reached only with an address and no command running, so a second tap meanwhile is dropped,
    // not queued.
    const address = window.getvirurl(url, page.rowBase);
    await runCommand(pageCommand(page, address), [nothingCame, tells, opensPage]);
  }
}
