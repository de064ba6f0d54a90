/** The values of an older page, whose fields are plain elements with attributes. */
import { listViewText } from '@/document/list-view-text';
import type { ListView } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { addMembers, app, elementById } from './surface';

declare module './surface' {
  interface OlderApp {
    /** Hands every value that a request carries to `callfun`. Fails where a list to post can't be read. */
    getPostDatas(
      callfun: (dbname: string, value: unknown, text?: string | null, kind?: string | null) => void,
      method?: string,
      dislist?: boolean,
      purpose?: string,
    ): void;
  }
}

type TakeValue = Parameters<(typeof app)['getPostDatas']>[0];

const LISTS = '.MobListView[dbname]';

export const isNetPage = () => windowDocument()?.header?.version === 'net';

const nameOf = (element: Element) => element.getAttribute('dbname')!;

const valueOf = (element: Element) =>
  element instanceof HTMLInputElement ||
  element instanceof HTMLTextAreaElement ||
  element instanceof HTMLSelectElement
    ? element.value
    : (element.getAttribute('value') ?? '');

/** What is shown beside the value of a linked record. */
function textOf(element: Element): string {
  const shown = elementById(`__bill_field_${nameOf(element)}`);
  return shown?.innerHTML ?? element.parentElement?.querySelector('input')?.value ?? '';
}

/** A rate is written in percent, and posted as a fraction. */
function rateOf(element: Element): string | number {
  const value = valueOf(element);
  const isPercent = element.parentElement?.innerHTML.includes('>(%)<');
  const isRead = element.getAttribute('isreadbox') === '1';
  return isPercent && !isRead && !Number.isNaN(Number(value)) ? Number(value) / 100 : value;
}

function takeField(element: Element, take: TakeValue): void {
  const kind = element.getAttribute('fielduitype');
  const value = kind === 'ratebitbox' ? rateOf(element) : valueOf(element);
  take(nameOf(element), value, kind === 'source' || kind === 'linkbox' ? textOf(element) : '', kind);
}

function takeRanges(take: TakeValue): void {
  const halves = Array.from(document.querySelectorAll('input[drformat="range"][dbname]'));
  for (let place = 0; place + 1 < halves.length; place += 2) {
    const [from, to] = [halves[place]!, halves[place + 1]!];
    take(nameOf(from).replace('_0', ''), `${valueOf(from)},${valueOf(to)}`, null, 'rangebox');
  }
}

/** The text of a list; nothing for one that has neither columns nor rows. Rows alone would read as an emptied list. */
function readList(list: ListView, name: string): string | undefined {
  if (list.headers?.length) return listViewText(list);
  if (!list.rows?.length) return undefined;
  throw new Error(`${name} ${window.loadInternationalWord('数据无法读取')}`);
}

function takeLists(take: TakeValue, mustBeWhole: boolean): void {
  for (const element of document.querySelectorAll(LISTS)) {
    const name = element.getAttribute('dbsign') ?? '';
    const list = (window as unknown as Record<string, ListView | undefined>)[name];
    if (!list) continue;
    let text: string | undefined;
    try {
      text = readList(list, nameOf(element));
    } catch (error) {
      if (mustBeWhole) throw error;
      return;
    }
    if (text !== undefined) take(nameOf(element), text);
  }
}

/** Pictures are posted by their paths on the server. */
function takePictures(take: TakeValue): void {
  const box = document.querySelector('.file_photoInfo[dbname]');
  const pictures = Array.from(box?.querySelectorAll('img') ?? [], ({ src }) => {
    const path = src.replace('/SYSA/', '/sysa/');
    return path.slice(Math.max(0, path.indexOf('/sysa')));
  });
  if (pictures.length) take(nameOf(box!), pictures.join('{%field!split@sign%}'));
}

export function installPageValues(): void {
  addMembers(app, {
    getPostDatas(take, method, dislist, purpose) {
      const isNet = isNetPage();
      for (const element of document.querySelectorAll('[dbname]')) {
        const isElsewhere = element.closest(LISTS) || element.getAttribute('drformat') === 'range';
        if (isNet && isElsewhere) continue;
        const posted = element.getAttribute('post');
        if (posted === '2' || (posted === '1' && method === 'post')) takeField(element, take);
      }
      if (isNet) takeRanges(take);
      if (!dislist && purpose !== 'getdata') takeLists(take, method === 'post');
      takePictures(take);
    },
  });
}
