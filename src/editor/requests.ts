/** What the editor's members post, and the scripts that answers bring. */
import type { PostedValues } from '@/shell/envelope';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import { windowDocument } from '@/shell/surface';

/** Runs what is recognised in the script of an answer. A script that fails ends nothing else. */
export function runScript(script: string | undefined): void {
  if (!script) return;
  try {
    runServerScript(script);
  } catch (error) {
    console.warn(error);
  }
}

/** Tells the server of an event of the form; the values are the bill's, with changes to them. */
export function postEvent(event: string, values: PostedValues): Promise<PageDocument> {
  const envelope = window.getParams(values, 'Bill', 'init', 'SYSBillFieldCallBack', event);
  return post(windowDocument()?.url ?? '', envelope);
}
