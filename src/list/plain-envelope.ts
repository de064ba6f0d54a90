import { stored } from '@/shell/native';

/** An envelope with these values alone, as they are: nothing of the page goes along. */
export function plainEnvelope(values: Record<string, unknown>, model: string, action?: string): string {
  const datas = Object.keys(values).map((id) => ({ id, val: values[id] }));
  return JSON.stringify({ model, action, session: stored('session'), datas });
}
