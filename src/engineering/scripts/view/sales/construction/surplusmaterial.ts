/** The material that is left on a project: what is ticked is brought back. */
import { line, markupLink, picture, plainLine, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { rowsToTick, showToTick } from '@/engineering/material-choice';
import { calledLink } from '@/engineering/project-lists';
import { inUnitOfRow, withPagePlaces } from '@/engineering/task-cards';

listScript({
  cards: showToTick(
    rowsToTick([
      [{}, ({ item }) => void (item.uitype = '')],
      [{ column: 'productPhoto' }, picture],
      [{ column: 'protitle' }, title],
      [{ column: 'numleft' }, inUnitOfRow(withPagePlaces), plainLine],
      [{}, markupLink, calledLink('cell'), line],
    ]),
  ),
});
