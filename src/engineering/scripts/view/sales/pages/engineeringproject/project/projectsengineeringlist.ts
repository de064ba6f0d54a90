/** The list of engineering projects. */
import type { Step } from '@/cards/card-rules';
import { hidden, line, ownLink, plainLine, textIn, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';
import { ownStatus } from '@/engineering/project-lists';
import { isFilled } from '@/engineering/task-cards';
import { parseJson } from '@/shell/json';

/** Another column may hold a mark, as markup, that stands behind the title. */
const marked: Step = ({ item, column, cell }) => {
  const mark = column?.statusformathtml;
  if (!mark) return;
  Object.assign(item, { text: textIn(item) + textOf(cell(mark.replace('@', ''))), type: 'html' });
};

interface ProjectButton {
  Name?: string;
  Url?: string;
}

const buttons: Step = ({ card, item: { caption, text } }) => {
  const list = parseJson<(ProjectButton | null)[]>(text);
  if (!Array.isArray(list)) return true;
  card.buttons.push(...list.map((button) => ({ caption, text: button?.Name, url: button?.Url })));
  return true;
};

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
