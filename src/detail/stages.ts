/** The stages of a project: a tap opens one, or starts it when the user agrees. */
import { isBusy } from '@/frame/commands';
import { questionDialog } from '@/frame/second-confirmation';
import { openAnswer } from '@/frame/server-links';
import { t } from '@/shell/language';
import { stored } from '@/shell/native';
import { openWritten } from '@/shell/written-links';
import type { DetailPage } from './detail-page';

export async function tapStage(page: DetailPage, url = '', title = ''): Promise<void> {
  if (!url) return undefined;
  if (!title.includes(t('启动')))
    return void (await openWritten(url, () => page.toHandleStageExecution(url)));
  page.stageStartUrl = url;
  page.$refs.dialog?.creatDialog(questionDialog(t('确定启动此工作？')));
  return undefined;
}

/** These pages read an envelope of their own, with the whole host URL. */
export async function openStage(page: DetailPage, url: string): Promise<void> {
  page.stageStartUrl = '';
  if (isBusy()) return;
  const datas = [
    { id: 'ClientHostUrl', val: info.hosturl },
    { id: '__RealDomJSON', val: '' },
  ];
  const envelope = JSON.stringify({ model: 'report', action: 'init', datas, session: stored('session') });
  await openAnswer({ url: `${info.hosturl}/${url}`, envelope, button: {} });
}
