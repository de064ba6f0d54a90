/** The list of inspections of processes. */
import { headRules, lineRules, linkButtons, ownButtons } from '@/cards/caption-rules';
import { day, line, plainButtons } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [
    ...headRules({ states: ['状态', 'status', '结果'], report: { column: 2 } }),
    [{ named: 'extBtn', column: 7 }, plainButtons],
    [{ named: 'extBtn' }, ownButtons(linkButtons)],
    ...lineRules,
    [{ caption: '日期' }, day],
    [{}, line],
  ],
});
