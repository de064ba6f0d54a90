/** The phone's picture album. */
import { host } from './globals';
import type { Answer, Gallery } from './runtime';

export const createGallery = (): Gallery => ({
  pick(success, fail, options) {
    const { bridge } = host();
    const answerId = bridge.callbackId(({ multiple, files }: { multiple?: boolean; files: unknown[] }) => {
      success((multiple ? { files } : files[0]) as never);
    }, fail);
    // The host's notice that as many pictures are chosen as may be.
    const noticeId = bridge.callbackId(() => {
      if (typeof options?.onmaxed === 'function') options.onmaxed();
    });
    bridge.exec('Gallery', 'pick', [answerId, options, noticeId], { cbid: answerId });
  },
  save: (path, success, fail) => handOver('save', path, success, fail),
  compress: (path, success, fail) => handOver('compress', path, success, fail),
});

function handOver(action: string, path: unknown, success?: Answer, fail?: Answer): boolean {
  if (typeof path !== 'string') return false;
  const { bridge } = host();
  const id = bridge.callbackId(success, fail);
  bridge.exec('Gallery', action, [path, id], { cbid: id });
  return true;
}
