/** The packing station: goods of one bill are packed into labelled packages, before they come in or go out. */
import type { Group } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { packageCode, packingBills } from '../company/packages.ts';
import { call, callback, changes, places, run, saveButton } from '../framework/answers.ts';
import { detailList, OpenLines } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { leaf, treePage } from '../framework/tree.ts';
import type { Entry } from '../home/home.ts';
import { scanButton } from '../stock/form-parts.ts';
import { scanCode, stationCommands } from './scan.ts';
import { billOf, goesOut, heldLines, openLines, packsProducts, stationColumns } from './lines.ts';

/**
 * Runs the packing station for both directions, with the direction read from the path of the
 * request. One form handles opening, changed choices, scans and saving, and it builds its answer
 * from what the client posts, since the lines being packed are held by the client until they are
 * saved. A save turns them into a package of the company, clears the code field for the next one
 * and has the label printed. Before a save reaches the form, the serial numbers are compared with
 * those of the applications.
 */
const folders = ['InPackManage', 'OutPackManage'].map((folder) => `sysn/uview/stock/Pages/${folder}/`);

/**
 * The word that starts captions and messages: '出库' gives '出库单' and '请选择出库单'.
 */
const kindOf = (request: PageRequest) => (goesOut(request) ? '出库' : '入库');
const units = field.choices(['纸箱', '木箱', '托盘']);
/**
 * The values are compared as text later: '1' packs products, and anything else packs packages.
 */
const jobs = [
  { n: '产品打包', v: 1 },
  { n: '绑定父级包装', v: 0 },
];

/** Packages of a bill have a unit of its kind of goods, so the choices come with the bill. */
function groups(request: PageRequest, code = request.text('PackCode')): Group[] {
  const kind = kindOf(request);
  // Undefined until a bill is chosen. Incoming goods then get no units to choose from, while
  // outgoing ones have them from the start.
  const bill = billOf(request);
  const chosen = bill && { id: bill.id, title: bill.code };
  // The fallback applies when nothing is posted. A posted '0' is a non-empty string and therefore
  // true, so the job of packing packages survives.
  const isProductPack = request.text('IsProductPack') || 1;
  return [
    field.group('base', '打包信息', [
      field.field('radioboxs', 'IsProductPack', '作业类型', isProductPack, {
        source: { options: jobs },
        ...required,
        ...tells('ChooseWorkType'),
      }),
      field.link('BillTitle', `${kind}单`, chosen, 'Bills.ashx', { ...required, ...tells('OnBillChange') }),
      field.select(
        'packUnit',
        `${kind}包装单位`,
        request.text('packUnit'),
        bill || goesOut(request) ? units : [],
        required,
      ),
      field.text('PackCode', '包装码', code, {
        unit: scanButton('getIntoCkScanfPage', '1'),
      }),
      field.hidden('KuinPackMix', '1'),
      field.hidden('KuinPackNumCanUpdate', '1'),
      field.hidden('InPackAutoPrint', '1'),
      field.hidden('IsCheckXlh', '1'),
    ]),
    field.group('details', '包装明细', [
      field.addingButtons('commonbutton'),
      {
        ...detailList('lvw', '包装明细', stationColumns(goesOut(request)), new OpenLines('', [])),
        // The client itself asks for products, or for packages.
        notnull: 0,
      },
    ]),
  ];
}

/** The numbers that were entered for goods of an application have to be those that it names. */
function hasForeignSerials(request: PageRequest): boolean {
  // Only incoming goods are compared, and only while IsCheckXlh is posted as '1', the value that
  // the form gives it.
  if (goesOut(request) || request.text('IsCheckXlh') !== '1') return false;
  const expected = new Map(
    request.company.applications.flatMap(({ lines }) => lines.map(({ id, serials }) => [id, serials])),
  );
  // With 'A1,A2' expected, 'A1,A3' is foreign because of A3, while 'A1,' passes, as empty parts
  // are skipped. A line for which no numbers are expected can't be foreign.
  return [...heldLines(request)].some(([id, { serials }]) => {
    const known = expected.get(id)?.split(',').filter(Boolean) ?? [];
    return known.length > 0 && serials.split(',').some((number) => number && !known.includes(number));
  });
}

/**
 * All checks that can refuse come before the package is added, so a refused save leaves the
 * company's packages as they were.
 */
function save(request: PageRequest) {
  const { company } = request;
  const bill = billOf(request) ?? refuse(`请选择${kindOf(request)}单`);
  const held = heldLines(request);
  if (!held.size) refuse('请至少添加一条包装明细');
  const isOut = goesOut(request);
  // The id comes first, because a package without an entered code gets one made from it.
  const id = company.nextId();
  const code = request.text('PackCode') || packageCode(id);
  // Scanning a code makes the same check, but the code field can also be filled in by hand, and
  // another package may have taken the code since the scan.
  if (company.packages.some((one) => one.code === code)) refuse('该包装码已被使用');
  const packed = { id, code, isOut, bill: bill.id, unit: unitOf(request) };

  if (packsProducts(request)) {
    // The walk goes over the open lines and not the held ones, so a held line that is no longer
    // open drops out here and is noticed by the count below.
    const lines = openLines(request).flatMap(({ id, title, quantity: left }) => {
      const line = held.get(id);
      if (!line) return [];
      if (line.quantity > left) refuse(`${title}最多可打包${left.toFixed(places.number)}`);
      // A station line carries only texts, so the product itself is taken from the bill. This
      // relies on open lines having the ids of the bill's lines.
      const { product } = bill.lines.find((one) => one.id === id)!;
      return [{ id, product, ...line }];
    });
    // Three lines held and two found mean that one was packed in the meantime; nothing is saved
    // then.
    if (lines.length < held.size) refuse('明细已被打包，请删除后再保存');
    company.packages.push({ ...packed, lines });
  } else {
    // The same object is added to the company and set as the parent, since the detail page finds
    // the content by identity.
    const parent = { ...packed, lines: [] };
    company.packages.push(parent);
    for (const one of company.packages) if (held.has(one.id)) one.parent = parent;
  }
  // Asked only after the package was added. Before that, the lines just packed would still be open
  // and the bill could never be complete.
  const isComplete = packsProducts(request) && !openLines(request).length;
  const print = call('window.PackPrintTemplete', isOut ? 'outpack' : 'inpack', id, isComplete ? '1' : '0');
  // The next package has a code of its own.
  return callback(request, {
    ...changes(groups(request, ''), ['PackCode']),
    scripttext: `${call('ui.toast', '保存成功')};${print}`,
  });
}

/**
 * Without a valid choice there is no unit to store, so the save is refused.
 */
const unitOf = (request: PageRequest) =>
  units.find(({ v }) => v === request.number('packUnit'))?.n ?? refuse('请选择包装单位');

const stationForm = formPage({
  open: (request) => ({
    title: `${kindOf(request)}打包台`,
    groups: groups(request),
    cmdbuttons: [saveButton(), saveButton('保存并继续')],
  }),
  // The choice of units depends on the bill, so a new bill names that field as changed; a new job
  // names none.
  changed: (request) => changes(groups(request), request.event === 'OnBillChange' ? ['packUnit'] : []),
  scan: scanCode,
  save,
  others: stationCommands,
});

/** What is wrong with serial numbers is a question, which the client itself puts. */
const station: Page = (request) =>
  request.command === 'SysBillSave' && hasForeignSerials(request)
    ? '打包序列号不在入库申请序列号内'
    : stationForm(request);

const bills = (title: string, isOut: boolean) =>
  treePage(title, (company) => packingBills(company, isOut).map(({ id, code }) => leaf(id, code)));

/**
 * The label is found by the id in the query. The answer is copied with a new header, so the one
 * that run returned isn't altered.
 */
const label: Page = (request) => {
  const { code } =
    request.company.packages.find(({ id }) => id === Number(request.query.get('ord'))) ??
    refuse('该包装不存在');
  const answer = run(request, call('templatePrint', { code }));
  return { ...answer, header: { ...answer.header, pagesign: 'apptemplateprint' } };
};

/**
 * The folder isn't just an address: the station tells incoming from outgoing by its name.
 */
export const pages: Pages = {
  [`${folders[0]}PackWork_Mobile.ashx`]: station,
  [`${folders[1]}PackWork_Mobile.ashx`]: station,
  [`${folders[0]}Bills.ashx`]: bills('选择入库单', false),
  [`${folders[1]}Bills.ashx`]: bills('选择出库单', true),
  'sysn/view/comm/AppTemplatePrint.ashx': label,
};

export const entries: Entry[] = [
  { title: '入库打包', ico: 'receiving', url: 'sysn/uview/stock/Pages/InPackManage/PackWork_Mobile.ashx' },
  { title: '出库打包', ico: 'shipping', url: 'sysn/uview/stock/Pages/OutPackManage/PackWork_Mobile.ashx' },
];

export const english = {
  入库打包: 'Pack goods that come in',
  出库打包: 'Pack goods that go out',
  件: 'packages',
  木箱: 'Crate',
  托盘: 'Pallet',
  作业类型: 'Job',
  产品打包: 'Pack products',
  绑定父级包装: 'Pack packages',
  选择入库单: 'Please select what comes in',
  选择出库单: 'Please select what goes out',
  请选择包装单位: 'Choose a kind of package',
  请至少添加一条包装明细: 'Add at least one product',
  '明细已被打包，请删除后再保存': 'Some lines are packed by now: delete them first',
};

/**
 * Expects the first package to exist and to hold at least one product line.
 */
export const codes = ({ packages: [first] }: Company) => [
  { code: packageCode(90000001), title: '包装标签' },
  { code: first!.code, title: `包装：${first!.lines[0]!.product.title}` },
];
