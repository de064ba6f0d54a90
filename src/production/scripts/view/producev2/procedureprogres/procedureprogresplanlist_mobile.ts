/** The list of planned processes, from which work starts. */
import { columnButton, headRules, lineRules } from '@/cards/caption-rules';
import type { Step } from '@/cards/card-rules';
import { anyLine, rowLinkOf, textIn, title, withPlaces } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';

const titles = ['主题', '申请人'];

const urgency: Step = ({ card, cell }) => void (card.showOrderUrgentLabel = textOf(cell('UrgentType')));

listScript({
  cards: [
    [{ at: 0 }, rowLinkOf(1), urgency],
    // Material is loaded, work reported, checked or handed out.
    [{ named: ['pShangliao', 'pHuiBao', 'pWLHY', 'scanAllocation'] }, columnButton()],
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
