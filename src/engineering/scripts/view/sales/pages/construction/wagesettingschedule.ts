/** The list of wages that construction work has earned. */
import type { Step } from '@/cards/card-rules';
import {
  conditionInRow,
  furtherStatus,
  line,
  ownLink,
  rowButtons,
  title,
  withZero,
} from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';
import { linkArguments } from '@/document/link-call';
import { measured } from '@/engineering/project-lists';

/** A link that the column describes as a call, for those who may read what it opens. */
const calledLink: Step = ({ item, column, cell }) => {
  const values = linkArguments(column?.formathtml ?? '', (name) => {
    const text = textOf(cell(name));
    return text === '0' ? '' : text;
  });
  const { text, url, isDetailsPower } = values ? app.CLinkHtml(...values) : {};
  if (text && url && isDetailsPower) Object.assign(item, { text, url, type: 'html' });
};

listScript({
  cards: [
    [{ column: ['Title', 'Username'] }, title],
    [{ column: ['ApprovalStatus', 'AcceptanceResult'] }, withZero, furtherStatus],
    [{ column: 'op' }, rowButtons('id', conditionInRow)],
    [{}, ownLink, measured, calledLink, line],
  ],
});
