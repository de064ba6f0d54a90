/** What tells the packing of goods that come in from that of goods that go out. */
export interface StationKind {
  fromtype: string;
  /** The window messages with which a scan over the camera answers: a product, or the code of the package. */
  product: string;
  packageCode: string;
  /** The one with which goods are chosen from the list. */
  chosen: string;
  /** The folder of its server pages. */
  folder: string;
  noBill: string;
  noUnit: string;
  /** The station may be set to one kind of product in a package. */
  canForbidMixing?: boolean;
  /** The server looks at each serial number that a terminal scans, before it counts. */
  checksScannedSerials?: boolean;
}

export const inbound: StationKind = {
  fromtype: 'inpackworkbill',
  product: 'inpackworbillscan',
  packageCode: 'inpackCodebillscan',
  chosen: 'inpackworkbillSd',
  folder: 'InPackManage',
  noBill: '请选择入库单',
  noUnit: '请选择入库包装单位',
  canForbidMixing: true,
  checksScannedSerials: true,
};

export const outbound: StationKind = {
  fromtype: 'outpackworkbill',
  product: 'outpackworbillscan',
  packageCode: 'outpackCodebillscan',
  chosen: 'outpackworkbillSd',
  folder: 'OutPackManage',
  noBill: '请选择出库单',
  noUnit: '请选择出库包装单位',
};
