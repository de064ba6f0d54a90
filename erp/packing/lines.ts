/** The lines of the package that is being packed: products of its bill, or packages that go into it. */
import { loosePackages, type Package, type PackedLine, packingBills, unpacked } from '../company/packages.ts';
import { carried, type DetailColumn, info, input, quantityColumn, readList } from '../framework/details.ts';
import type { PageRequest } from '../framework/page.ts';

export interface StationLine {
  /** That of the bill's line, or of the package. */
  id: number;
  title: string;
  code: string;
  unit: string;
  quantity: number;
  /** How many there are to pack. */
  left: number;
  serials: string;
}

export const productLine = ({ id, product, quantity, serials }: PackedLine): StationLine => ({
  id,
  title: product.title,
  code: product.code,
  unit: product.unit,
  quantity,
  left: quantity,
  serials,
});

export const packageLine = ({ id, code, unit }: Package): StationLine => ({
  id,
  title: code,
  code: '',
  unit,
  quantity: 1,
  left: 1,
  serials: '',
});

/** The client takes the fourth cell for the key of a line. */
export const stationColumns = (isOut: boolean): DetailColumn<StationLine>[] => [
  info('Title', '产品名称', ({ title }) => title),
  info('order1', '产品编号', ({ code }) => code),
  { header: { dbname: 'unitname' }, cell: ({ unit }) => unit },
  carried('Id', ({ id }) => id),
  { header: { dbname: 'unit' }, cell: ({ unit }) => unit },
  { header: { dbname: 'left' }, cell: ({ left }) => left },
  input('Num1', '数量', ({ quantity }) => quantity, {
    ...quantityColumn,
    dbname: 'Num1',
    dynattributes: [{ n: 'max', v: '@left' }],
  }),
  input(isOut ? 'Xlh' : 'xlh', '序列号', ({ serials }) => serials, {
    uitype: 'serialnumberbox',
    autocomplete: { barico: true, barevent: { callback: 'url:PackSerials.ashx' } },
  }),
];

// What a request to the station says

export const goesOut = ({ path }: PageRequest) => path.toLowerCase().includes('outpackmanage');
export const packsProducts = (request: PageRequest) => request.text('IsProductPack') === '1';

/** The lines that can join the package. */
export function openLines(request: PageRequest): StationLine[] {
  const { company } = request;
  const bill = [company, goesOut(request), request.number('BillTitle')] as const;
  return packsProducts(request)
    ? unpacked(...bill).map(productLine)
    : loosePackages(...bill).map(packageLine);
}

/** Those that the station holds, by their keys, as the client posts them. */
export const heldLines = (request: PageRequest): Map<number, { quantity: number; serials: string }> =>
  new Map(
    readList(request.text('lvw')).map(({ Id, Num1, Xlh, xlh = Xlh }) => [
      Number(Id),
      { quantity: Number(Num1), serials: xlh ?? '' },
    ]),
  );

export const billOf = (request: PageRequest) =>
  packingBills(request.company, goesOut(request)).find(({ id }) => id === request.number('BillTitle'));
