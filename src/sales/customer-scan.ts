/** Who buys what is scanned, and with which invoice: the page over the camera learns it from its address. */
import { heldUnder } from '@/document/bill-values';
import { addressValue } from '@/shell/addresses';
import { windowDocument } from '@/shell/surface';

/** Forms call their customer by either name. */
export const customerPage = (page: string): string =>
  `${page}&company=${addressValue(heldUnder('company', 'Company'))}&invoiceType=${addressValue(heldUnder('invoiceType'))}`;

/** What goes with each code, on a page with such an address. */
export function customerInAddress(): { company: string; invoiceType: string } {
  const [, query = ''] = (windowDocument()?.url ?? '').split('?');
  const given = new URLSearchParams(query);
  return { company: given.get('company') || '0', invoiceType: given.get('invoiceType') || '0' };
}
