/** The lists of contacts; the second tab has those whose birthday is near. */
import { anyLine, captioned, noEmptyLink, plainLine, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

const birthdays = 1;

listScript({
  cards: [
    [{}, noEmptyLink],

    [{ tab: birthdays, at: [0, 1] }, title],
    [{ tab: birthdays, at: 3 }, plainLine],
    [{ tab: birthdays, at: 4 }, captioned('距离生日')],
    [{ at: 1 }, captioned('职务')],

    [{ at: [0, 3] }, title],
    [{}, anyLine],
  ],
});
