/** The list of engineering projects. */
import type { Step } from '@/cards/card-rules';
import { hidden, line, ownLink, plainLine, textIn, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';
import { namedButtons, ownStatus } from '@/engineering/project-lists';
import { isFilled } from '@/engineering/task-cards';
import { toMarkup } from '@/shell/formatted-text';

/** Another column may hold a mark, as markup, that stands behind the title. */
const marked: Step = ({ item, column, cell }) => {
  const mark = column?.statusformathtml;
  if (!mark) return;
  // The item becomes html as a whole, so the plain title is turned into markup before the mark is
  // joined to it. Nothing is returned, so the title step still runs.
  Object.assign(item, { text: toMarkup(textIn(item)) + textOf(cell(mark.replace('@', ''))), type: 'html' });
};

const buttons: Step = ({ card, item }) => {
  // The caption of the column comes first in the spread, so a button that brings its own caption
  // keeps it.
  card.buttons.push(...namedButtons(item).map((button) => ({ caption: item.caption, ...button })));
  return true;
};

// A filled Approver is flagged as written and goes on to plainLine; an empty one falls through to
// hidden further down.
listScript({
  cards: [
    [{ column: 'Title' }, marked, title],
    [{ column: 'Charge' }, title],
    ownStatus('Status'),
    [{ column: 'btnCol' }, buttons],
    [{ column: 'Approver', when: isFilled }, ({ item }) => void (item.isWritten = true), plainLine],
    [{ column: ['Approver', '@ACSCOL'] }, hidden],
    [{}, ownLink, line],
  ],
});
