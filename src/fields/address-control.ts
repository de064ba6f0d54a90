/** The address that was chosen for a bill. It is changed through the bill's hidden link field. */
import { cellContent } from '@/document/cells';
import { FieldControl } from './field-control';
import { openAddresses } from './link-control';

export interface Address {
  isDefault: boolean;
  receiver: string;
  mobile: string;
  phone: string;
  zip: string;
  address: string;
}

export class AddressControl extends FieldControl {
  takeDefaults(): void {}

  /** The first of the list; nothing while there is none. */
  get address(): Address | undefined {
    const { headers, rows } = this.datas.listview ?? {};
    const row = rows?.[0];
    if (!row) return undefined;
    const valueOf = (...names: string[]) => {
      const places = (headers ?? []).flatMap(({ dbname = '' }, at) => (names.includes(dbname) ? [at] : []));
      // Where several columns fit, the last one counts.
      return cellContent(row[places[places.length - 1] ?? -1]).value || '';
    };
    return {
      isDefault: Boolean(valueOf('IsTelDefault')),
      receiver: String(valueOf('Receiver', 'Shipper')),
      mobile: String(valueOf('mobile', 'Mobile')),
      phone: String(valueOf('phone', 'Phone')),
      zip: String(valueOf('zip', 'Zip')),
      address: String(valueOf('address', 'AllAddress')),
    };
  }

  open(): void {
    openAddresses(this.datas.dbname === 'shipaddresslist' ? 'shipAddressClick' : 'adresssClick');
  }
}
