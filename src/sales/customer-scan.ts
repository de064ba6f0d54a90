/** Who buys what is scanned, and with which invoice: the page over the camera learns it from its address. */
import { fieldsOf } from '@/document/form-fields';
import { form } from '@/editor/editor-script';
import { addressValue } from '@/shell/addresses';
import { windowDocument } from '@/shell/surface';

/** What the last field of a name holds. */
export function entered(...names: string[]): string {
  const fields = fieldsOf(form().bill.groups).flatMap((field) => field.children ?? field);
  return addressValue(fields.filter(({ dbname = '' }) => names.includes(dbname)).pop()?.value);
}

/** Forms call their customer by either name. */
export const customerPage = (page: string): string =>
  `${page}&company=${entered('company', 'Company')}&invoiceType=${entered('invoiceType')}`;

/** What goes with each code, on a page with such an address. */
export function customerInAddress(): { company: string; invoiceType: string } {
  const [, query = ''] = (windowDocument()?.url ?? '').split('?');
  const given = new URLSearchParams(query);
  return { company: given.get('company') || '0', invoiceType: given.get('invoiceType') || '0' };
}
