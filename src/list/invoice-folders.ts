/** Cards that stand for a folder of invoices: they are edited and deleted in the list. */
import type { CardItem } from '@/cards/card';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame, opensPage } from '@/frame/reply-steps';
import { questionDialog } from '@/frame/second-confirmation';
import { postToService } from '@/own-pages/service';
import { clientHostUrl } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { ListPage } from './list-page';
import { pageCommand } from './page-command';

/** The folder whose deletion awaits the user's answer. */
export interface PendingFolder {
  item: CardItem;
  /** The place of its card. */
  index: number;
}

const addressOf = ({ editurl = '' }: CardItem) => editurl.split('?fromId=');

export async function editFolder(page: ListPage, item: CardItem): Promise<void> {
  if (isBusy()) return;
  const [path = '', fromId] = addressOf(item);
  const command = pageCommand(page, clientHostUrl() + path, { values: { fromId } });
  await runCommand(command, [nothingCame, opensPage]);
}

export function askToDeleteFolder(page: ListPage, item: CardItem, index: number): void {
  if (!item.deleteurl) return;
  page.delateDetailsItem = { item, index };
  page.$refs.deleteDialog?.creatDialog(questionDialog(t('您确定要删除吗？')));
}

interface Deletion {
  Code?: number | string;
  Msg?: string;
}

export async function deleteFolder(page: ListPage): Promise<void> {
  const { item, index } = page.delateDetailsItem;
  const card = page.list[index];
  const { url, envelope } = pageCommand(page, clientHostUrl() + (item.deleteurl ?? ''));
  const answer = await postToService<Deletion>(url, envelope).catch(() => undefined);
  if (Number(answer?.Code) !== 200) {
    if (answer?.Msg) ui.toast(answer.Msg);
    return;
  }
  // The invoices stand beside their folders.
  app.sendMessage('ListFolderDeleted', addressOf(item)[1]);
  // The list may have changed meanwhile.
  const place = card ? page.list.indexOf(card) : -1;
  if (place < 0) return;
  page.list.splice(place, 1);
  page.page = { ...page.page, recordcount: Math.max(0, Number(page.page.recordcount) - 1) };
}
