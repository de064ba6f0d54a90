/**
 * Formatted texts that colleagues wrote, on pages that show them among their own things: pictures become small and open in
 * the host's viewer, links open outside the client. Private scripts also reach this by name, as `tool`.
 */
import { serverOrigin } from './addresses';
import { callService } from './native';
import { followLink } from './web-links';
import { openWritten } from './written-links';

declare global {
  interface Window {
    tool: typeof tool;
    QVImageView: typeof showPicture;
    changeStatusBar: typeof changeStatusBar;
    /** The edition of the client, where the page knows it. */
    appconfig?: { appName?: string };
  }
}

/** What the cleaner keeps the address of a link in. */
const LINK = 'data-link';

const isGif = (address: string) => address.toLowerCase().includes('.gif');

// Pictures

/** The first host version, without its dots, that has the viewer. */
const WITH_VIEWER = 3188001;

const hasViewer = () =>
  Number(window.host?.runtime.version.replace(/\./g, '')) >= WITH_VIEWER ||
  window.appconfig?.appName === 'Cubrelapp';

/** Opens the host's viewer, which grows out of the picture's place on the screen. */
function showPicture(
  top: number,
  left: number,
  width: number,
  height: number,
  address: string,
  _picture: string,
  index: number,
  addresses: string[],
): void {
  callService('ServiceManager', 'QVImageView', [top, left, width, height, address, '', index, addresses]);
}

/** A tap on a picture shows it large, with those beside it. */
export function tapPicture(tap: Event): void {
  tap.stopPropagation();
  if (!hasViewer()) return;
  const picture = tap.currentTarget as HTMLImageElement;
  const address = picture.getAttribute('src') ?? '';
  const beside = Array.from(picture.parentElement?.querySelectorAll('img') ?? [], ({ src }) => src);
  const all = beside.filter((one) => !isGif(one));
  const { top, left } = picture.getBoundingClientRect();
  const [width, height] = [picture.width * 0.6, picture.height * 0.6];
  showPicture(top, left, width, height, address, '', Math.max(0, all.lastIndexOf(address)), all);
}

function preparePicture(picture: HTMLImageElement, isSmall: boolean): void {
  const written = picture.getAttribute('src');
  if (written?.startsWith('/')) picture.setAttribute('src', info.hosturl + written);
  const address = picture.getAttribute('src')?.toLowerCase() ?? '';
  // The page's own pictures have no host in their address, and those of the editor stand in lines of text.
  if (!/https?:\/\//.test(address) || address.includes('edit/sysimage')) return;
  const size = isSmall ? 50 : 91;
  picture.setAttribute('style', `max-width: ${size}px;max-height: ${size}px;`);
  if (!isGif(address)) picture.addEventListener('click', tapPicture);
}

// Links

/** Opens a link outside the client. */
function tapLink(tap: Event): false | void {
  const link = tap.currentTarget as Element;
  const written = link.getAttribute('href') ?? link.getAttribute(LINK);
  if (!written) return undefined;
  const [quote = ''] = /^['"]/.exec(written) ?? [];
  tap.stopPropagation();
  tap.preventDefault();
  const address = quote ? written.split(quote).join('') : written;
  void openWritten(address, () => followLink(address));
  return false;
}

function prepareLink(link: HTMLAnchorElement): void {
  link.addEventListener('click', tapLink);
  for (const name of ['href', LINK]) {
    const address = link.getAttribute(name);
    if (!address?.startsWith('/')) continue;
    link.setAttribute('url', info.hosturl + address);
    link.removeAttribute(name);
  }
}

/** Prepares what is shown inside an element. What has been prepared before stays as it is. */
export function prepareContent(element: Element, isSmall = false): void {
  element.querySelectorAll('img').forEach((picture) => preparePicture(picture, isSmall));
  element.querySelectorAll('a').forEach(prepareLink);
}

/** Pictures and links of the server with their whole addresses. */
export function withOrigin(text: string): string {
  const root = (tool.__tmp_RootUrl ||= serverOrigin());
  return text.replace(/((?:src|href)=["'])\//g, (_, start: string) => `${start}${root}/`);
}

/** A loaded picture, as Base64 text. */
function encodePicture(picture: HTMLImageElement): string {
  const { width, height, src } = picture;
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  canvas.getContext('2d')!.drawImage(picture, 0, 0, width, height);
  const [, encoded = ''] = canvas.toDataURL(`image/${src.split('.').pop()!.toLowerCase()}`).split('base64,');
  return encoded;
}

/** White, or dimmed while something lies over the page. */
export function changeStatusBar(isWhite: number | string): void {
  const colour = Number(isWhite) === 1 ? '#ffffff' : '#7f000000';
  window.host?.bridge.exec('ServiceManager', 'changeStatusBar', [null, colour]);
}

const tool = {
  /** The server's scheme and host, as the first text has found them. */
  __tmp_RootUrl: '',
  ConvertHtmlValueFromServer: withOrigin,
  linkFormate: (isSmall?: unknown) => prepareContent(document.body, Boolean(isSmall)),
  linkclickProxy: tapLink,
  getBase64Image: encodePicture,
};

export const richContentFunctions = { tool, QVImageView: showPicture, changeStatusBar };
