/** How much there is of products, each counted in a unit of its own. */
import { addressValue, applicationRoot } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import { parseJson } from '@/shell/json';
import type { PageDocument } from '@/shell/page-document';

type Quantity = string | number;
export type ProductUnit = readonly [product: unknown, unit: unknown];

interface Entry {
  idInventory: unknown;
  idUnit: unknown;
  unitQuantity: Quantity;
}

const SERVICE = 'SYSN/view/sales/ladderPrice/MobileProduct.ashx?__msgId=GetInventoryNum&inventoryUnits=';
/** Servers refuse addresses that are much longer. */
const LONGEST = 2000;

const nameOf = ([product, unit]: ProductUnit) => `${String(product ?? '')}:${String(unit ?? '')}`;

/** The addresses that ask for all products, as few as will do. */
function addressesFor(products: readonly ProductUnit[]): string[] {
  const service = applicationRoot() + SERVICE;
  const addresses: string[] = [];
  let address = service;
  for (const name of products.map(nameOf).map(addressValue)) {
    const longer = address === service ? service + name : `${address},${name}`;
    if (address !== service && longer.length >= LONGEST) {
      addresses.push(address);
      address = service + name;
    } else address = longer;
  }
  return [...addresses, address];
}

async function entriesAt(address: string): Promise<Entry[]> {
  const options = { silent: true, dispensable: true, unguarded: true, loadingAnim: 0 } as const;
  const answer = await postWithoutAsking<PageDocument | undefined>(
    address,
    window.getParams(),
    options,
  ).catch(() => undefined);
  const { json } = (answer?.body ?? {}) as { json?: string };
  const entries = parseJson<Entry[]>(json);
  return Array.isArray(entries) ? entries : [];
}

/** Finds the quantity of a product in a unit; nothing where the server hasn't said. */
export type Stock = (...product: ProductUnit) => Quantity;

/** Asks the server for the stock. What it doesn't say stays empty, and the user isn't bothered. */
export async function askStock(products: readonly ProductUnit[]): Promise<Stock> {
  const entries = (await Promise.all(addressesFor(products).map(entriesAt))).flat();
  const quantities = new Map(
    entries.map(({ idInventory, idUnit, unitQuantity }) => [nameOf([idInventory, idUnit]), unitQuantity]),
  );
  return (...product) => quantities.get(nameOf(product)) ?? '';
}
