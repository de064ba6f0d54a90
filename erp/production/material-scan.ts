/** The page over the camera that scans into a form of production, and its codes from a terminal. */
import type { Product } from '../company/products.ts';
import { callWith, places, run } from '../framework/answers.ts';
import { carried, type DetailColumn, detailList, OpenLines, readList } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import type { Page, PageRequest } from '../framework/page.ts';

/** A line as the page over the camera knows it. */
export interface ScannedLine {
  id: number;
  product: Product;
  quantity: number;
}

const columns: DetailColumn<ScannedLine>[] = [
  carried('id', ({ id }) => id),
  carried('title', ({ product }) => product.title),
  carried('num1', ({ quantity }) => quantity),
];

interface Scanning<Opened> {
  /** What the form below holds, by its sign. */
  held(request: PageRequest): Opened;
  sign(opened: Opened): string;
  /** Takes a code; gives the line that has come of it. */
  scan(request: PageRequest, opened: Opened): ScannedLine;
  /** Takes a quantity that was changed over the camera; gives the line as it is now, if it is still there. */
  change(opened: Opened, id: number, quantity: number): ScannedLine | undefined;
  /** What one piece costs, where prices are shown: the name that the page knows it by, and how much it is. */
  price?: [name: string, of: (line: ScannedLine) => number];
}

/** For forms that hold nothing but their lines. */
export function changeQuantity<Line extends ScannedLine>(
  lines: OpenLines<Line>,
  id: number,
  quantity: number,
): Line | undefined {
  const line = lines.find(id);
  if (line && !Number.isNaN(quantity) && quantity !== line.quantity) lines.put({ ...line, quantity });
  return lines.find(id);
}

export function scanPageOf<Opened>({ held, sign, scan, change, price }: Scanning<Opened>): Page {
  const scanned = (request: PageRequest) => {
    const opened = held(request);
    const lines = readList(request.text('scanlist')).flatMap(
      ({ id, num1 }) => change(opened, Number(id), Number(num1)) ?? [],
    );
    return { opened, lines };
  };
  const summary = (lines: ScannedLine[]) => {
    const sum = (of: (line: ScannedLine) => number) => lines.reduce((sum, line) => sum + of(line), 0);
    return {
      num1: sum(({ quantity }) => quantity).toFixed(places.number),
      ...(price && { money1: sum((line) => price[1](line) * line.quantity).toFixed(places.money) }),
      listcount: lines.length,
    };
  };
  return formPage({
    open(request) {
      const name = sign(held(request));
      return {
        title: '扫描产品',
        tools: [],
        groups: [
          field.group('base', '扫描明细', [
            field.hidden('formsign', name),
            detailList('scanlist', '扫描明细', columns, new OpenLines<ScannedLine>(name, [])),
          ]),
        ],
        script: `var ScanfItem=${JSON.stringify(summary([]))}`,
      };
    },
    held: scanned,
    scan(request, { opened, lines }) {
      const line = scan(request, opened);
      const { id, product, quantity } = line;
      const all = [...lines.filter((one) => one.id !== id), line];
      return run(
        request,
        callWith('window.AddScanfItem', summary(all), {
          id,
          productPhoto: `/pictures/${product.shape}.svg`,
          title: product.title,
          num1: String(quantity),
          unitname: product.unit,
          ...(price && { [price[0]]: price[1](line) }),
        }),
      );
    },
    save: () => {},
  });
}
