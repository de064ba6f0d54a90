/** What the server says against single rows stands below their fields, until it says something else. */
import { type DetailList, listNamed, listsOf } from '@/document/detail-list';
import type { ShowVerifyInfo } from '@/shell/dialogs';
import { form } from './editor-script';

declare global {
  interface PageRoot {
    /** The last answer to a confirmation that said what is wrong with single rows. */
    lastCellsVerifyInfo?: string;
  }
}

/** Commands for server scripts. */
export function rowTexts(): Record<string, ShowVerifyInfo> {
  /** The answer whose texts stand on the cards. */
  let shown = '';
  const show: ShowVerifyInfo = (list, places, column, given) => {
    const text = given ?? '';
    // The page over the camera has no cards.
    if (!window.newApp) return ui.toast(text);
    const { lastCellsVerifyInfo = '' } = window.newApp;
    if (shown !== lastCellsVerifyInfo) listsOf(form()).forEach(clearTexts);
    shown = lastCellsVerifyInfo;
    if (!listNamed(form(), list).cards.length) return ui.toast(text);
    // A row without a text of its own keeps what it has.
    const texts = text.split('|@@|');
    const rows = String(places).split(',').slice(0, texts.length);
    const told = texts.slice(0, rows.length).join('|@@|');
    return window.ListView.SVR_ShowCellsVerifyInfo(list, rows.join(), column, told);
  };
  return { 'ListView.SVR_ShowCellsVerifyInfo': show, 'ListView.SVR_ShowCellsVerifyInfoAndScroll': show };
}

function clearTexts({ cards }: DetailList): void {
  for (const { details, infos } of cards) {
    for (const cell of [...details, infos.pNum].filter(({ hint }) => hint)) {
      cell.hint = '';
      if (cell.eventMsgName) app.sendMessage(cell.eventMsgName, '');
    }
  }
}
