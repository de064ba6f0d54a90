/** What has been checked of the material of an order, and what still waits. */
import type { Placing, Step } from '@/cards/card-rules';
import { hidden, line, title, withZero } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';
import { links, pictureIn } from '@/production/material-cards';
import { t } from '@/shell/language';

const isChecked = (state: string) => state === t('已核验');

const state: Step = ({ card, cell }) => {
  const text = textOf(cell('checkstatus'));
  if (text) card.status.push({ text, className: `list-status-${isChecked(text) ? 'success' : 'ing'}` });
};

const waits = ({ card }: Placing) => card.status.some(({ text }) => !isChecked(text));

/** Checks the material of this row. */
const check: Step = ({ card, item, cell }) => {
  const column = 'orderDetailId';
  return (
    card.buttons.push({
      caption: item.caption,
      type: 'panel',
      text: 'nbsp',
      url: 'callback',
      commitText: 'Add',
      callback: 'CheckProMobileCallBack',
      itemIdIndex: card.sourceData.cols.findIndex(({ dbname }) => dbname === column),
      itemId: cell(column),
    }) > 0
  );
};

listScript({
  cards: [
    [{}, withZero],
    pictureIn('productPhoto'),
    [{ column: 'protitle' }, state, title],
    [{ column: 'RowNumber' }, check],
    [{ named: ['核验人员', '核验时间'], when: waits }, hidden],
    links,
    [{}, line],
  ],
});
