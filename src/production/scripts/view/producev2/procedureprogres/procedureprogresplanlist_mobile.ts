/** The list of planned processes, from which work starts. */
import { headRules, lineRules } from '@/cards/caption-rules';
import type { Step } from '@/cards/card-rules';
import { anyLine, columnText, rowLinkOf, textIn, title, withPlaces } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { fillAddress, textOf } from '@/cards/row-cards';
import { t } from '@/shell/language';

const titles = ['主题', '申请人'];

const urgency: Step = ({ card, cell }) => void (card.showOrderUrgentLabel = textOf(cell('UrgentType')));

/** Loads material, reports, checks or hands out work. The column says in which rows, and what it is called. */
const workButton: Step = ({ card, item, column = {}, cell }) => {
  const label = columnText(column, cell, item);
  const url = column.mobileui?.linkurl;
  if (label) card.buttons.push({ caption: item.caption, text: t(label), url: url && fillAddress(url, cell) });
  return true;
};

listScript({
  cards: [
    [{ at: 0 }, rowLinkOf(1), urgency],
    [{ named: ['pShangliao', 'pHuiBao', 'pWLHY', 'scanAllocation'] }, workButton],
    [
      { caption: ['Subject', ...titles], when: ({ item }) => textIn(item).includes("<font color='red'>") },
      ({ item }) => void (item.type = 'html'),
      title,
    ],
    ...headRules({ titles, states: ['状态'] }),
    ...lineRules,
    [{ caption: '数量' }, withPlaces(Number)],
    [{}, anyLine],
  ],
});
