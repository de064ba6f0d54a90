/**
 * Links that stand in a text, where anybody may have written them. Server pages act on what an address tells them to, with
 * the rights of whoever opens it: so the user is asked before such a link opens.
 */
import { splitAddress } from './addresses';
import { agrees } from './dialogs';
import { t } from './language';

/** What servers decode, in both forms that they know. The older ones leave out a percent sign that begins neither. */
const decoded = (text: string) =>
  text.replace(/%(?:u([\da-f]{4})|([\da-f]{2}))?/gi, (_, long?: string, short?: string) => {
    const code = long ?? short;
    return code ? String.fromCharCode(parseInt(code, 16)) : '';
  });

function acts(address: string): boolean {
  // Browsers leave line breaks out of addresses.
  const [, path = '', query = ''] = /^([^?#]*)\??([^#]*)/.exec(
    splitAddress(address.replace(/[\t\r\n]/g, '')).path,
  )!;
  const names = query.split('&').map((parameter) => decoded(parameter.split('=')[0]!));
  return (
    /delete/i.test(decoded(path)) ||
    names.some((name) => /delete|^(?:__msgid|__sys_msgid|__cmdtag)$/i.test(name))
  );
}

/** What is left of a file's address without its own name, which may be any, and without the command for a barcode. */
const beyondFile = (address: string) =>
  address
    .replace(/^(?![^?#]*\.as[chmp]x?\b)[^?#]*\.\w+(?=[?#]|$)/i, '')
    .replace(/([?&])__msgid=sys\.fields\.getbarcodeimage(?=&|$)/, '$1');

/** Whether a picture in a text can be fetched unasked, as soon as it shows. */
export const isOnlyShown = (address: string): boolean => !acts(beyondFile(address));

const openWhenAgreed = async (open: () => unknown): Promise<void> => {
  if (await agrees(t('此链接可能会更改或删除数据，确定打开吗？'))) await open();
};

/** Opens the address of a link in a text: at once, unless it tells the server to do something. */
export const openWritten = (address: string, open: () => unknown): unknown =>
  acts(address) ? openWhenAgreed(open) : open();

/** The same for a file that the host shows. */
export const openWrittenFile = (address: string, open: () => unknown): unknown =>
  openWritten(beyondFile(address), open);

/** The attribute of links that the page itself puts into a text. Nobody who writes one can know its name. */
export const OWN_LINK = `data-own-${Math.random().toString(36).slice(2)}`;
