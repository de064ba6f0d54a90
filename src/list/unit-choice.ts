/** Products whose stock and price the user sees in another unit. */
import type { CardItem } from '@/cards/card';
import { addressValue } from '@/shell/addresses';
import { latest } from '@/shell/latest';
import type { ListPage } from './list-page';
import { askStock } from './product-stock';

/** The item of a card that shows the unit, with its place and that of the price. */
export interface UnitItem extends CardItem {
  li: number;
  fi: number;
  pi: number;
}

export function openUnits(page: ListPage, item: CardItem, li: number, fi: number, items: CardItem[]): void {
  if (!item.canChange) return;
  const pi = Math.max(
    0,
    items.findIndex(({ dbname }) => dbname === '{@unitPrices}'),
  );
  page.productUnitData = Object.assign(item, { li, fi, pi });
  page.showUnitList = true;
}

const ask = latest();

export async function chooseUnit(page: ListPage, unit: string, name: string): Promise<void> {
  const { productUnitData: item, list } = page;
  if (!item) return;
  page.showUnitList = false;
  const card = list[item.li];
  const price = card?.fields[item.pi];
  item.value = name;
  if (price && typeof price.text === 'object') price.value = price.text[unit];
  const [button] = card?.buttons ?? [];
  if (button?.url) button.url = button.url.replace(/unit=[^&]*/, `unit=${addressValue(unit)}`);
  item.kcNum = '';
  await ask(askStock([[item.ord, unit]]), (stock) => (item.kcNum = stock(item.ord, unit)), item);
}
