/** The address that was chosen for a bill. It is changed through the bill's hidden link field. */
import { cellContent } from '@/document/cells';
import type { Cell, ListView } from '@/shell/page-document';
import AddressBox from './AddressBox.vue';
import { field } from './field';
import { FieldControl } from './field-control';
import { openAddresses } from './link-control';

export interface Address {
  /** Whatever the server writes for yes. */
  isTelDefault: unknown;
  receiver: string;
  mobile: string;
  phone: string;
  zip: string;
  address: string;
}

function addressOf({ headers }: ListView, row: Cell[]): Address {
  const valueOf = (...names: string[]) => {
    const places = (headers ?? []).flatMap(({ dbname = '' }, at) => (names.includes(dbname) ? [at] : []));
    // Where several columns fit, the last one counts.
    return cellContent(row[places[places.length - 1] ?? -1]).value || '';
  };
  return {
    isTelDefault: Boolean(valueOf('IsTelDefault')),
    receiver: String(valueOf('Receiver', 'Shipper')),
    mobile: String(valueOf('mobile', 'Mobile')),
    phone: String(valueOf('phone', 'Phone')),
    zip: String(valueOf('zip', 'Zip')),
    address: String(valueOf('address', 'AllAddress')),
  };
}

export class AddressControl extends FieldControl {
  takeDefaults(): void {}

  /** The first of the list is shown. */
  get addressData(): Address | undefined {
    const { listview } = this.datas;
    const [row] = listview?.rows ?? [];
    return row && addressOf(listview!, row);
  }

  addressClick(): void {
    openAddresses(this.datas.dbname === 'shipaddresslist' ? 'shipAddressClick' : 'adresssClick');
  }
}

export default field(AddressControl, AddressBox);
