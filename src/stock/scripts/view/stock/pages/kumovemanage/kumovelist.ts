/** The list of stock moves. */
import { jsonButtons, line, status, title, unless } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [
    [{ column: ['Title', 'UserName'] }, title],
    [{ column: 'Complete1Name' }, status],
    [{ column: 'opeart' }, jsonButtons],
    [{}, unless('none'), line],
  ],
});
