/** What stays when the cards of a list are made anew. */
import { toRaw } from 'vue';
import type { CardField, DetailCard } from '@/document/detail-rows';

/**
 * A ticked card stays ticked. Fields that are on the screen keep their record as long as it says the same, and
 * with it their component: an input keeps the focus, and a hint that is on its way still finds its field.
 */
export function keepState(old: readonly DetailCard[], made: readonly DetailCard[]): void {
  const before = new Map(old.map((card) => [card.timeStamp, toRaw(card)]));
  for (const card of made) {
    const known = before.get(card.timeStamp);
    if (!known) continue;
    if (known.isChecked) card.isChecked = true;
    card.infos.pNum = kept(known.infos.pNum, card.infos.pNum);
    card.details = card.details.map((field, place) => kept(known.details[place], field));
  }
}

/** Other fields have no component that could lose anything, and no hint. */
function kept(old: CardField | undefined, made: CardField): CardField {
  const known = toRaw(old);
  if (!(known?.eventMsgName || known?.hint) || known.dbname !== made.dbname) return made;
  const names = Object.keys(made) as (keyof CardField)[];
  return names.every((name) => saysTheSame(known[name], made[name])) ? known : made;
}

function saysTheSame(one: unknown, other: unknown): boolean {
  if (one === other) return true;
  if (typeof one === 'object' && typeof other === 'object')
    return JSON.stringify(one) === JSON.stringify(other);
  // Fields write numbers with their decimals.
  return Boolean(one) && Boolean(other) && Number(one) === Number(other);
}
