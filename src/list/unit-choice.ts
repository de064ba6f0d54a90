/** Products whose stock and price the user sees in another unit. */
import type { CardItem } from '@/cards/card';
import { addressValue, applicationRoot } from '@/shell/addresses';
import { parseJson } from '@/shell/json';
import { latest } from '@/shell/latest';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import type { ListPage } from './list-page';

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

interface Stock {
  idInventory: unknown;
  idUnit: unknown;
  unitQuantity: string | number;
}

const STOCK = 'SYSN/view/sales/ladderPrice/MobileProduct.ashx?__msgId=GetInventoryNum&inventoryUnits=';

/** The stock of a product in a unit; nothing when the server doesn't say. */
async function stockIn(product: unknown, unit: string): Promise<Stock['unitQuantity']> {
  const units = addressValue(`${String(product)}:${unit}`);
  const answer = await post<PageDocument>(applicationRoot() + STOCK + units, window.getParams()).catch(
    () => undefined,
  );
  const { json } = (answer?.body ?? {}) as { json?: string };
  const found = parseJson<Stock[]>(json)?.find(
    ({ idInventory, idUnit }) => String(idInventory) === String(product) && String(idUnit) === unit,
  );
  return found?.unitQuantity ?? '';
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
  await ask(stockIn(item.ord, unit), (quantity) => (item.kcNum = quantity), item);
}
