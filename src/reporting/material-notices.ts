/**
 * Materials that couldn't be loaded. The server lists them in a window message: as a report, or as a question whether
 * to go on all the same.
 */
import type { ReplyStep } from '@/frame/commands';
import { runScript } from '@/frame/reply-steps';
import { pagesAbove } from '@/shell/open-page';

export interface MaterialNotice {
  /** The list as JSON text. */
  content: string;
  isQuestion: boolean;
}

const REPORT = 'MaterialUseLayer1##SPLIT##';
const QUESTION = 'MaterialUseLayer2##SPLIT##';

export function listenForMaterials(show: (notice: MaterialNotice) => void): void {
  app.addMessageEvent<unknown>('pop-up-window', (data) => {
    const text = String(data);
    const mark = [REPORT, QUESTION].find((one) => text.includes(one));
    const isQuestion = mark === QUESTION;
    // Every page hears it, but the user answers for the one that he sees.
    if (!mark || (isQuestion && pagesAbove().length)) return;
    show({ content: text.split(mark)[1]!, isQuestion });
  });
}

/** An answer that names such materials in its first notice has them listed in a dialog. */
export const tellsOfMaterials: ReplyStep = ({ script }) => {
  const isList = script.includes('MaterialUseLayer') && script.includes('ui.toast');
  if (!isList || script.includes(';;ui.toast')) return undefined;
  runScript(script.replace('ui.toast', 'app.PopMessage'));
  return 'ends';
};
