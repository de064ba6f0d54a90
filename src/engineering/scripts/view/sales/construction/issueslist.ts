/** The list of what was found wrong when work was accepted. */
import type { Placing, Step } from '@/cards/card-rules';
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
import { buttonList } from '@/list/button-list';

/** The first attribute of the column says in which rows it is hidden; without one it is hidden in all. */
const isShown = ({ column, cell }: Placing) => {
  const [attribute] = column?.dynattributes ?? [];
  return attribute?.n === 'display' && conditionInRow(String(attribute.v ?? ''), cell) !== 'hidden';
};

const approval: Step = ({ card, item, page }) => {
  const text = textIn(item);
  return text ? card.status.push({ text, className: `list-status-${page.testStatus(text)}` }) > 0 : true;
};

buttonList([
  [{ column: ['AcceptanceTitle', 'AcceptanceCate'] }, title],
  [{ column: 'RectificationStatus' }, withZero, moreStatus],
  [{ column: 'ApproveStatus', when: isShown }, approval],
  [{ column: ['RectificationDate', 'RectificationCate'], when: isShown }, plainLine],
  [{ column: ['ApproveStatus', 'RectificationDate', 'RectificationCate'] }, hidden],
  [{ column: 'TempSave' }, rowButtons('Id', conditionInRow)],
  [{}, ownLink, withUnit, line],
]);
