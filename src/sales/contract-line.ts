/** The page on which a line of a contract is edited. */
import type { EditorScript } from '@/editor/editor-script';
import { LineCalculation } from '@/editor/line-calculation';
import { ladderLine } from './ladder-line';
import { lineOfContract } from './line-matrix';

export function contractLine(): EditorScript {
  const line = ladderLine('contractdetail', (end) => new LineCalculation({ ...lineOfContract, end }));
  /** The quantity in the other unit keeps its decimals. */
  return { ...line, hooks: { ...line.hooks, contractmxedit: () => {} } };
}
