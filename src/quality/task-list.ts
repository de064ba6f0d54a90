/** Lists of work that is to be inspected. */
import { headRules, inputButtons, lineRules, linkButtons, ownButtons } from '@/cards/caption-rules';
import type { CardRule } from '@/cards/card-rules';
import { day, line } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

/** They write quantities apart. */
export const taskList = (quantities: CardRule): void =>
  listScript({
    cards: [
      ...headRules(),
      [{ named: '按钮列', at: 7 }, inputButtons],
      [{ named: 'extBtn' }, ownButtons(linkButtons)],
      ...lineRules,
      quantities,
      [{ named: '日期' }, day],
      [{}, line],
    ],
  });
