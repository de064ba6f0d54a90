/** Carries the calls of a page to the host, and the host's answers back. */
import { host } from './globals';
import { askIos, hasSyncEntry, logFailure, postToIos } from './ios';
import { importClass, invoke } from './native-classes';
import { runtimeMainActivity } from './main-activity';
import type { Bridge, NativeHost } from './runtime';

export function createBridge(): Bridge {
  const callbacks: Bridge['callbacks'] = {};

  const bridge: Bridge = {
    NO_RESULT: 0,
    OK: 1,
    CLASS_NOT_FOUND_EXCEPTION: 2,
    ILLEGAL_ACCESS_EXCEPTION: 3,
    INSTANTIATION_EXCEPTION: 4,
    MALFORMED_URL_EXCEPTION: 5,
    IO_EXCEPTION: 6,
    INVALID_ACTION: 7,
    JSON_EXCEPTION: 8,
    ERROR: 9,
    callbacks,

    exec(service, action, args, extra) {
      args?.push(extra);
      if (onIos()) postToIos(service, action, args, extra);
      else native().execCallback(service, listText(args), action);
    },

    execSync(service, action, args, decoder) {
      if (onIos()) return askIos(service, action, args, decoder);
      window.execSyncB = decoder;
      return native().execSyncCallback(service, listText(args), action, decoderReference(decoder));
    },

    execSync2(service, action, args, decoder) {
      if (onIos() && hasSyncEntry()) {
        try {
          return askIos(service, action, args, decoder);
        } catch {
          logFailure(service, action);
        }
      }
      return bridge.execSync(service, action, args, decoder);
    },

    callbackId(success, fail) {
      const id = host().tools.UUID('plus');
      callbacks[id] = { success, fail };
      return id;
    },

    callbackFromNative(id, { status, message, keepCallback }) {
      const entry = callbacks[id];
      if (!entry) return;
      const answer = (status === bridge.OK && entry.success) || entry.fail;
      answer?.(message as never);
      if (!keepCallback) delete callbacks[id];
    },

    toJson: (list) => (list.length ? JSON.stringify(list) : null),

    importClass,
    runtimeMainActivity,
    invoke,
  };
  return bridge;
}

const onIos = () => host().tools.platform === host().tools.IOS;

const native = () => window.quorvelWeb as NativeHost;

const listText = (args?: unknown[] | null) => (args && host().bridge.toJson(args)) ?? '[]';

/** What the Android host is told about the decoder. Its answers are final values: nothing is decoded here. */
function decoderReference(decoder: unknown): string | null {
  if (!decoder) return 'window.execSyncB';
  return typeof decoder === 'string' ? decoder : null;
}
