/** Requests in which nothing of the page goes along. */
import type { BillValues } from '@/document/bill-values';
import { storedHostUrl } from '@/shell/addresses';
import { stored } from '@/shell/native';

type Command = [model?: string, action?: string, cmdkey?: string, cmdtxt?: string];

/** A request with these values alone. */
export const plainRequest = <Datas>(datas: Datas, ...[model, action, cmdkey, cmdtxt]: Command) => ({
  model,
  action,
  cmdkey,
  cmdtxt,
  session: stored('session'),
  datas,
});

/** An envelope with these values alone, as they are, or with none at all. */
export function plainEnvelope(values?: Record<string, unknown> | BillValues, ...command: Command): string {
  const pairs = values instanceof Map ? [...(values as BillValues)] : values && Object.entries(values);
  return JSON.stringify(
    plainRequest(
      pairs?.map(([id, val]) => ({ id, val })),
      ...command,
    ),
  );
}

/** What the services of the server want: everything else is in their address. */
export const serviceEnvelope = (model: string): string =>
  plainEnvelope({ ClientHostUrl: storedHostUrl(), __RealDomJSON: '' }, model);
