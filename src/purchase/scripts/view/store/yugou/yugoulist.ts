/** The list of requests for goods. */
import { line, status, title, withoutMarkup } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [
    [{ column: [0, 1] }, withoutMarkup, title],
    [{ url: 'Yugoulist.ashx', column: 'ygstatus', when: ({ index }) => index === 4 }, status],
    [{}, line],
  ],
});
