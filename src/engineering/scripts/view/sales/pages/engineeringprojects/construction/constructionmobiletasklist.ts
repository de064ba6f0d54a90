/** The tasks of construction workers. On the second tab of their home stand their reports. */
import type { CardRule, Step } from '@/cards/card-rules';
import {
  conditionInRow,
  hidden,
  line,
  ownLink,
  plainLine,
  rowButtons,
  title,
  withUnit,
} from '@/cards/card-steps';
import { cardsBy } from '@/cards/list-script';
import { asWritten, ownStatus, reportCondition } from '@/engineering/project-lists';
import { inUnitOfRow, taskRules, withPagePlaces } from '@/engineering/task-cards';
import { buttonList } from '@/list/button-list';
import type { ListPage } from '@/list/list-page';
import { t } from '@/shell/language';

/**
 * The key column may be called id or Id, and names are compared exactly. The columns of the card
 * decide, so the step is built and run anew for each cell it is given.
 */
const buttons: Step = (placing) => {
  const hasKey = placing.card.sourceData.cols.some(({ dbname }) => dbname === 'id');
  return rowButtons(hasKey ? 'id' : 'Id', conditionInRow)(placing);
};

/**
 * The rule for labour pages stands before the shared task rules, so that it reaches
 * MaterialOrderStatus first.
 */
const tasks = cardsBy([
  [{ column: 'MaterialOrderStatus', when: ({ page }) => (page as ListPage).isLabor }, hidden],
  ...taskRules(asWritten(buttons), withPagePlaces),
]);

const reportRules: CardRule[] = [
  [{ column: ['ReportTitle', 'ReportUser'] }, title],
  ownStatus('ApproveStatusName'),
  [{ column: 'op' }, asWritten(rowButtons('id', reportCondition))],
  [{ column: ['RemainingWorkload', 'Completions'] }, inUnitOfRow(withPagePlaces), plainLine],
  [{}, ownLink, withUnit, line],
];
/**
 * Built once on loading, as tasks is, and used for every answer that needs it.
 */
const reports = cardsBy(reportRules);

// The tab is read again for each answer, so a change of tab changes the rules without a new
// script. Index 1 gives reports; any other value, undefined included, gives tasks.
buttonList((answer, page) => (page.groupIndex === 1 ? reports : tasks)(answer, page), {
  question: (label) => t(`确定要${label}该阶段吗？`),
});
