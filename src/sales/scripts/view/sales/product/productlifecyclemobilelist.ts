/** The list that traces products. */
import { listScript } from '@/cards/list-script';
import type { ListPage } from '@/list/list-page';
import { scanProduct, showTrace } from '@/sales/product-trace';

listScript({
  cards: showTrace,
  hooks: {
    searchScanPage: () => void scanProduct(window.newApp as ListPage),
    dealPageData1: true,
  },
});
