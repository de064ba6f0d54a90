import { root } from './settings.ts';

/** Asks the ERP server for what the phone itself needs. Gives nothing when the server is away or has no such thing. */
export async function askErp<T>(path: string, options?: RequestInit): Promise<T | null> {
  const answer = await fetch(root + path, options).catch(() => null);
  return answer?.ok ? answer.json().catch(() => null) : null;
}
