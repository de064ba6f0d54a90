/** The list of wages that construction work has earned. */
import {
  conditionInRow,
  furtherStatus,
  line,
  ownLink,
  rowButtons,
  title,
  withZero,
} from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { calledLink, measured } from '@/engineering/project-lists';

// In the last rule the links and measured come before line, which puts the item on the card as the
// earlier steps have left it.
listScript({
  cards: [
    [{ column: ['Title', 'Username'] }, title],
    [{ column: ['ApprovalStatus', 'AcceptanceResult'] }, withZero, furtherStatus],
    [{ column: 'op' }, rowButtons('id', conditionInRow)],
    [{}, ownLink, measured, calledLink('column'), line],
  ],
});
