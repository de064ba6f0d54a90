/** The list of construction plans. */
import { conditionInRow, hidden, rowButtons } from '@/cards/card-steps';
import { taskRules, withColumnPlaces } from '@/engineering/task-cards';
import { buttonList } from '@/list/button-list';

buttonList([
  [{ column: '@ACSCOL' }, hidden],
  ...taskRules(rowButtons('id', conditionInRow), withColumnPlaces),
]);
