/** The list of products. */
import { listScript } from '@/cards/list-script';
import { chooseTool, runBarButton, showProducts, takeBars } from '@/sales/product-list';

listScript({
  cards: showProducts,
  hooks: {
    totalCount: 0,
    dealButtons: takeBars,
    dealProcessButtons: chooseTool,
    // void drops what runBarButton returns, so the hook gives nothing back; the two hooks above
    // pass their functions on directly.
    btmToolsBtnEvent: (button) => void runBarButton(button),
  },
});
