import { tell } from '../screens.ts';
import { vendor } from '../settings.ts';
import { store, stored } from '../store.ts';
import { direct } from './service.ts';

export const device = direct({
  getVendor: () => vendor,
  getUUID: deviceId,
  getVersion: () => '10',
  getCurrentType: () => (navigator.onLine ? networks.wifi : networks.none),
  's.resolutionHeight': () => screen.height,
  's.resolutionWidth': () => screen.width,
  'd.resolutionHeight': (page) => page.window.innerHeight,
  'd.resolutionWidth': (page) => page.window.innerWidth,
  dial(_page, number: string) {
    tell(`拨打 ${number}`);
    location.assign(`tel:${encodeURIComponent(number)}`);
  },
});

const networks = { none: 1, wifi: 3 };

/** Made at the first start, and kept as long as the browser keeps the phone's store. */
export function deviceId(): string {
  const id = stored('device.id') ?? `browser-${Math.random().toString(36).slice(2)}`;
  store('device.id', id);
  return id;
}
