import { postWithoutAsking } from '@/shell/consent';
import type { PageDocument } from '@/shell/page-document';

/** Asks for more of what the list shows. The page shows by itself what is still to come, and takes taps meanwhile. */
export const quietPost = <T = PageDocument>(url: string, envelope: string): Promise<T> =>
  postWithoutAsking<T>(url, envelope, { loadingAnim: 0, unguarded: true });
