/** What the page for storage locations reads from the rows of its list. */
import type { ListCard } from '@/cards/card';
import type { CardRule, Step } from '@/cards/card-rules';
import { withZero } from '@/cards/card-steps';
import { t } from '@/shell/language';

/** What the list tells of a location. */
export interface StorageLocation {
  name?: string;
  /** How much room there is: "1" enough, "2" too little, "0" for an empty location. */
  status?: string;
  /** It is the one that the field holds. */
  checked?: boolean;
}

/** The first item of a card holds all that the card shows. */
export const locationOf = ({ fields }: ListCard) => (fields[0] ?? {}) as StorageLocation;

const take =
  (read: (text: string) => StorageLocation): Step =>
  ({ card, item }) => {
    card.fields = [{ ...locationOf(card), ...read(String(item.text ?? '')) } as ListCard['fields'][0]];
    return true;
  };

const captioned = (word: string): CardRule[0] => ({
  when: ({ item: { caption = '' } }) => caption.toLowerCase() === t(word).toLowerCase(),
});

export const locationRules: CardRule[] = [
  [{}, withZero],
  [captioned('状态'), take((status) => ({ status }))],
  [captioned('是否选中'), take((text) => ({ checked: Number(text) !== 0 }))],
  [captioned('库位名称'), take((name) => ({ name }))],
];
