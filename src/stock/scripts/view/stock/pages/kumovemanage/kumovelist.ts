/** The list of stock moves. */
import type { CellOf } from '@/cards/card-rules';
import { conditionInRow, jsonButtons, line, status, title, unless } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

/** A column's rule may name texts of its row, or be nothing but its own result. */
const readRule = (rule: string, cell: CellOf) => (rule.includes('@') ? conditionInRow(rule, cell) : rule);

listScript({
  cards: [
    [{ column: ['Title', 'UserName'] }, title],
    [{ column: 'Complete1Name' }, status],
    [{ column: 'opeart' }, jsonButtons],
    [{}, unless('none', readRule), line],
  ],
});
