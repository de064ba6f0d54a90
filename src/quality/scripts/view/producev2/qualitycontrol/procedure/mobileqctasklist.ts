/** The list of processes that are to be inspected. */
import { withPlaces } from '@/cards/card-steps';
import { taskList } from '@/quality/task-list';

taskList([{ named: '数量' }, withPlaces()]);
