/** What a report that is scanned is made up of, until it is submitted: its lines, with a page to correct them. */
import { detailList, input, info, carried, OpenLines, readList } from '../framework/details.ts';
import { call, places, run } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import type { PageRequest, Pages } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import { folder } from '../production/process-reports.ts';

/**
 * The keys are also the names of the form fields that hold the quantities, and their order fixes
 * the order of the arguments in `showSums`.
 */
const kinds = { hgNum: '合格', fgNum: '返工', bfNum: '报废' };
type Kind = keyof typeof kinds;
const names = Object.keys(kinds) as Kind[];

export interface ReportLine {
  id: number;
  kind: Kind;
  quantity: number;
  /** The serial number of the piece, and its batch. */
  serial: string;
  batch: string;
}

/** Of each user who is reporting. */
const reports = records(() => new Map<string, ReportLine[]>());

/**
 * For a user without lines the empty array is returned but not stored, so a line pushed onto it
 * would be lost; `keepLines` has to store the result.
 */
export const linesOf = ({ company, session }: PageRequest): ReportLine[] =>
  reports(company).get(session.id) ?? [];
export const keepLines = ({ company, session }: PageRequest, lines: ReportLine[]) =>
  void reports(company).set(session.id, lines);

/** What the form holds beside them. */
export const enteredLines = (request: PageRequest): ReportLine[] =>
  names.flatMap((kind) => {
    // Each kind with a quantity above 0 becomes a line of its own, with the same serial number and
    // batch. 5 passed and 1 scrapped give two lines, which are not kept until `keepLines` gets
    // them.
    const quantity = request.number(kind);
    const [serial, batch] = [request.text('OriSeralNumberTxt'), request.text('BatchID')];
    return quantity > 0 ? [{ id: request.company.nextId(), kind, quantity, serial, batch }] : [];
  });

export const sumOf = (lines: ReportLine[], kind?: Kind): number =>
  lines.filter((line) => !kind || line.kind === kind).reduce((sum, { quantity }) => sum + quantity, 0);

/**
 * For 5 passed and 1 scrapped the client gets 6, 5, 0 and 1: the total, then the kinds in the
 * order of `names`.
 */
export const showSums = (lines: ReportLine[]): string =>
  call('RefreshSum', sumOf(lines), ...names.map((kind) => sumOf(lines, kind)), '', places.number);

/** Where the pieces of an order are chosen from, for the forms of reports. */
export const serialAddress = '../../AutoCompletes/XLHAutocomPage.ashx';

/**
 * `save` below reads `id`, `num1`, `OriSeralNumberTxt` and `BatchID` back by these names.
 */
const columns = [
  carried<ReportLine>('id', ({ id }) => id),
  info<ReportLine>('kind', '结果', ({ kind }) => kinds[kind], { uitype: 'none' }),
  input<ReportLine>('num1', '数量', ({ quantity }) => quantity.toFixed(places.number), {
    uitype: 'changenum',
    dbtype: 'number',
    min: 1,
  }),
  input<ReportLine>('OriSeralNumberTxt', '序列号', ({ serial }) => serial, {
    uitype: 'linkbox',
    url: serialAddress,
  }),
  carried<ReportLine>('BatchID', ({ batch }) => batch),
  info<ReportLine>('LineEnd', '', () => '', { uitype: 'none' }),
];

const details = formPage({
  open: (request) => ({
    title: '汇报明细',
    cmdbuttons: [],
    groups: [
      field.group('lines', '已汇总的数量', [
        detailList('lines', '汇报明细', columns, new OpenLines('', linesOf(request))),
      ]),
    ],
  }),
  save(request) {
    const posted = readList(request.text('lines'));
    // Goes through the kept lines, not the posted ones, so `kind` stays as it was and unknown rows
    // are ignored. A line that is not posted, or comes without a quantity, is dropped.
    const lines = linesOf(request).flatMap((line) => {
      const {
        num1,
        OriSeralNumberTxt: serial = '',
        BatchID: batch = '',
      } = posted.find(({ id }) => Number(id) === line.id) ?? {};
      return num1 ? [{ ...line, quantity: Number(num1), serial, batch }] : [];
    });
    keepLines(request, lines);
    return run(
      request,
      call('ui.toast', '保存成功'),
      call('app.sendMessage', 'scanfreportdetailcallback', ''),
      call('ui.close'),
    );
  },
});

/** The pieces of an order, by the numbers on their plates. */
const serials = listPage<number>({
  title: '选择序列号',
  // The list is the same 12 pieces whatever the request says; piece 4 is in batch B24-02.
  rows: () => Array.from({ length: 12 }, (_, place) => place + 1),
  search: (piece) => [serialOf(piece)],
  columns: [
    { dbname: 'codeProduct', caption: '序列号', value: serialOf },
    { dbname: 'codeBatchID', caption: '批号', value: (piece) => `B24-0${1 + (piece % 3)}` },
    { dbname: 'codeProductID', value: (piece) => piece },
  ],
});

/**
 * Piece 7 becomes SN2406007. It has to stay a function declaration, because `serials` above uses
 * it while the module loads.
 */
function serialOf(piece: number): string {
  return `SN2406${String(piece).padStart(3, '0')}`;
}

/**
 * The place in this array gives the id and the number of a machine, 1 and SB001 for the first. A
 * machine inserted before others shifts their ids. The names must differ, as `indexOf` finds the
 * first match.
 */
const machines = ['数控车床 CK6140', '立式加工中心 VMC850', '绕线机 RX-3', '压装机 YZ-20', '综合测试台 ZT-1'];

const machineChoice = listPage<string>({
  title: '选择生产设备',
  rows: () => machines,
  search: (machine) => [machine],
  columns: [
    { dbname: 'title', caption: '主题', value: (machine) => machine },
    { dbname: 'Machine', caption: '设备编号', value: (machine) => `SB00${machines.indexOf(machine) + 1}` },
    { dbname: 'ID', value: (machine) => machines.indexOf(machine) + 1 },
  ],
});

/**
 * `serialAddress` is relative: two folders up from `folder` it has to lead to the second address
 * here.
 */
export const pages: Pages = {
  [`${folder}ProcessReportScanfReportDetail_Mobile.ashx`]: details,
  'sysn/view/AutoCompletes/XLHAutocomPage.ashx': serials,
  [`${folder}ReportMachines.ashx`]: machineChoice,
};

export const english = {
  汇报明细: 'Lines of the report',
  已汇总的数量: 'Quantities so far',
  结果: 'Result',
  生产设备: 'Machine',
  选择生产设备: 'Select a machine',
  设备名称: 'Machine',
  设备编号: 'Machine number',
};
