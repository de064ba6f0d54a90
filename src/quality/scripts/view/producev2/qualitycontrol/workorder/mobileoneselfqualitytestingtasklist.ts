/** The list of work that those who did it are to inspect themselves. */
import { withPlaces } from '@/cards/card-steps';
import { leadingNumber } from '@/document/numbers';
import { taskList } from '@/quality/task-list';

taskList([{ caption: '数量' }, withPlaces((text) => (text ? leadingNumber(text) : NaN))]);
