/** The list of construction logs. */
import { conditionInRow, line, ownLink, rowButtons, title } from '@/cards/card-steps';
import { describedLink } from '@/engineering/project-lists';
import { isFilled, slashedLink } from '@/engineering/task-cards';
import { buttonList } from '@/list/button-list';

buttonList([
  slashedLink,
  [{ column: ['Title', 'CateName'] }, ownLink, title],
  [{ column: 'op', when: isFilled }, rowButtons('id', conditionInRow)],
  [{}, describedLink((template) => /\{@\w+\}/.test(template)), line],
]);
