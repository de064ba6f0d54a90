/** The ticked lines of a form about expenses are deleted together, on the server too. */
import { form } from '@/editor/editor-script';
import { type Command, type ReplyStep, runCommand } from '@/frame/commands';
import { asksAtOnce, nothingCame, runScript } from '@/frame/reply-steps';
import { questionDialog } from '@/frame/second-confirmation';
import { t } from '@/shell/language';
import { currentWindow, windowDocument } from '@/shell/surface';

/** Someone else has changed the bill: the user reads so, and all lines stay. */
const tellsOfChange: ReplyStep = ({ document, script }) => {
  const notice = [document.scripttext, script].find((text) => text?.includes('app.uiConfirm'));
  if (!notice) return undefined;
  runScript(notice);
  return 'ends';
};

const post = (command: Command): Promise<void> =>
  runCommand(command, [asksAtOnce(post), nothingCame, tellsOfChange, () => form().editDeleteDetail()]);

/** What the editor calls when ticked lines are to go, and when the user has agreed. */
export const deletesTicked = {
  editDeleteSelectData() {
    const page = form();
    if (!page.selectDi.length) return;
    window.isEditDeleteDetail = true;
    page.$refs.dialog?.creatDialog(questionDialog(t('您确定要删除此行数据吗？')));
  },
  sureDeletSelect: () =>
    void post({
      url: window.getvirurl(currentWindow()?.url || windowDocument()?.url),
      envelope: window.getParams(form().getDeleteParamsSelect(), 'bill', 'init'),
      button: {},
    }),
} satisfies Partial<FormHooks>;
