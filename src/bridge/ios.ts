/**
 * The transport's form for an iOS host: every call is one JSON text
 * [page id, service, action, extra or null, arguments].
 */

declare global {
  interface Window {
    webkit?: {
      messageHandlers?: Partial<Record<'hostBridge' | 'QVExt', { postMessage(message: string): void }>>;
    };
    /** Takes a call where the page has no script message handlers. */
    hostExec?(message: string): void;
    /** Takes a synchronous call and returns the text of its answer. */
    hostExecSync?(message: string): string;
  }
}

/** Tells the host that a text prompt is a synchronous call; the prompt's value is the answer. */
const promptMarker = 'hostExecSync';

export const hasSyncEntry = () => Boolean(window.hostExecSync);

export function postToIos(service: string, action: string, args?: unknown[] | null, extra?: object): void {
  const message = call(service, action, args, extra);
  if (window.webkit?.messageHandlers) window.webkit.messageHandlers.hostBridge?.postMessage(message);
  else window.hostExec?.(message);
}

/** The answer is read by the decoder, or else as a literal; without an answer the result is null. */
export function askIos(service: string, action: string, args?: unknown[] | null, decoder?: unknown): unknown {
  const message = call(service, action, args);
  const answer = window.hostExecSync ? window.hostExecSync(message) : promptHost(service, action, message);
  if (typeof answer !== 'string') return null;
  if (typeof decoder === 'function') return decoder(answer);
  return answer === '' ? null : JSON.parse(answer);
}

export function logFailure(service: string, action: string): void {
  console.log(`sf:${action}-${service}`);
}

function promptHost(service: string, action: string, message: string): string | null {
  if (!window.webkit?.messageHandlers) return null;
  try {
    return window.prompt(message, promptMarker);
  } catch {
    logFailure(service, action);
    return null;
  }
}

function call(service: string, action: string, args?: unknown[] | null, extra?: object): string {
  return JSON.stringify([window.__HtMl_Id__, service, action, extra ?? null, args]);
}
