/** The list of reports on construction work. */
import type { Step } from '@/cards/card-rules';
import { line, ownLink, rowButtons } from '@/cards/card-steps';
import { textOf } from '@/cards/row-cards';
import { measured, ownStatus, reportCondition } from '@/engineering/project-lists';
import { buttonList } from '@/list/button-list';

/** Whoever reported stands behind each title. */
const titleWithUser: Step = ({ card, item, cell }) =>
  card.headers.push(item, { caption: '', text: textOf(cell('ReportUser')) }) > 0;

// A step that yields true settles its column. titleWithUser does so because push returns the new
// length, which is at least 1. The rule without a condition takes whatever columns are left, so it
// must stay last.
buttonList([
  [{ column: ['ReportTitle', 'ReportUser'] }, titleWithUser],
  ownStatus('ApproveStatusName'),
  [{ column: 'op' }, rowButtons('id', reportCondition)],
  [{}, ownLink, measured, line],
]);
