/** The list of tasks in production. */
import { headRules, inputButtons, lineRules } from '@/cards/caption-rules';
import { anyLine, rowLinkOf, withPlaces } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [
    [{ at: 0 }, rowLinkOf(1)],
    ...headRules({ titles: ['主题', '申请人'] }),
    [{ named: '物料核验', at: 8 }, inputButtons],
    [{ named: '按钮列', at: 9 }, inputButtons],
    ...lineRules,
    [{ caption: '数量' }, withPlaces(Number)],
    [{}, anyLine],
  ],
});
