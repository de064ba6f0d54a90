import type { Command } from '@/frame/commands';
import { applicationRoot } from '@/shell/addresses';
import type { PostedValues } from '@/shell/envelope';
import type { ToolButton } from '@/shell/page-document';
import { openServerPage } from '@/shell/server-pages';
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

/** Opens a server page below the application's root, however many steps up its address begins with. */
export async function openBelowRoot(address: string): Promise<void> {
  const { model, action } = (window.newApp as ListPage | undefined)?.qvml.body ?? {};
  const url = applicationRoot() + address.replace(/^(?:\.*\/)+/, '');
  await openServerPage(url, window.getParams(null, model, action));
}
