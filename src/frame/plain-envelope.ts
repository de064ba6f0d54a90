/** Requests in which nothing of the page goes along. */
import { storedHostUrl } from '@/shell/addresses';
import { stored } from '@/shell/native';

/** An envelope with these values alone, as they are. */
export function plainEnvelope(values: Record<string, unknown>, model?: string, action?: string): string {
  const datas = Object.keys(values).map((id) => ({ id, val: values[id] }));
  return JSON.stringify({ model, action, session: stored('session'), datas });
}

/** What the services of the server want: everything else is in their address. */
export const serviceEnvelope = (model: string): string =>
  plainEnvelope({ ClientHostUrl: storedHostUrl(), __RealDomJSON: '' }, model);
