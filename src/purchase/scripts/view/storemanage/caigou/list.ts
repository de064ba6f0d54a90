/** The lists of purchase management: one page, whose address tells what it shows. */
import {
  button,
  captioned,
  line,
  linkByAction,
  linkButton,
  moreStatus,
  status,
  title,
  urgency,
} from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

/** Lists whose orders have been reviewed; all that wait for a review; goods that are due. */
const reviewed = ['stype=0', 'stype=3', 'stype=4', 'stype=5'];
const waiting = 'stype=1';
const due = 'stype=2';

listScript({
  cards: [
    [{}, linkByAction],
    [{ at: [0, 1] }, title],
    [{ url: reviewed, column: 'rkStatus' }, status],
    [{ url: reviewed, at: 5 }, button],
    [{ url: due, at: 6 }, button],
    [{ template: 'UrgentType' }, urgency],
    [{ url: waiting, at: 5 }, captioned('当前审批人')],
    [{ control: 'bill.button.link' }, linkButton],
    [{ template: 'cgSh1' }, moreStatus],
    [{}, line],
  ],
});
