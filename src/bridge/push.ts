/** The device's address for push messages. */
import { host } from './globals';
import type { Runtime } from './runtime';

export const createPush = (): Runtime['push'] => ({
  getClientInfo: () => ({ token: host().bridge.execSync('Push', 'getClientInfo', []) as string }),
});
