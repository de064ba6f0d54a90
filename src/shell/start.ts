/** The start of a page, once the host reports that it has loaded. */
import { changePath } from './addresses';
import { parseJson } from './json';
import { translationsOf } from './language';
import { beginAnew, wasLost } from './lost-scripts';
import type { LanguageObject } from './page-document';
import { store, stored } from './native';
import { clientRoot } from './open-page';
import { currentWindow } from './surface';
import { tidyDocument } from './tidy-document';

declare global {
  interface InfoMembers {
    version: string;
    versionkey: string;
    versionshoW: string;
    alertTitle: string;
    /** The server's log-in page, relative to the host URL. */
    loginurl: string;
    leftmenuwidth: string;
    IsIOS(): boolean;
    tophone(phone: string): void;
    sendsms(phone: string): void;
  }
  interface Window {
    ___plusReady(): Promise<void>;
    loadPageScript(): Promise<1> | undefined;
    addScript(urls: string | string[], callback?: (failed?: string[]) => void): void;
    /** Called when the page's private script has loaded, before `onPageLoad`. */
    onPageInit?(): void;
    onPageLoad?(): void;
    __session?: string | null;
    __hosturl?: string;
    $ID(id: string): HTMLElement | null;
  }
  interface String {
    ReplaceAll(find: string, replacement: string): string;
  }
}

/** The server that the client talks to when its host has stored none; the build sets it. */
declare const __DEFAULT_HOST_URL__: string;

export const infoMembers: InfoMembers = {
  version: 'MA10.10',
  versionkey: '3211.001',
  versionshoW: '3211.001',
  alertTitle: '温馨提示',
  loginurl: 'mobilephone/login.asp',
  leftmenuwidth: '72%',
  hosturl: '',
  IsIOS: () => navigator.userAgent.indexOf('Mac OS') > 0,
  tophone: (phone) => window.host?.device.dial(phone, false),
  sendsms: (phone) => {
    location.href = `sms:${phone}`;
  },
};

/** A host URL whose application path may stand in it twice. What has been repaired is kept. */
export function repairHostUrl(url: string, keep = (repaired: string) => store('hosturl', repaired)): string {
  let host = url;
  for (const doubled of ['/sysa/sysa', '/sysn/sysa']) {
    const lower = host.toLowerCase();
    const repaired = changePath(lower, (path) => path.replace(doubled, '/sysa'));
    if (repaired !== lower) keep((host = repaired));
  }
  return host;
}

/** The translations of a document count for the page that shows it. */
export function takeLanguage(language: LanguageObject | string | undefined): void {
  window.languageObj = (typeof language === 'string' ? parseJson<LanguageObject>(language) : language) ?? {};
  window.jsonObj = translationsOf(window.languageObj);
}

let started = false;

export async function ___plusReady(): Promise<void> {
  const page = currentWindow();
  if (!page || started) return;
  started = true;
  // The host may have opened the page itself, with a document as its server wrote it.
  tidyDocument(page.qvml);
  window.__currwin = page.qvml;
  window.__session = stored('session');
  const hostUrl = stored('hosturl');
  window.__hosturl = `${hostUrl}/`;
  info.hosturl = repairHostUrl(hostUrl || __DEFAULT_HOST_URL__);
  if (page.qvml) takeLanguage(page.qvml.language);
  await window.loadPageScript();
  window.onPageInit?.();
  if (!window.onPageLoad) return;
  // Once a page has begun, it and its private script reach the document through the web view.
  window.__currwin = page;
  window.onPageLoad();
}

/**
 * The page begins as soon as the host is ready: its private script finds it there, and may bring an `onPageLoad` of
 * its own.
 */
export function beginBeforeScript(): void {
  const begin = window.onPageLoad;
  delete window.onPageLoad;
  const start = () => {
    window.__currwin = currentWindow();
    begin?.();
  };
  document.addEventListener('plusready', start, { once: true });
}

/** Folders of server pages, the text after which names the private script; the first that a URL holds counts. */
const scriptFolders: { marker: string; prefix?: string }[] = [
  { marker: 'sysn/view/' },
  { marker: 'sysn/uview/' },
  { marker: 'sysa/mobilephone/' },
  { marker: 'sysn/mobilephone/' },
  { marker: 'sysa/json/' },
  { marker: 'sysn/json/' },
  { marker: 'sysc/view/', prefix: 'groupsjituan/' },
  ...['appequipment', 'appminorins', 'apprepair', 'navigation', 'appandeng', 'appandenglongterm'].map(
    (folder) => ({
      marker: `/${folder}/`,
      prefix: `${folder}/`,
    }),
  ),
];

/** The path of a server page's private script below the client's root; empty when it has none. */
export function privateScriptPath(serverPage: string): string {
  const url = serverPage.toLowerCase();
  const folder = scriptFolders.find(({ marker }) => url.includes(marker));
  if (!folder) return '';
  const rest = url.slice(url.indexOf(folder.marker) + folder.marker.length).replace(/[?#].*$/s, '');
  const path = rest.split(rest.includes('.ashx') ? '.ashx' : '.asp')[0]!;
  // The path comes from a URL: it may not lead out of the folder of the scripts.
  if (!path || /\.\.|%2e|\\/.test(path)) return '';
  const script = (folder.prefix ?? '') + path;
  return script.includes('groupsjituan') ? `assets/js/${script}` : `assets/js/view/${script}`;
}

export function loadPageScript(): Promise<1> | undefined {
  const page = currentWindow();
  const path = privateScriptPath(page?.url || page?.qvml?.url || '');
  // Pages in deeper folders, such as pickers, are the same for every server page.
  if (!path || clientRoot() !== '../') return undefined;
  return new Promise((resolve) =>
    window.addScript(`../${path}.js`, async ([failed] = []) => {
      // Without its rules, a form would save wrong values. A page that has begun before goes on.
      const isAwaited = window.onPageInit || window.onPageLoad;
      if (failed && isAwaited && (await wasLost(failed))) await beginAnew();
      resolve(1);
    }),
  );
}

/** Loads scripts side by side; calls back once, when each has loaded or failed, with the addresses of those that failed. */
export function addScript(urls: string | string[], callback?: (failed: string[]) => void): void {
  const failed: string[] = [];
  const waiting = ([] as string[]).concat(urls).map(
    (url) =>
      new Promise<void>((resolve) => {
        const script = document.createElement('script');
        script.type = 'module';
        script.src = url.replace(/\/\//g, '/');
        script.addEventListener('load', () => resolve());
        script.addEventListener('error', () => {
          failed.push(script.src);
          resolve();
        });
        document.head.append(script);
      }),
  );
  void Promise.all(waiting).then(() => callback?.(failed));
}

export const startFunctions = {
  ___plusReady,
  loadPageScript,
  addScript,
  $ID: (id) => document.getElementById(id),
} satisfies Partial<Window>;
