/** The list of what others do for projects. */
import type { Step } from '@/cards/card-rules';
import { furtherStatus, line, ownLink, plainLine, rowButtons, titleWith, withZero } from '@/cards/card-steps';
import { textOf } from '@/cards/row-cards';
import { asWritten } from '@/engineering/project-lists';
import { asItCame, inOwnUnit, inUnitOfRow, shareIn, slashedLink } from '@/engineering/task-cards';
import { buttonList } from '@/list/button-list';
import { t } from '@/shell/language';

/**
 * The bar ends at 100: a share of 120 gives 100, and text that yields no number gives 0. Void
 * makes the step return nothing, so plainLine still places the item.
 */
const progress: Step = ({ item, value }) =>
  void Object.assign(item, { uitype: 'progress', progress: Math.min(100, shareIn(textOf(value)) || 0) });

// The label of the button is put into the question, so 验收 asks 确定要验收该阶段吗？ The rule without a
// condition stays last, or it would take the columns that have rules of their own.
buttonList(
  [
    slashedLink,
    [{ column: 'title' }, titleWith('LeaderName')],
    [{ column: ['MaterialOrderStatus', 'AcceptanceStatus'] }, withZero, furtherStatus],
    [{ column: 'progress' }, progress, plainLine],
    [{ column: 'op' }, asWritten(rowButtons('id'))],
    [{ column: 'Workload' }, inUnitOfRow(asItCame), plainLine],
    [{ column: 'Manpower' }, inOwnUnit(asItCame), plainLine],
    [{}, ownLink, line],
  ],
  { question: (label) => t(`确定要${label}该阶段吗？`) },
);
