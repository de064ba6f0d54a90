/** The list of construction plans. */
import { conditionInRow, hidden, rowButtons } from '@/cards/card-steps';
import { projectList } from '@/engineering/project-lists';
import { taskRules, withColumnPlaces } from '@/engineering/task-cards';

projectList([
  [{ column: '@ACSCOL' }, hidden],
  ...taskRules(rowButtons('id', conditionInRow), withColumnPlaces),
]);
