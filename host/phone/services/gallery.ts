import { chooseFile } from '../uploads.ts';
import { plugIn, type Service } from './service.ts';

const album = plugIn('Gallery', {
  async pick() {
    return { multiple: false, files: [URL.createObjectURL(await chooseFile('image/*'))] };
  },
  save(_page, path: string) {
    Object.assign(document.createElement('a'), { href: path, download: '' }).click();
  },
  /** A browser's pictures stay as they are. */
  compress: (_page, path: string) => path,
});

/** Two of the actions name the picture before their callback id. */
export const gallery: Service = (action, args, page) =>
  album(action, action === 'pick' ? args : [args[1], args[0]], page);
