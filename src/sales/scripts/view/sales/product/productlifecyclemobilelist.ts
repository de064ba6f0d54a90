/** The list that traces products. */
import { listScript } from '@/cards/list-script';
import type { ListPage } from '@/list/list-page';
import { postButton, scanProduct, showTrace } from '@/sales/product-trace';

listScript({
  cards: showTrace,
  hooks: {
    // window.newApp is read when a hook runs, not while the list is being set up, so both hooks
    // work on the page of that moment.
    searchScanPage: () => void scanProduct(window.newApp as ListPage),
    buttonRequest: (button, consent) => postButton(window.newApp as ListPage, button, consent),
    dealPageData1: true,
  },
});
