/** The request after the lines of a form as the server has them; it carries the form as it stands. */
import type { BillValues } from './bill-values';

const REFRESH = 'OnScanfChildrenRefresh';

export const refreshEnvelope = (values: BillValues) =>
  window.getParams(values, 'Bill', 'init', 'SYSBillFieldCallBack', REFRESH);

export const refreshValues = () =>
  Bill.NetVerGetBillCBParams().set('__billbackevent', REFRESH).set('__billid', '');

/** What tells the server the lines as they stand here, before a page opens that works on them. */
export function valuesToStore(): BillValues {
  const values = refreshValues();
  if (values.get('childrefreshEventbox')) values.set('childrefreshEventbox', 1);
  return values;
}
