/** The work centres to choose from. */
import { lineRules, titled } from '@/cards/caption-rules';
import { hidden, line, withZero } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [[{}, withZero], titled('工作中心名称', '申请人'), [{ at: 0 }, hidden], ...lineRules, [{}, line]],
});
