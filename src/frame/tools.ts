/** The tools of the top bar: the server's commands for the page. */
import { t } from '@/shell/language';
import type { ToolButton } from '@/shell/page-document';
import { keepsPlace } from '@/shell/tidy-document';

export interface Tool extends ToolButton {
  method?: 'post' | 'get';
  target?: string;
  /** false leaves the tool out of the menu. */
  visible?: boolean;
}

export const toolLabel = ({ caption, title }: Tool): string => caption || title || '';

const post = { method: 'post', target: '_none' } as const;

/** What stands behind the command words of the current server interface. */
function meaningOf({ cmdkey = '', dbname, url }: Tool): Partial<Tool> {
  switch (cmdkey) {
    case 'bill.dosave':
    case 'bill.dosave.next':
      return { action: 'SysBillSave', ...post };
    case 'bill.dodelete':
      return { action: 'SysBillDelete', ...post, remark: t('您确定要删除该信息吗？') };
    case 'bill.callback':
      return { action: 'SysBillCallBack', ...post, url: dbname };
    default:
      return url
        ? { action: '_url', method: 'get', target: '_blank' }
        : { action: '_client', target: '_client', url: cmdkey };
  }
}

/**
 * Completes the tools of a document of the current interface, in place. Others come complete, and so do those that
 * a page hands over again.
 */
export function completeTools(tools: Tool[]): void {
  for (const tool of tools) {
    if (!tool.action && !keepsPlace(tool)) Object.assign(tool, { caption: tool.title }, meaningOf(tool));
  }
}
