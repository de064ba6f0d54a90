/** The list of construction logs. */
import type { Step } from '@/cards/card-rules';
import { conditionInRow, line, ownLink, rowButtons, title } from '@/cards/card-steps';
import { fillAddress } from '@/cards/row-cards';
import { projectList } from '@/engineering/project-lists';
import { isFilled, slashedLink } from '@/engineering/task-cards';
import type { ColumnHeader } from '@/shell/page-document';

/** Columns describe their links as "script:app.CLinkHtml('title','address?ord='+@ord,1,1)". */
const describedLink: Step = ({ card, item, column, cell }) => {
  if (!column?.formathtml?.includes('script:app.CLinkHtml')) return;
  const [, address = ''] = column.formathtml.split(',');
  const start = address.replace("'+@", '{@').replace("'", '').replace('sysn', '').replace(' ', '');
  const template = `${start}}`;
  const [first] = card.sourceData.cols as ColumnHeader[];
  if (!/\{@\w+\}/.test(template) || template === first?.mobileui?.linkurl) return;
  Object.assign(item, { url: fillAddress(template, cell), type: 'html' });
};

projectList([
  slashedLink,
  [{ column: ['Title', 'CateName'] }, ownLink, title],
  [{ column: 'op', when: isFilled }, rowButtons('id', conditionInRow)],
  [{}, describedLink, line],
]);
