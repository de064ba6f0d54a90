/** The chips over the first tab of some lists, which choose statuses. */
import { parseJson } from '@/shell/json';
import type { ListPage } from './list-page';
import type { Condition } from './report-query';

const NAME = 'SCStatus';

/** Puts the chosen statuses into the filter that the first tab keeps; with "0" also into the one in force. */
export function renewStatusFilter({ sortData, productStatus }: ListPage, kind: '0' | '1'): void {
  const kept = parseJson<Condition[]>(sortData.conditionVal0) ?? [];
  const chosen = productStatus.flatMap(({ select }, place) => (select ? [place] : []));
  const others = kept.filter(({ n }) => n !== NAME);
  sortData.conditionVal0 = JSON.stringify([...others, { n: NAME, t: 'text', v: chosen.join(',') }]);
  if (kind === '0') sortData.conditionVal = sortData.conditionVal0;
}
