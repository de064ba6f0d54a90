/** Pages on which a value is picked. A picker is told the name of a window message, and answers with it once. */
import { withParameter } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import type { PageDocument } from '@/shell/page-document';
import { runServerScript } from '@/shell/server-script';

export interface Picker {
  document: PageDocument;
  /** The server page, with the name of the answer. */
  url: string;
}

/** A new name for the answer to a field, or to whatever else asks. */
export const answerName = (asker = '') => `linkEvent_${asker}${Math.floor(Math.random() * 1000001)}`;

let isOnItsWay = false;

/**
 * Asks the server for the document of a page to pick on; nothing comes when that fails, of which the user has been told
 * by then. Whoever taps again while one is on its way gets no second one.
 */
export async function requestPage(
  url: string,
  envelope = window.getParams({}),
): Promise<PageDocument | undefined> {
  if (isOnItsWay) return undefined;
  isOnItsWay = true;
  const document = await postWithoutAsking(url, envelope).catch(() => undefined);
  isOnItsWay = false;
  return typeof document === 'object' ? document : undefined;
}

/** Asks for a picker; nothing comes either when the server only has a notice for the user. */
export async function requestPicker(
  url: string,
  cbName: string,
  preselected?: unknown,
): Promise<Picker | undefined> {
  const document = await requestPage(url);
  if (!document) return undefined;
  const { scripttext = '' } = document;
  if (scripttext.includes('window.AutoCompleteSrcHtmlId=') && scripttext.includes('ui.toast(')) {
    runServerScript(scripttext);
    return undefined;
  }
  document.defaultVal = preselected;
  return { document, url: withParameter(url, `cbName=${cbName}`) };
}

/** Opens a picker. The name of the field that it is for tells the router trees of different kinds apart. */
export const openPicker = ({ document, url }: Picker, dbname?: string) =>
  ui.CQVMLPageHandle(document, url, { dbname });
