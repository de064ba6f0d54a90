/** The lists of payments to others. Their columns are known by their places. */
import type { CardRule, Step } from '@/cards/card-rules';
import { line, ownLink, status, title } from '@/cards/card-steps';

/** `action` places what can be done with a payment. */
export const payoutRules = (action: Step): CardRule[] => [
  [{ column: [0, 1] }, title],
  [{ column: 5 }, status],
  [{ column: 7 }, action],
  [{}, ownLink, line],
];
