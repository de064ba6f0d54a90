/** The list of inspections of purchased goods. */
import {
  followedBy,
  hidden,
  line,
  linkButton,
  opensCell,
  status,
  title,
  withoutMarkup,
} from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { t } from '@/shell/language';

const steps = ['审批', '申请'];

listScript({
  cards: [
    [{ column: [0, 1] }, withoutMarkup, title],
    // Where all wait for an approval, the state names who is to give it.
    [{ column: 4, url: 'ApproveStatus=2' }, followedBy(9), line],
    [{ column: 4 }, withoutMarkup, status],
    [
      { column: 5, when: ({ item }) => steps.some((step) => String(item.text).includes(t(step))) },
      opensCell(7),
      linkButton,
    ],
    [{ column: 5 }, hidden],
    [{}, line],
  ],
});
