/** What the host knows about the device: its maker, system, screen and network. */
import { host } from './globals';
import type { Device, Resolution, Runtime } from './runtime';

const ask = (action: string) => host().bridge.execSync('Device', action, []);

/** Vendor and uuid are asked once, when the page loads. */
export const createDevice = (): Device => ({
  vendor: ask('getVendor') as string,
  uuid: ask('getUUID') as string,
  imei: '',
  imsi: [],
  model: '',
  dial: (phone, confirm) => host().bridge.exec('Device', 'dial', [phone, confirm]),
});

export const createOs = (): Runtime['os'] => ({
  name: 'Android',
  language: '',
  vendor: '',
  version: ask('getVersion') as string,
});

/** Of the screen ("s") or the display ("d"). The size can change, so every read asks the host. */
export const createResolution = (of: 's' | 'd'): Resolution => ({
  get resolutionHeight() {
    return ask(`${of}.resolutionHeight`) as number;
  },
  get resolutionWidth() {
    return ask(`${of}.resolutionWidth`) as number;
  },
});

export const createNetworkInfo = (): Runtime['networkinfo'] => ({
  getCurrentType: () => host().bridge.execSync('Device', 'getCurrentType') as number,
});
