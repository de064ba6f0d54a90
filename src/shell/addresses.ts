/**
 * The addresses of the ERP server. The host keeps its base URL under "hosturl", normally ending in the folder of
 * the older server pages: "http://server/erp/sysa".
 */
import { stored } from './native';

/** The URL as it is stored; empty when there is none. */
export const storedHostUrl = () => stored('hosturl') ?? '';

/** Scheme, host and port. */
export const serverOrigin = () => splitAddress(storedHostUrl()).origin;

/** What the server builds the links of its answers on: "http://server/erp/". */
export const clientHostUrl = () =>
  changePath(storedHostUrl(), (path) => path.replace(/\/sysa(?=\/|$)/g, '/'));

/** Where the folders of the server's pages lie; the path of a page is put right behind it. */
export const applicationRoot = () =>
  changePath(storedHostUrl(), (path) => path.replace(/\/sys[an](?=\/|$)/gi, '/')).replace(/[^/]$/, '$&/');

/** Where the newer server pages lie, beside the folder of the older ones. */
export const newerPages = () => changePath(storedHostUrl(), (path) => path.replace('sysa', 'SYSN'));

/** Whether an address lies on the ERP server or the equipment server. */
export function isOwnServer(address: string): boolean {
  const origin = originOf(address);
  const servers = [storedHostUrl(), info.hosturl, stored('mesb')];
  return servers.some((server) => Boolean(server) && originOf(server!) === origin);
}

/**
 * Whether an address lies neither on the company's servers nor beside this client's own pages. What belongs to
 * the company or the user, such as envelopes, never goes there.
 */
export const leadsElsewhere = (address: string) =>
  originOf(address) !== location.origin && !isOwnServer(address);

function originOf(address: string): string {
  try {
    return new URL(address, location.href).origin;
  } catch {
    return '';
  }
}

/** Cuts an address before its path. */
export function splitAddress(address: string): { origin: string; path: string } {
  const [origin] = /^[a-z][a-z\d+.-]*:\/\/[^/?#]*/i.exec(address) ?? [''];
  return { origin, path: address.slice(origin.length) };
}

/** Changes an address behind its host name. */
export function changePath(address: string, change: (path: string) => string): string {
  const { origin, path } = splitAddress(address);
  return origin + change(path);
}

/**
 * A value as it stands in an address. What would end it there, get lost, or make a path pass for a whole address is
 * escaped; all else is left as it is.
 */
export const addressValue = (value: unknown) =>
  String(value ?? '').replace(/[%&#+\t\r\n]|:(?=\/\/)/g, encodeURIComponent);

/** Whether a value has been encoded already: it holds encoded characters, and none that encoding leaves out. */
export const isEncodedValue = (value: unknown) =>
  /%/.test(String(value)) && /^(?:[\w.~!*'()+-]|%[\da-f]{2})*$/i.test(String(value));

/** The address with a further parameter, given as it stands in an address. */
export const withParameter = (url: string, parameter: string) =>
  `${url}${url.includes('?') ? '&' : '?'}${parameter}`;

const parameter = (name: string) => new RegExp(`([?&]${name}=)[^&#]*`);

/** A parameter of an address as it stands there, name and all. */
export const parameterIn = (url: string, name: string): string | undefined => parameter(name).exec(url)?.[0];

/** The address with another value of a parameter, given as it stands in an address; without it, the address as it is. */
export const changeParameter = (url: string, name: string, value: string): string =>
  url.replace(parameter(name), (_, start: string) => start + value);

/** The same; an address without the parameter gets it. */
export const setParameter = (url: string, name: string, value: string): string =>
  parameter(name).test(url) ? changeParameter(url, name, value) : withParameter(url, `${name}=${value}`);
