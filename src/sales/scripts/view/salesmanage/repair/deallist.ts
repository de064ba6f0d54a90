/** The lists of repair orders, and of those that are being worked on. */
import { anyLine, button, status, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [
    [{ at: [0, 1] }, title],
    [{ at: 3 }, status],
    [{ at: 5 }, button],
    [{}, anyLine],
  ],
});
