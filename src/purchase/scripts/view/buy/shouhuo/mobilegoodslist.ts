/** The list of goods that have been received. */
import { amount, line, permittedLink, statusFirst, title, withoutMarkup } from '@/cards/card-steps';
import { cardsBy, listScript } from '@/cards/list-script';

const makeCards = cardsBy([
  [{ column: [0, 1] }, withoutMarkup, title],
  [{ column: 'sjstatusname' }, statusFirst],
  [{}, permittedLink, amount, line],
]);

listScript({
  cards(answer, page) {
    // Without rows there are no cards either.
    if (!('rows' in answer) || !answer.rows) page.list = [];
    return makeCards(answer, page);
  },
});
