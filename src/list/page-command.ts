import type { Command, ReplyStep } from '@/frame/commands';
import type { PostedValues } from '@/shell/envelope';
import type { ToolButton } from '@/shell/page-document';
import type { ListPage } from './list-page';

interface Details {
  values?: PostedValues | null;
  button?: ToolButton;
}

/** A command to a server page that the list names. */
export function pageCommand(page: ListPage, url = '', { values, button = {} }: Details = {}): Command {
  const { model, action } = page.qvml.body;
  return { url: window.getvirurl(url), envelope: window.getParams(values, model, action), button };
}

/** The server says that it is done. What it refuses, the shell has shown by then. */
export const tells: ReplyStep = ({ message }) => {
  if (!message?.text) return undefined;
  ui.success(message.text);
  return 'ends';
};

/** After a while, in which the user reads so, the lists that are open refresh. */
export function refreshListsSoon(): void {
  setTimeout(() => {
    app.sendMessage('onRefreshMessage');
    app.sendMessage('SysRefreshOpenerPage');
  }, 1000);
}
