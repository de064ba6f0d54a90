/** For tests: what was posted to server pages. Tests mock the module of `post`. */
import { vi } from 'vitest';
import { post, type RequestOptions } from './requests';

export interface PostedEnvelope {
  model?: string;
  action?: string;
  session?: string | null;
  cmdkey?: string;
  cmdtxt?: string;
  /** Names and values, in their order. */
  pairs: [name: string, value: unknown][];
  values: Record<string, unknown>;
}

export interface PostedRequest extends PostedEnvelope {
  url: string;
  options?: RequestOptions;
}

/** Pages post an envelope as text, or as a record. */
export function readEnvelope(body: string | object): PostedEnvelope {
  const { datas, ...command } = typeof body === 'string' ? JSON.parse(body) : body;
  const pairs: PostedEnvelope['pairs'] = [];
  const values: PostedEnvelope['values'] = {};
  for (const { id, val } of datas ?? []) {
    pairs.push([id, val]);
    values[id] = val;
  }
  return { ...command, pairs, values };
}

const readRequest = ([url, body, options]: Parameters<typeof post>): PostedRequest => ({
  url,
  options,
  ...readEnvelope(body),
});

/** All requests since the mock was cleared. */
export const allRequests = (): PostedRequest[] => vi.mocked(post).mock.calls.map(readRequest);

export const lastRequest = (): PostedRequest => readRequest(vi.mocked(post).mock.lastCall!);

export const valueOf = (name: string): unknown => lastRequest().values[name];
