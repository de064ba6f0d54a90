/** What older pages ask about the app, its edition and the device. */
import { store, stored } from '@/shell/native';
import { product } from './product';
import { addMembers, info, page } from './surface';

declare module './surface' {
  interface OlderInfo {
    version: string;
    versionkey: string;
    versionshoW: string;
    alertTitle: string;
    loginurl: string;
    leftmenuwidth: string;
    hosturl: string | null;
    curr: CurrentPage;
    readonly IsIOS: boolean;
    /** 0 on other systems. */
    readonly IOSVersion: number;
    readonly model: string | null;
    readonly sn: string | null;
    items(key: string): string | null;
    setitem(key: string, value: unknown): void;
  }
  interface CurrentPage {
    url: string;
    model: string;
    action: string;
    config: { uniqueName?: string } | null;
  }
  interface OlderPage {
    appconfig?: { appName: string };
    __isMacOS: boolean;
    documentZoom: number;
    /** Settles the edition. */
    plusReady(): void;
  }
}

const CUBREL = 'Cubrelapp';

/**
 * False as long as the page has no `appconfig`.
 */
export const isCubrel = () => page.appconfig?.appName === CUBREL;
/** The host application in which pages are tried out. */
export const isDevelopmentApp = () => window.host?.runtime.appid === product.developmentApp;

/**
 * True for iPhones as well, whose user agent says "like Mac OS X".
 */
const isApple = () => navigator.userAgent.indexOf('Mac OS') > 0;
/** Where web views can't read the files beside them. */
export const readsNoFiles = () => isApple() && window.host?.runtime.appid !== product.webApp;

/**
 * The underscore ends the number, so "OS 17_2" passes 2 to 16 and gives 17. A desktop's "Mac OS X
 * 10_15" matches no version and gives 20, as does anything newer than 19.
 */
function appleVersion(): number {
  if (!isApple()) return 0;
  for (let version = 2; version < 20; version++) {
    if (new RegExp(`OS ${version}_`, 'i').test(navigator.userAgent)) return version;
  }
  return 20;
}

/**
 * Needs the host, and works only where it offers the `ios` bridge.
 */
export function bundleIdentifier(): string {
  const { ios } = window.host!;
  return String(ios.invoke(ios.invoke(ios.importClass('NSBundle'), 'mainBundle'), 'bundleIdentifier'));
}

/**
 * The first case that fits decides: the development app, then a stored name, then an Apple device,
 * which changes nothing. Otherwise the package name chooses the edition, which is only stored and
 * so takes effect when a later call finds it. Needs `appconfig`, which `installEdition` provides.
 */
function plusReady(): void {
  const config = page.appconfig!;
  const known = stored('componentName');
  if (isDevelopmentApp()) config.appName = CUBREL;
  else if (known) config.appName = known;
  else if (isApple()) console.log(bundleIdentifier());
  // The page that is open stays what it is.
  else {
    const name = window.host?.android.runtimeMainActivity().getPackageName();
    store('componentName', name === 'com.quorvel.cubrel' ? CUBREL : 'ERP');
  }
}

function reportError(message: unknown, url?: string, line?: number): false {
  const title = '【号外号外！JS错误了！】：';
  if (!isDevelopmentApp()) console.log(`${title}${message}, 【Url】=${url} 【Line】=${line}行`);
  else if (!isApple()) window.alert(`${title}${message}, \n\n【Url】=${url}\n\n【Line】=${line}行`);
  return false;
}

/** Comes before the rest of the shell, so that a page can choose its edition. */
export function installEdition(): void {
  // Both assignments keep what the page has already set.
  page.appconfig ??= { appName: 'ERP' };
  page.plusReady ??= plusReady;
}

export function installEnvironment(): void {
  // Comes first because the versions below are chosen once, by the edition known now; they don't
  // change if `plusReady` settles another one later.
  installEdition();
  addMembers(info, {
    version: 'MA10.10',
    versionkey: isCubrel() ? '3207.001' : '3210.001',
    versionshoW: isCubrel() ? '1.00' : '3210.001',
    alertTitle: '温馨提示',
    loginurl: 'mobilephone/login.asp',
    leftmenuwidth: '72%',
    hosturl: '',
    curr: { url: '', model: '', action: '', config: null } as typeof info.curr,
    // A getter, so the user agent is asked at each read.
    get IsIOS() {
      return isApple();
    },
    get IOSVersion() {
      return appleVersion();
    },
    // Without a host device, the entry in local storage answers, which may be null.
    get model() {
      const device = window.host?.device;
      return device ? `${device.vendor} ${device.model}` : info.items('info.config.model');
    },
    get sn() {
      return stored('info.config.sn');
    },
    items: (key) => localStorage.getItem(key),
    // Everything is kept as text: null comes back as "null", and 1 as "1".
    setitem: (key, value) => localStorage.setItem(key, String(value)),
  });
  Object.assign(page, { __currwin: null, __isMacOS: isApple(), documentZoom: 1 });
  window.addEventListener('error', ({ message, filename, lineno }) => reportError(message, filename, lineno));
}
