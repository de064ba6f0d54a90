import { changePath, storedHostUrl } from '@/shell/addresses';
import { pageLanguage } from '@/shell/language';

const NO_PICTURE = '../assets/img/product-noimg.png';

/** The address of a picture of the server. */
export function pictureAddress(path?: string | null): string {
  if (!path) return NO_PICTURE;
  return changePath(`${storedHostUrl()}/${path}`, (address) =>
    address.replace(/\/sysa\/{1,2}sysa/i, '/sysa').replace(/\/sysa\/{1,2}sysn/i, '/sysn'),
  );
}

/** The mark of an overdue process. */
export const overdueMark = () => `../assets/img/img-yq-label${pageLanguage() === 'en' ? '-en' : ''}.png`;
