import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';

/** Asks for more of what the list shows. The page shows by itself what is still to come, and takes taps meanwhile. */
export const quietPost = <T = PageDocument>(url: string, envelope: string): Promise<T> =>
  post<T>(url, envelope, { loadingAnim: 0, unguarded: true });
