/** The pages that reports of work lead to. */
import { requestPage } from '@/fields/picker';
import { plainEnvelope } from '@/frame/plain-envelope';
import { expectShare } from './wage-share';
import { addressValue, newerPages } from '@/shell/addresses';
import { windowDocument } from '@/shell/surface';

/** The address of a server page that lies beside those of the reports. */
export const pageBeside = (page: string) => `${newerPages()}/view/produceV2/ProcedureProgres/${page}`;

export const addressQuery = (values: Record<string, unknown>): string =>
  Object.keys(values)
    .map((name) => `${name}=${addressValue(values[name])}`)
    .join('&');

/**
 * The page on which the wages of a process are shared, and whose answer the report expects then. It also learns what the
 * report was opened with.
 */
export function wageSharePage(values: Record<string, unknown>): string {
  expectShare();
  return (windowDocument()?.url ?? '')
    .replace('?', '&')
    .replace(
      /ProcessReport\w+_Mobile\.ashx/,
      () => `ProcessReportWageShareRole_Mobile.ashx?${addressQuery(values)}`,
    );
}

/** Opens a page; nothing happens when it doesn't come, of which the user has been told by then. */
export async function openPage(
  url: string,
  envelope = plainEnvelope(undefined, 'bill', 'init'),
  opens = () => true,
): Promise<void> {
  const document = await requestPage(url, envelope);
  if (document && opens()) await ui.CQVMLPageHandle(document, url);
}
