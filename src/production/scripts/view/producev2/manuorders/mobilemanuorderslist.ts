/** The list of production orders. */
import { headRules, plainLineRules } from '@/cards/caption-rules';
import type { Step } from '@/cards/card-rules';
import { cellInAnyCase, line, opensRow, pageOfRows } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import type { ColumnHeader } from '@/shell/page-document';

/** The right to open a row is named in letters of any case, too. */
const power: Step = ({ card }) => {
  const [first] = card.sourceData.cols as ColumnHeader[];
  card.sourceData.hasPower = cellInAnyCase(card)(String(first?.mobileui?.linkpower)) ?? true;
};

const drawnAsColumn: Step = ({ item, column }) => void (item.uitype = column?.uitype);

listScript({
  cards: [
    [{ at: 0 }, opensRow(pageOfRows), power],
    [{}, drawnAsColumn],
    ...headRules({ titles: ['主题', '申请人'], states: ['状态'] }),
    ...plainLineRules,
    [{}, line],
  ],
});
