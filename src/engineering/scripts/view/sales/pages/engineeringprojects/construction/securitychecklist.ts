/** The list of the safety checks on a project. */
import type { Step } from '@/cards/card-rules';
import { furtherStatus, line, ownLink, rowButtons, title } from '@/cards/card-steps';
import { describedLink } from '@/engineering/project-lists';
import { buttonList } from '@/list/button-list';
import type { ColumnHeader } from '@/shell/page-document';

/** The pages of rows lie below the server's root. */
const fromRoot: Step = ({ card: { sourceData } }) => {
  const [first] = sourceData.cols as ColumnHeader[];
  if (/\{@\w+\}/.test(first?.mobileui?.linkurl ?? '')) sourceData.url = sourceData.url?.replace(/^\/?/, '/');
};

/** Buttons whose condition names a column that the list lacks: it is empty. */
const buttons: Step = (placing) => rowButtons('ID')({ ...placing, cell: (name) => placing.cell(name) ?? '' });

buttonList([
  [{ at: 0 }, fromRoot],
  [{ column: ['Title', 'CateName'] }, ownLink, title],
  [{ column: 'op' }, buttons],
  [{ column: 'ApprovalStatus' }, furtherStatus],
  [{}, describedLink(), line],
]);
