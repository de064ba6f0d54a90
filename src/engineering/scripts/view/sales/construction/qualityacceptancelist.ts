/** The list of what was accepted of the work on projects. */
import {
  beforeBlank,
  conditionInRow,
  furtherStatus,
  hidden,
  line,
  ownLink,
  plainLine,
  rowButtons,
  title,
  withUnit,
  withZero,
} from '@/cards/card-steps';
import { isShownInRow } from '@/engineering/project-lists';
import { buttonList } from '@/list/button-list';

// PlanTitle has two rules, and their order matters: where isShownInRow holds it becomes a line,
// and in other rows it falls through to hidden. Without the second rule the last one would show it
// after all.
buttonList([
  [{ column: ['AcceptanceTitle', 'LeaderName'] }, title],
  [{ column: ['ApprovalStatus', 'AcceptanceResult'] }, withZero, furtherStatus],
  [{ column: 'op' }, rowButtons('id', conditionInRow)],
  [{ column: 'PlanTitle', when: isShownInRow }, plainLine],
  [{ column: 'PlanTitle' }, hidden],
  [{ column: 'AcceptanceDate' }, beforeBlank, plainLine],
  [{}, ownLink, withUnit, line],
]);
