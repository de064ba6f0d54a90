/** The bars that the host draws around the page. */
import { host } from './globals';
import type { Runtime } from './runtime';

export const createNavigator = (): Runtime['navigator'] => ({
  // Known beforehand: pages read it while they lay themselves out, and must not wait for the host.
  getStatusbarHeight: () => 41,
  setStatusBarBackground: (colour) => host().bridge.exec('Navigator', 'setStatusBarBackground', [colour]),
});
