/** The workflows to choose from. */
import { headRules, inputButtons, lineRules } from '@/cards/caption-rules';
import { line } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [
    ...headRules({ titles: ['主题', '申请人'] }),
    [{ named: '按钮列', at: 7 }, inputButtons],
    ...lineRules,
    [{}, line],
  ],
});
