/** The list of what was found wrong when work was accepted. */
import type { Step } from '@/cards/card-rules';
import {
  conditionInRow,
  hidden,
  line,
  moreStatus,
  ownLink,
  plainLine,
  rowButtons,
  textIn,
  title,
  withUnit,
  withZero,
} from '@/cards/card-steps';
import { isShownInRow } from '@/engineering/project-lists';
import { buttonList } from '@/list/button-list';

/**
 * An empty state also yields true: the column is then settled without an empty label on the card.
 * Otherwise the page picks the ending of the class name from the text.
 */
const approval: Step = ({ card, item, page }) => {
  const text = textIn(item);
  return text ? card.status.push({ text, className: `list-status-${page.testStatus(text)}` }) > 0 : true;
};

// The rules with isShownInRow must stand above the one with hidden. A column that fails the
// condition falls through to hidden; in the other order it would be hidden in every row.
buttonList([
  [{ column: ['AcceptanceTitle', 'AcceptanceCate'] }, title],
  [{ column: 'RectificationStatus' }, withZero, moreStatus],
  [{ column: 'ApproveStatus', when: isShownInRow }, approval],
  [{ column: ['RectificationDate', 'RectificationCate'], when: isShownInRow }, plainLine],
  [{ column: ['ApproveStatus', 'RectificationDate', 'RectificationCate'] }, hidden],
  [{ column: 'TempSave' }, rowButtons('Id', conditionInRow)],
  [{}, ownLink, withUnit, line],
]);
