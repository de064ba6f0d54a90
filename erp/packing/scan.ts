/** What is scanned, chosen and entered on the packing station. */
import { knownSerials, serialsInStock } from '../company/packages.ts';
import { productByCode } from '../company/products.ts';
import type { PageDocument } from '../../src/shell/page-document.ts';
import { call, callback, run } from '../framework/answers.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { serialPage } from '../stock/serials.ts';
import { goesOut, heldLines, openLines, packsProducts, stationColumns, type StationLine } from './lines.ts';

/** Has the client add lines; it knows their cells by the names of the columns in lower case. */
function addLines(request: PageRequest, lines: StationLine[]) {
  const columns = stationColumns(goesOut(request));
  const records = lines.map((line) =>
    Object.fromEntries(columns.map(({ header, cell }) => [header.dbname!.toLowerCase(), cell(line)])),
  );
  const add = 'window.ScanfResultAddList("add","lvw",__js_v_vr1,"id","Num1",0)';
  return run(request, `var __js_v_vr1=${JSON.stringify(records)};;${add}`);
}

/** A product comes with all that is left of it, or a package as a whole. */
export const scanCode = (request: PageRequest): PageDocument => {
  const code = request.text('__currcodetext');
  const name = packsProducts(request) ? productByCode(request.company, code).code : code;
  const line =
    openLines(request).find((one) => (one.code || one.title) === name) ??
    refuse(`该单据没有待打包的：${code}`);
  if (heldLines(request).has(line.id)) return run(request, call('ui.toast', `已在打包区：${line.title}`));
  return addLines(request, [line]);
};

const scanPackage = (request: PageRequest): PageDocument => {
  const code = request.text('PackCode');
  const isUsed = request.company.packages.some((one) => one.code === code);
  const problem = isUsed ? '该包装码已被使用' : /^BZ\d{8}$/.test(code) ? '' : '不是包装码';
  return run(request, call('window.ScanPackCode', problem ? 0 : 1, problem, code));
};

/** A row as the client posts it. */
interface Row {
  Id: number | string;
  Num1?: number | string;
  Xlh?: string;
}

const rowsIn = (request: PageRequest) => request.json<Row[]>('__currrowdatas') ?? [];

const takeChosen = (request: PageRequest): PageDocument => {
  const lines = new Map(openLines(request).map((line) => [line.id, line]));
  const chosen = rowsIn(request).flatMap(({ Id, Num1 }) => {
    const line = lines.get(Number(Id));
    return line ? [{ ...line, quantity: Math.min(line.quantity, Number(Num1) || 1) }] : [];
  });
  return addLines(request, chosen);
};

/** Numbers that aren't in stock leave the line. */
const checkSerials = (request: PageRequest): PageDocument => {
  const [{ Id, Xlh = '' } = { Id: 0 }] = rowsIn(request);
  const product = openLines(request).find(({ id }) => id === Number(Id))?.code ?? '';
  const stock = serialsInStock(request.company, product);
  const numbers = Xlh.split(',').filter(Boolean);
  const missing = numbers.filter((number) => !stock.includes(number));
  if (!missing.length) return callback(request, { scripttext: '' });
  const left = numbers.filter((number) => stock.includes(number)).join();
  return run(
    request,
    call('window.ListView.SVR_UpdateCellsValue', 'lvw', [request.number('__rowindex')], 'Xlh', left, false),
    call('ui.toast', `库存中没有序列号：${missing.join()}`),
  );
};

/** What the station asks for besides scanned codes, by the commands that it posts. */
export const stationCommands = {
  ScanPackCode: scanPackage,
  ScanfChildrenRefresh: takeChosen,
  XlhChangeCallBack: checkSerials,
};

const serials = serialPage(({ company }, code) => knownSerials(company).has(code));

export const pages: Pages = {
  'sysn/uview/stock/Pages/InPackManage/PackSerials.ashx': serials,
  'sysn/uview/stock/Pages/OutPackManage/PackSerials.ashx': serials,
};

export const english = {
  已在打包区: 'Already in the package',
  不是包装码: 'This is no package code',
  该单据没有待打包的: 'The bill has nothing to pack for',
  库存中没有序列号: 'Not in stock: serial number',
};
