/** What follows from the answers to the commands at the foot of a list on which lines are ticked. */
import { opensPanel } from '@/frame/approver-panel';
import type { ReplyStep } from '@/frame/commands';
import { closes, nothingCame, opensPage, runsScript, tells } from '@/frame/reply-steps';
import { load } from '@/list/list-data';
import type { ListPage } from '@/list/list-page';
import { t } from '@/shell/language';
import type { PageDocument } from '@/shell/page-document';

/** The form fetches its lines anew. */
export const CHANGED = 'RefreshBillPageList';

interface TickedList extends ListPage {
  /** The ticked lines are gone. */
  dropTicked(): void;
  /** Tells other pages. */
  tell(what: 'deletion'): void;
}

/** Servers write the mark behind it in either width. */
function tellsOfDeletion(text = ''): boolean {
  const notice = text.replace(/[!！]$/, '');
  return ['删除成功', '已删除'].some((word) => [word, t(word)].includes(notice) || text === t(`${word}！`));
}

export const commandSteps = (page: TickedList): ReplyStep[] => [
  ({ refusal }) => {
    // To the shell, this notice doesn't read as a success.
    const { body } = (refusal ?? {}) as Partial<PageDocument>;
    if (!tellsOfDeletion(body?.message?.text)) return;
    page.tell('deletion');
    void load(page);
  },
  nothingCame,
  ({ script }) => void (script && app.sendMessage('onRefreshMessage')),
  runsScript,
  ({ message }) => void (message?.target === 'close' && app.sendMessage(CHANGED)),
  closes,
  ({ message }) => {
    if (message?.target !== 'self' || !tellsOfDeletion(message.text)) return;
    page.dropTicked();
    page.tell('deletion');
  },
  tells,
  opensPanel(page),
  opensPage,
];
