/** The lists of sales projects. */
import {
  button,
  captioned,
  captionedAtLeast,
  filledLine,
  hidden,
  plainLine,
  status,
  title,
} from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

/**
 * Titles of the two lists that have rules of their own below; they have to match the page's title
 * text.
 */
const waiting = '待审批项目';
const pool = '项目池';

// Rules tied to a title stand before the general ones for titles and lines; the rule without a
// condition closes the list.
listScript({
  cards: [
    [{ at: 1 }, captionedAtLeast('项目编号')],
    [{ at: 2 }, captionedAtLeast('发现日期')],

    [{ title: waiting, at: 1 }, hidden],
    [{ title: waiting, at: 5 }, status],
    [{ title: waiting, at: 6 }, captioned('下级审批人')],

    [{ title: pool, at: 1 }, captioned('项目编号'), plainLine],
    [{ title: pool, at: 2 }, status],
    [{ title: pool, at: 4 }, captioned('发现日期')],
    [{ title: pool, at: [7, 8, 9, 10] }, button],

    [{ at: [0, 5] }, title],
    [{}, filledLine],
  ],
});
