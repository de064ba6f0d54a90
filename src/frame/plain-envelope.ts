/** Requests in which nothing of the page goes along. */
import type { BillValues } from '@/document/bill-values';
import { storedHostUrl } from '@/shell/addresses';
import { stored } from '@/shell/native';

/** An envelope with these values alone, as they are, or with none at all. */
export function plainEnvelope(
  values?: Record<string, unknown> | BillValues,
  model?: string,
  action?: string,
  cmdkey?: string,
  cmdtxt?: string,
): string {
  const pairs = values instanceof Map ? [...(values as BillValues)] : values && Object.entries(values);
  const datas = pairs?.map(([id, val]) => ({ id, val }));
  return JSON.stringify({ model, action, cmdkey, cmdtxt, session: stored('session'), datas });
}

/** What the services of the server want: everything else is in their address. */
export const serviceEnvelope = (model: string): string =>
  plainEnvelope({ ClientHostUrl: storedHostUrl(), __RealDomJSON: '' }, model);
