/*
 * Shows address lists with differing columns through the control and checks the one address it
 * makes of them: the first row counts, numbers become text, and a missing column gives an empty
 * value.
 */
import { expect, it } from 'vitest';
import type { Cell } from '@/shell/page-document';
import { AddressControl } from './address-control';
import { openFakeForm } from './fake-form';

const show = (columns: string[], ...rows: Cell[][]) => {
  const listview = { headers: columns.map((dbname) => ({ dbname })), rows };
  return openFakeForm().show(AddressControl, { title: '收货地址', notnull: 1, listview }).addressData;
};

it('shows the first address, from whichever columns the form has', () => {
  const blank = { isTelDefault: false, receiver: '', mobile: '', phone: '', zip: '', address: '' };
  expect(show(['Receiver', 'IsTelDefault', 'Mobile'], ['陈建国', 1, 138], ['林晓燕'])).toEqual({
    ...blank,
    receiver: '陈建国',
    isTelDefault: true,
    mobile: '138',
  });
  // Both address columns are present, and the later one wins.
  expect(show(['address', 'Shipper', 'AllAddress'], ['a', 's', 'b'])).toMatchObject({
    receiver: 's',
    address: 'b',
  });
  // Columns without a row give no address.
  expect(show(['Receiver'])).toBeUndefined();
  expect(openFakeForm().show(AddressControl, {}).addressData).toBeUndefined();
});
