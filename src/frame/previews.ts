/** What a tap on a picture or on the link to a file opens: the viewers of the host. */
import { callService } from '@/shell/native';
import { openWrittenFile } from '@/shell/written-links';

export const previewFile = (address: string, title = '') =>
  callService('ServiceManager', 'previewFile', [address, title]);

/** The same for a file that a text names. */
export const previewWritten = (address: string, title?: string): unknown =>
  openWrittenFile(address, () => previewFile(address, title));

export const showPictures = (address: string, place = 0, all = [address]) =>
  callService('ServiceManager', 'QVImageView', [0, 0, 0, 0, address, '', place, all]);

const sourceOf = (picture: Element) => picture.getAttribute('src') ?? '';

/** Pictures with a use of their own: those of products, and signatures. */
const apart = '.card-picture, .step-sign > img, [noscale="1"], [isclick="false"]';

/** Opens a picture in the viewer, among all others of the page. */
export function showAmongAll(source: string): void {
  const all = Array.from(document.querySelectorAll('img'), sourceOf).filter((one) => one.includes('http'));
  showPictures(source, Math.max(0, all.lastIndexOf(source)), all);
}

/** Opens the picture or the link that was tapped, if it is one, and tells so. */
export function previewTapped(tapped: Element): boolean {
  if (tapped.matches(apart)) return false;
  const source = sourceOf(tapped);
  if (tapped.matches('img.thumbnail')) {
    showPictures(source);
    return true;
  }
  if (tapped.tagName === 'IMG' && /http|;base64,/.test(source)) {
    showAmongAll(source);
    return true;
  }
  const link = tapped.closest<HTMLElement>('a');
  // A link may name two files.
  const named = [link?.dataset.link ?? '', link?.getAttribute('url') ?? ''];
  const files = new Set(named.filter((address) => /^http/i.test(address)));
  files.forEach((address) => previewWritten(address, link!.textContent || link!.title));
  return files.size > 0;
}

/** Pictures and files in texts open in the host's viewers, and not what lies below them. */
export function previewTap(tap: Event): void {
  if (!previewTapped(tap.target as Element)) return;
  tap.preventDefault();
  tap.stopPropagation();
}
