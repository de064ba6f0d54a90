/** The list of services after a sale. */
import { anyLine, captioned, status, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [
    [{ at: 5 }, captioned('售后日期')],
    [{ at: [0, 1] }, title],
    [{ at: 4 }, status],
    [{}, anyLine],
  ],
});
