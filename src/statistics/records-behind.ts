/** The way from a figure to the records that it was made from. */
import { isEmpty } from '@/document/values';
import { openServerPage } from '@/shell/server-pages';
import { stored } from '@/shell/native';

/** What a statistic is narrowed by, as it is posted. */
export interface Condition {
  id: string;
  val: unknown;
}

/** Parameters to put behind others in an address. */
export const parameters = (pairs: [name: string, value: unknown][]): string =>
  pairs.map(([name, value]) => `&${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`).join('');

/** The address of a server page below the host URL. */
export const serverPage = (path = '') => `${info.hosturl}/${path}`;

/**
 * Opens the list of the records behind a figure: the server page that lists them, what says which figure it is, and what
 * the statistic is narrowed by.
 */
export async function listPage(path: string, key: string, conditions: Condition[] = []): Promise<void> {
  const narrowed = conditions.filter(({ id, val }) => !isEmpty(val) && id !== 'pageIndex');
  const query = `${key}&searchMode=1${parameters(narrowed.map(({ id, val }) => [id, val]))}`;
  await openServerPage(serverPage(path) + query, { datas: [], session: stored('session') });
}
