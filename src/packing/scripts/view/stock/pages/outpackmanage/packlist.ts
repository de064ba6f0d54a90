/** The list of packages that go out. */
import { grantedLink, line, plainButtons, status, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [
    [{ column: [0, 1] }, title],
    [{ column: 3 }, status],
    [{ column: 5 }, plainButtons],
    [{}, grantedLink, line],
  ],
});
