/** The form of a work assignment, and the page on which it is read. */
import { holdTaps } from '@/frame/commands';
import { postChange } from '@/shell/consent';
import { t } from '@/shell/language';
import { holdToEnd } from '@/shell/leaving';
import { privateScript } from '@/shell/private-script';
import { currentWindow } from '@/shell/surface';

const ASKS_AFTER = 500;

/** Others may follow from the assignment: the server says what its deletion means. */
async function askToDelete(waid: unknown, hasNexts: unknown, question: string): Promise<void> {
  const kind = await ui.confirm(question, { title: t('提示'), btns: [t('取消'), t('确定')] });
  if (kind !== 'confirm') return;
  const { url, qvml } = currentWindow() ?? {};
  const values = { waid, hasNexts, __msgid: 'HandleWorkAssignDel_Single' };
  try {
    const deletion = () => postChange(window.getvirurl(url || qvml?.url), window.getParams(values));
    await holdToEnd(holdTaps(deletion));
  } catch (failure) {
    // The user has been told, and the page stays.
    return console.warn(failure);
  }
  app.sendMessage('onRefreshMessage');
  ui.close();
}

privateScript({
  commands: {
    QuestionExec(waid: unknown, hasNexts: unknown, question: string) {
      if (waid && question) setTimeout(() => void askToDelete(waid, hasNexts, question), ASKS_AFTER);
    },
  },
});
