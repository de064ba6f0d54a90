/**
 * Formatted texts between the server and an editor. The server writes the addresses of its files without its own name, from
 * its root on; pages show them with it, since the client's pages lie elsewhere.
 */
import { serverOrigin } from './addresses';

const bodyOf = (markup: string) => new DOMParser().parseFromString(markup, 'text/html').body;

type Addressed = 'src' | 'href';

function changeAddresses(body: Element, names: Addressed[], change: (address: string) => string): void {
  for (const name of names) {
    for (const element of body.querySelectorAll(`[${name}]`)) {
      element.setAttribute(name, change(element.getAttribute(name)!.trim()));
    }
  }
}

/** Neither a scheme nor a host, nor a place in the text. */
const isPath = (address: string) => !/^(?:[a-z][a-z\d+.-]*:|\/\/|#|$)/i.test(address);

/** How older texts name a size or an alignment. */
const styles: Record<string, string> = {
  'ql-size-small': 'font-size: small',
  'ql-size-large': 'font-size: large',
  'ql-size-huge': 'font-size: xx-large',
  'ql-align-center': 'text-align: center',
  'ql-align-right': 'text-align: right',
  'ql-align-justify': 'text-align: justify',
};

/** The sizes of the old `font` element, from 1 on. */
const fontSizes = ['x-small', 'small', 'medium', 'large', 'x-large', 'xx-large', 'xx-large'];

/** What an editor once left behind where its cursor stood. */
const cursorMark = /^(?:\??\uFEFF?|\?{2,3})$/;

/** A text of the server as pages show and edit it. */
export function toShow(markup: string, addressed: Addressed[] = ['src', 'href']): string {
  // A plain text has its own lines.
  const body = bodyOf(/<[a-z]/i.test(markup) ? markup : markup.replace(/\r?\n/g, '<br>'));
  changeAddresses(body, addressed, (address) =>
    isPath(address) ? `${serverOrigin()}/${address.replace(/^\//, '')}` : address,
  );
  for (const name of Object.keys(styles)) {
    for (const element of body.querySelectorAll(`.${name}`)) {
      element.setAttribute('style', `${styles[name]}; ${element.getAttribute('style') ?? ''}`);
    }
  }
  for (const { style, color, face, size } of body.querySelectorAll('font')) {
    const fontSize = fontSizes[Number(size) - 1];
    Object.assign(style, color && { color }, face && { fontFamily: face }, fontSize && { fontSize });
  }
  for (const mark of body.querySelectorAll('.ql-cursor')) {
    if (cursorMark.test(mark.textContent ?? '')) mark.remove();
  }
  // An editor would take them for text.
  for (const script of body.querySelectorAll('script, style')) script.remove();
  return body.innerHTML;
}

/** A text as the server takes it; empty when nothing is to be seen. */
export function toPost(markup: string): string {
  const body = bodyOf(markup);
  const own = `${serverOrigin()}/`;
  changeAddresses(body, ['src', 'href'], (address) =>
    address.startsWith(own) ? address.slice(own.length - 1) : address,
  );
  for (const paragraph of body.querySelectorAll('p')) {
    if (/^(?:<br>)?$/.test(paragraph.innerHTML)) paragraph.remove();
  }
  const text = body.innerHTML.replace(/\n$/, '');
  return text === '<br>' ? '' : text;
}
