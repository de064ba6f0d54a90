/**
 * Forms about expenses whose lines are changed on a page of their own, and whose ticked lines are deleted together, on the
 * server too.
 */
import { form } from '@/editor/editor-script';
import { type ReplyStep, runCommand } from '@/frame/commands';
import { noDocumentCame, runScript } from '@/frame/reply-steps';
import { questionDialog } from '@/frame/second-confirmation';
import { takeChangedLines } from '@/editor/row-adding';
import { t } from '@/shell/language';
import { currentWindow, windowDocument } from '@/shell/surface';

/** Someone else has changed the bill: the user reads so, and all lines stay. */
const tellsOfChange: ReplyStep = ({ document, script }) => {
  const notice = [document.scripttext, script].find((text) => text?.includes('app.uiConfirm'));
  if (!notice) return undefined;
  runScript(notice);
  return 'ends';
};

export const editsLines = {
  loadScript() {
    const page = form();
    page.isSelfEditBtn = true;
    app.addMessageEvent('edit-details-save', (lines) => takeChangedLines(page, lines));
  },
  /** Ticked lines are to go. */
  editDeleteSelectData() {
    const page = form();
    if (!page.selectDi.length) return;
    window.isEditDeleteDetail = true;
    page.$refs.dialog?.creatDialog(questionDialog(t('您确定要删除此行数据吗？')));
  },
  /** The user has agreed. */
  sureDeletSelect() {
    const url = window.getvirurl(currentWindow()?.url || windowDocument()?.url);
    const envelope = window.getParams(form().getDeleteParamsSelect(), 'bill', 'init');
    void runCommand({ url, envelope, button: {} }, [
      noDocumentCame,
      tellsOfChange,
      () => form().editDeleteDetail(),
    ]);
  },
} satisfies Partial<FormHooks>;
