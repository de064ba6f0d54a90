/** The list of packages that come in. */
import { grantedLink, line, status, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [
    [{ column: [0, 1] }, title],
    [{ column: 5 }, status],
    [{}, grantedLink, line],
  ],
});
