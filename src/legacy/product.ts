/** The company behind the app: its pages, its phone numbers. The build sets them (`build/settings.ts`). */
import { clientRoot } from '@/shell/open-page';

export interface Product {
  title: string;
  agreement: string;
  privacy: string;
  feedback: string;
  feedbackHandler: string;
  phones: Record<string, string>;
  mapKeys: string[];
  /** The ids of two builds of the host, in which the older shell leaves some things out. */
  developmentApp: string;
  webApp: string;
}

declare const __PRODUCT__: Product;

export const product = __PRODUCT__;

/** The whole address of one of its pages. */
export const productPage = (address: string) => new URL(address, new URL(clientRoot(), location.href)).href;
