/** What the server pages of attendance are asked for, and where they lie. */
import { stored } from '@/shell/native';

/** The page itself, or what a button on it leads to: the button as JSON text. */
export const pageRequest = (button = '') => ({
  model: 'report',
  action: 'init',
  datas: [
    { id: 'mainlist', val: '' },
    { id: '__RealDomJSON', val: button },
  ],
  session: stored('session'),
});

/** The address of a page that lies beside another one. */
export const besidePage = (url: string, link: string) =>
  url.replace(/\?.*/s, '').replace(/[^/]*$/, '') + link;
