/** What is posted to server pages, and where to. */
import { changePath, clientHostUrl, splitAddress, storedHostUrl } from './addresses';
import { stored } from './native';
import { currentWindow } from './surface';

/** Values to post, in order. Pairs keep it also where names look like numbers. */
export type PostedValues = Record<string, unknown> | Iterable<readonly [string, unknown]>;

declare global {
  interface Window {
    /** The text of the request envelope with these values. */
    getParams(
      values?: PostedValues | '' | null,
      model?: string,
      action?: string,
      cmdkey?: string,
      cmdtxt?: string,
    ): string;
    /** The address of a server page that a document names, seen from the document's own page or from `base`. */
    getvirurl(url?: string | null, base?: string): string;
  }
}

function getParams(
  values?: PostedValues | '' | null,
  model?: string,
  action?: string,
  cmdkey?: string,
  cmdtxt?: string,
): string {
  const pairs = [['ClientHostUrl', clientHostUrl()], ...pairsOf(values)];
  const { listview, lvwData } = window.newApp ?? {};
  const extinfos = listview?.extinfos || lvwData?.listview?.extinfos;
  if (extinfos) pairs.push(['extinfos', JSON.stringify(extinfos)]);
  const command = JSON.stringify({
    model: model || undefined,
    action: action || undefined,
    cmdkey: cmdkey || undefined,
    cmdtxt: cmdtxt || undefined,
    session: stored('session'),
  });
  // Each value by itself: a long text without Chinese takes a fifth of the time then.
  const datas = pairs.map(([id, val]) => JSON.stringify({ id, val: val || '' }));
  return `${command.slice(0, -1)}${command === '{}' ? '' : ','}"datas":[${datas.join()}]}`;
}

/** Private scripts also give an empty text where they post nothing. */
function pairsOf(values?: PostedValues | '' | null): Iterable<readonly [string, unknown]> {
  if (!values) return [];
  return Symbol.iterator in values
    ? (values as Iterable<readonly [string, unknown]>)
    : Object.entries(values);
}

interface Envelope {
  /** Missing where a command needs no values. */
  datas?: { id?: string; val: unknown }[] | null;
}

/** The envelope with further values, as when a command is posted again with what its answer asked for. */
export function withValues(
  envelope: string,
  values: Iterable<readonly [string | undefined, unknown]>,
): string {
  const request = JSON.parse(envelope) as Envelope;
  const datas = [...(request.datas ?? []), ...Array.from(values, ([id, val]) => ({ id, val }))];
  return JSON.stringify({ ...request, datas });
}

function getvirurl(url?: string | null, base?: string): string {
  if (url && /https?:\/\//i.test(url)) return url;
  const page = currentWindow();
  const document = page?.qvml;
  if (document && !document.url) document.url = page.url;
  const from = withoutOlderFolder(base || document?.url || '', '/');
  if (!url) return from;
  if (url.startsWith('?')) return from + url;

  const [, path = '', query = ''] = /^([^?]*)(.*)$/s.exec(url.replace(/^script:/, '')) ?? [];
  const virpath = document?.header?.virpath;
  let address: string;
  if (virpath) address = fromPage(path, from, virpath);
  else if (path.split('/').length > 2) address = `${storedHostUrl()}/${path}`;
  else address = beside(path, from);
  return absolute(withoutOlderFolder(address, '') + query);
}

/** Takes the folder "sysa" out of a path that goes on with a folder beside it; `slash` stays in its place. */
const withoutOlderFolder = (address: string, slash: '/' | '') =>
  changePath(address, (path) => path.replace(/(^|\/)sysa\/\/?(?=sys[cn])/, `$1${slash}`));

/**
 * Puts the path in the place of the page's file name. Servers also write paths from the application's root
 * without saying so, and with more steps up than there are folders; `virpath` leads from the page to that root.
 */
function fromPage(path: string, page: string, virpath: string): string {
  const address = splitAddress(page.replace(/[?#].*$/s, ''));
  let folders = address.path.split('/');
  let target = path;
  if (!target.includes('../')) {
    const others = folders.filter((folder) => !folder || !target.includes(`${folder}/`));
    if (others.length === folders.length && /sys[an]\//i.test(target)) target = `${virpath}/${target}`;
    folders = others;
  }
  target = target.replace('..//', '../');
  const steps = target.split('../');
  if (/\.\.\/sys[an]\//i.test(target) && steps.length - 1 > folders.length - 2) {
    target = `${virpath}/${steps.pop()}`;
  }
  return address.origin + [...folders.slice(0, -1), target].join('//').replace(/\/\//g, '/');
}

function beside(path: string, page: string): string {
  try {
    return new URL(path, page).href;
  } catch {
    return path;
  }
}

/** The whole address, its steps up resolved and the first doubled slash mended. */
function absolute(address: string): string {
  try {
    const { origin, pathname, search } = new URL(address);
    return origin + pathname.replace('//', '/') + search;
  } catch {
    return new URL(address, location.href).href;
  }
}

export const envelopeFunctions = { getParams, getvirurl } satisfies Partial<Window>;
