/** The request after the lines of a form as the server has them; it carries the form as it stands. */
import type { BillValues } from './bill-values';

export const REFRESH = 'OnScanfChildrenRefresh';

export const refreshEnvelope = (values: BillValues) =>
  window.getParams(values, 'Bill', 'init', 'SYSBillFieldCallBack', REFRESH);

export const refreshValues = () =>
  Bill.NetVerGetBillCBParams().set('__billbackevent', REFRESH).set('__billid', '');

/** A form may have a field that marks a change of its lines. */
export const withMark = (values: BillValues): BillValues =>
  values.get('childrefreshEventbox') ? values.set('childrefreshEventbox', 1) : values;

/** What tells the server the lines as they stand here, before a page opens that works on them. */
export const valuesToStore = () => withMark(refreshValues());
