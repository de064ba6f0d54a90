/** Where taps on the detail page lead: to further server pages, to the phone, to a map. */
import type { CardItem } from '@/cards/card';
import { fieldsOf } from '@/document/form-fields';
import { isBusy, runCommand } from '@/frame/commands';
import type { PhoneNumber } from '@/frame/phone-layer';
import { nothingCame, opensPage, runsScript } from '@/frame/reply-steps';
import { openAddress } from '@/frame/server-links';
import { changePath } from '@/shell/addresses';
import { t } from '@/shell/language';
import { readCall } from '@/shell/literals';
import type { Field } from '@/shell/page-document';
import { detailHooks } from './hooks';

/** Anything that a tap may open: a field, a line or a button of a card, or the row behind the card. */
export interface LinkRecord extends Pick<Field, 'url' | 'links'> {
  callback?: unknown;
  /** The right to open it, in any of the forms in which servers write it. */
  hasPower?: unknown;
  /** It leads to more about a row. */
  isMore?: true;
}

const refusals = ['false', 'none', '_none', '0'];

export async function openLink(link: LinkRecord): Promise<void> {
  const { buttonRequest } = detailHooks();
  if (buttonRequest && (link.callback || link.url === 'callback')) {
    return buttonRequest(link as CardItem);
  }
  if (link.hasPower !== false && refusals.includes(String(link.hasPower))) {
    ui.toast(t('无详情查看权限'));
    return undefined;
  }
  const url = link.url || link.links?.[0]?.url;
  return url ? openAddress(url.includes('http') ? url : window.getvirurl(url)) : undefined;
}

/** The page with more about the row of a card; its address begins at the server's root. */
export async function openDetails(path: string, host: string): Promise<void> {
  if (isBusy()) return;
  const url = path.includes('../')
    ? window.getvirurl(path)
    : changePath(`${host}/${path}`, (path) => path.replace('/sysa', ''));
  const command = { url, envelope: window.getParams(), button: {} };
  await runCommand(command, [nothingCame, runsScript, opensPage]);
}

/** Whether a field of this type holds a number to dial. */
export const isDialled = (dbtype = '') => /phone|mobile|lxfs/.test(dbtype);

export const isPhoneWord = (text = '') => /fax|phone|mobile|lxfs/.test(text);

export const isPhone = ({ uitype = '', dbtype, type, dbname }: Field) =>
  Boolean(dbtype && (uitype.includes('phone') || isDialled(dbtype))) ||
  isPhoneWord(type) ||
  isPhoneWord(dbname);

export function phoneNumber({ text, value, dbtype = '', remark = '' }: Field): PhoneNumber | undefined {
  const number = String(text || value || '');
  return number ? { number, ismobile: dbtype.includes('mobile'), remark } : undefined;
}

const ROUTE = 'bill.action.searchaddress';

export const isAddress = ({ htmlattrs = '', uitype = '' }: Field) =>
  htmlattrs.includes(ROUTE) || uitype.includes(ROUTE);

export type Route = [address: unknown, type: unknown, lon: unknown, lat: unknown];

/** The way to the address in a field, whose command says what of the bill goes with it. */
export function routeOf(field: Field, groups?: { fields?: Field[] }[]): Route | undefined {
  const { htmlattrs = '', uitype = '', text, value } = field;
  const command = htmlattrs.includes(ROUTE) ? htmlattrs : uitype;
  // Its second name opens with a round bracket.
  const call = readCall(command.replace('(@Address}', '{@Address}'));
  if (call?.name !== ROUTE || call.args.length !== 4) return undefined;

  const place = { lat: '0', lng: '0' };
  for (const { id, dbname, text, value } of fieldsOf(groups)) {
    if (id === 'lng' || id === 'lat') place[id] = String(text || 0);
    else if (dbname === 'Latitude') place.lat = String(value || 0);
    else if (dbname === 'Longitude') place.lng = String(value || 0);
  }
  const known: Record<string, unknown> = {
    '{@address}': text ?? '',
    '{@Address}': text || value || '',
    '{@lng}': place.lng,
    '{@Longitude}': place.lng,
    '{@lat}': place.lat,
    '{@Latitude}': place.lat,
  };
  const args = call.args.map((arg) => known[arg] ?? Number(arg));
  return args.some(Number.isNaN) ? undefined : (args as Route);
}

export const planRoute = ([address, type, lon, lat]: Route) =>
  app.Routing(JSON.stringify({ address, type, lat, lon }));
