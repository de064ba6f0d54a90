/** What the forms of the store have in common. */
import type { Field } from '../../src/shell/page-document.ts';
import type { Warehouse } from '../company/warehouses.ts';
import { link, required } from '../framework/fields.ts';
import type { PageRequest } from '../framework/page.ts';

/** A button beside a place that scans it. */
export const scanButton = (name: string, ...args: string[]) =>
  `<img onclick="${name}(${['this', ...args.map((arg) => `'${arg}'`)].join()})">`;

/** The forms lie in folders of several depths: the client goes on from the root when there are too many steps up. */
const warehouses = `${'../'.repeat(8)}sysn/view/store/warehouse/WarehouseTree.ashx`;

export const warehouseField = (dbname: string, title: string, chosen?: Warehouse): Field =>
  link(dbname, title, chosen, warehouses, {
    ...required,
    remark: scanButton('getIntoCkScanfPage', '1'),
  });

/** The warehouse that a field of the form names. */
export const warehouseIn = (request: PageRequest, name: string): Warehouse | undefined =>
  request.company.warehouses.find(({ id }) => id === request.number(name));
