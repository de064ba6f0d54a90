/** The list of the safety checks on a project. */
import type { Step } from '@/cards/card-rules';
import { furtherStatus, line, ownLink, rowButtons, title } from '@/cards/card-steps';
import { fillAddress } from '@/cards/row-cards';
import { projectList } from '@/engineering/project-lists';
import type { ColumnHeader } from '@/shell/page-document';

const linkOfRows = (cols: readonly ColumnHeader[]) => cols[0]?.mobileui?.linkurl;

/** The pages of rows lie below the server's root. */
const fromRoot: Step = ({ card: { sourceData } }) => {
  const names = /\{@\w+\}/.test(linkOfRows(sourceData.cols as ColumnHeader[]) ?? '');
  if (names) sourceData.url = sourceData.url?.replace(/^\/?/, '/');
};

/** Buttons whose condition names a column that the list lacks: it is empty. */
const buttons: Step = (placing) => rowButtons('ID')({ ...placing, cell: (name) => placing.cell(name) ?? '' });

/** The address in a call such as "script:app.CLinkHtml('@Name','sysn/view/x.ashx?ord='+@ID,1,1)". */
const calledAddress = (call: string) =>
  `${(call.split(',')[1] ?? '').replace("'+@", '{@').replace("'", '').replace('sysn', '').replace(' ', '')}}`;

const calledLink: Step = ({ card, item, column, cell }) => {
  if (!column?.formathtml?.includes('script:app.CLinkHtml')) return;
  const link = calledAddress(column.formathtml);
  if (link === linkOfRows(card.sourceData.cols as ColumnHeader[])) return;
  Object.assign(item, { url: fillAddress(link, cell), type: 'html' });
};

projectList([
  [{ at: 0 }, fromRoot],
  [{ column: ['Title', 'CateName'] }, ownLink, title],
  [{ column: 'op' }, buttons],
  [{ column: 'ApprovalStatus' }, furtherStatus],
  [{}, calledLink, line],
]);
