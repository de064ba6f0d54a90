import { categories, type Product } from '../company/products.ts';
import type { PageRequest } from '../framework/page.ts';

/** Whether a product belongs to the category that the user has chosen beside its list; without one, all do. */
export function isInCategory({ query }: PageRequest, { category }: Product): boolean {
  const chosen = query.get('idProductClass');
  return !chosen || categories[Number(chosen) - 1] === category;
}
