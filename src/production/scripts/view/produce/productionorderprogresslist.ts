/** The list that shows how far production orders are. */
import { headRules, lineRules } from '@/cards/caption-rules';
import { line } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [...headRules({ titles: ['主题', '申请人'], states: ['状态'] }), ...lineRules, [{}, line]],
});
