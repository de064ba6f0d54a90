/** What the forms of the store have in common. */
import type { Field } from '../../src/shell/page-document.ts';
import type { Warehouse } from '../company/warehouses.ts';
import { fromRoot } from '../framework/answers.ts';
import { link, required } from '../framework/fields.ts';
import type { PageRequest } from '../framework/page.ts';

/** A button beside a place that scans it. */
export const scanButton = (name: string, ...args: string[]) =>
  `<img onclick="${name}(${['this', ...args.map((arg) => `'${arg}'`)].join()})">`;

export const warehouseField = (dbname: string, title: string, chosen?: Warehouse): Field =>
  link(dbname, title, chosen, fromRoot('sysn/view/store/warehouse/WarehouseTree.ashx'), {
    ...required,
    remark: scanButton('getIntoCkScanfPage', '1'),
  });

/** The warehouse that a field of the form names. */
export const warehouseIn = (request: PageRequest, name: string): Warehouse | undefined =>
  request.company.warehouses.find(({ id }) => id === request.number(name));
