/** Machines that need repair. The form lists their parts, which are picked or scanned. */
import type { DocumentBody } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { answer, call } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { required } from '../framework/fields.ts';
import { listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { machines, work } from './machines.ts';
import { columns, type Kind, type Line, linesOf, pickingForm } from '../sales/after-sales.ts';

/** The first column names the part, also in the list from which parts are picked. */
const [id, title, ...others] = columns.filter(({ header }) => header.dbname !== 'contract');

const repair: Kind = {
  title: '设备维修添加',
  lines: '维修明细',
  list: 'bjlist',
  buttons: 'scan',
  head: () =>
    field.group('base', '基本信息', [
      field.select('equipmentId', '设备', 2, field.options(machines), required),
      field.lines('intro', '故障描述', ''),
    ]),
  columns: [title!, id!, ...others],
  save(request, lines) {
    const { repairs } = work(request.company);
    const parts = lines.map(({ product, quantity }) => `${product.title} ${quantity}${product.unit}`);
    repairs.unshift({
      id: repairs.length + 1,
      machine: machines.find(({ id }) => id === request.number('equipmentId')) ?? refuse('请选择设备'),
      title: [request.text('intro'), ...parts].filter(Boolean).join('，'),
      date: day(0),
      state: '待维修',
    });
  },
};

const partsOf = ({ company, query }: PageRequest): Line[] => linesOf(company, 1000 + Number(query.get('id')));

/** The parts of a machine. */
const parts = listPage<Line>({
  title: '设备部件',
  rows: (request) => partsOf(request),
  search: ({ product }) => [product.title, product.code],
  columns: repair.columns!.map(({ header: { dbname = '', title }, cell, shown }) => ({
    dbname,
    caption: dbname === 'title' ? '主题' : shown ? title : undefined,
    value: (line) => cell(line) as string | number,
  })),
});

/** A part that was scanned comes as a row of the form; what is none ends with a notice. */
const scanPart: Page = (request) => {
  const found = partsOf(request).find(({ product }) => product.barcode === request.query.get('num'));
  const data = found ? repair.columns!.map(({ cell }) => cell(found)) : call('ui.toast', '该设备没有此部件');
  return answer(request, { data } as DocumentBody);
};

const folder = 'extrasys/mesb/';

export const pages: Pages = {
  [`${folder}appRepair/repair`]: pickingForm(repair),
  [`${folder}appEquipment/structure`]: parts,
  [`${folder}appEquipment/structureScan`]: scanPart,
};

export const entries: Entry[] = [
  { title: '设备维修添加', ico: 'equipment', url: 'extrasys/mesb/appRepair/repair' },
];

export const english = {
  设备维修添加: 'Repair of a machine',
  维修明细: 'Lines of the repair',
  设备: 'Machine',
  设备部件: 'Parts of the machine',
  该设备没有此部件: 'This is no part of the machine',
};
