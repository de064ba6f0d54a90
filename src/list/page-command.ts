import type { Command } from '@/frame/commands';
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
