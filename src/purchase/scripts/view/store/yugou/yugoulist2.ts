/** The list of requests for goods that wait for an approval. */
import { line, status, title, withoutMarkup } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [
    [{ column: [0, 1] }, withoutMarkup, title],
    [{ column: 4, caption: '状态' }, status],
    [{}, line],
  ],
});
