/** The material that is left over in the workshop: what is ticked is loaded for an order. */
import type { ListCard } from '@/cards/card';
import type { Step } from '@/cards/card-rules';
import { line, rounded, title, withUnit, withZero } from '@/cards/card-steps';
import { cardsBy, listScript } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';
import { answerWithTicked } from '@/list/choosing';
import type { ListPage } from '@/list/list-page';
import { links, pictureIn } from '@/production/material-cards';
import { t } from '@/shell/language';
import type { ColumnHeader } from '@/shell/page-document';

/** The cells that the format of a column names, one behind the other. */
const joinedCells: Step = ({ card, item, column, cell }) => {
  const names = column?.formathtml?.match(/@\w+/g);
  if (!names) return;
  const cellText = (name: string) => {
    const named = (card.sourceData.cols as ColumnHeader[]).find(({ dbname }) => dbname === name);
    const text = textOf(cell(name));
    return named && Bill.isSupportFormatNumber(named) ? Bill.FormatDecimalStr(named, text) : text;
  };
  item.text = names.map((name) => cellText(name.slice(1))).join('');
};

const makeCards = cardsBy([
  [{}, withZero],
  pictureIn('ProductPictureUrl'),
  [{ column: 'protitle' }, title],
  links,
  [{}, joinedCells, rounded, withUnit, line],
]);

/** A link is open to those who may see the document itself. */
const linkForReaders: typeof app.CLinkHtml = (title, address, _listRight, detailRight) => {
  const isDetailsPower = String(detailRight) === '1';
  return {
    ...(title && { text: title }),
    ...(address && isDetailsPower && { url: window.getvirurl(address) }),
    isListPower: true,
    isDetailsPower,
  };
};

listScript<ListPage & { list: ListCard[] }>({
  cards(answer, page) {
    app.CLinkHtml = linkForReaders;
    page.showListItemCheck = true;
    page.cfmBtnEventText = t('选好了');
    return makeCards(answer, page);
  },
  hooks: { listTopbarBtnSave: () => answerWithTicked(window.newApp as ListPage) },
});
