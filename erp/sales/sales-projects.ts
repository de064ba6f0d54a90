/** Sales projects are entered here: what a customer may buy, and the workflow that leads there. */
import { randomUUID } from 'node:crypto';
import type { Group } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { round } from '../company/prices.ts';
import { type Product, productByCode, productById } from '../company/products.ts';
import { type Form, places, saveButton } from '../framework/answers.ts';
import { carried, type DetailColumn, detailList, info, input, openedForm, OpenLines, quantityColumn, readList } from '../framework/details.ts'; // prettier-ignore
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { changeQuantity, scanPageOf } from '../production/material-scan.ts';
import { taken } from './products.ts';
import { workflowOptions } from './project-phases.ts';

interface ProjectLine {
  id: number;
  product: Product;
  quantity: number;
  /** Without tax. */
  price: number;
  /** For how much the company should get one. */
  suggested: number;
  note: string;
}

type Lines = OpenLines<ProjectLine>;

const amountOf = ({ price, quantity }: ProjectLine) => round(price * quantity);
const money = { uitype: 'moneybox', numbit: places.money, cansave: 1 } as const;

const columns: DetailColumn<ProjectLine>[] = [
  carried('id', ({ id }) => id),
  carried('ProductID', ({ product }) => product.id),
  info('productPhoto', '产品图片', ({ product }) => `/pictures/${product.shape}.svg`, { cansave: 1 }),
  info('title', '产品名称', ({ product }) => product.title, { cansave: 1 }),
  info('order1', '产品编号', ({ product }) => product.code, { cansave: 1 }),
  { header: { dbname: 'unitname' }, cell: ({ product }) => product.unit },
  input('num1', '数量', ({ quantity }) => quantity, quantityColumn),
  input('price1', '未税单价', ({ price }) => price, { ...money, dbtype: 'salesprice' }),
  info('money2', '金额', amountOf, money),
  carried('pricejy', ({ suggested }) => suggested),
  carried('tpricejy', ({ suggested, quantity }) => round(suggested * quantity)),
  carried('intro', ({ note }) => note),
];

const details = (lines: Lines): Group =>
  field.group('details', '项目明细', [
    field.addingButtons('common'),
    detailList('chancelist', '项目明细', columns, lines, 'money2'),
  ]);

/** The cells of a line, as the form posts them. */
const readLine = (request: PageRequest, cell: (name: string) => string): ProjectLine => ({
  id: Number(cell('id')),
  product: productById(request.company, cell('ProductID')),
  quantity: Number(cell('num1')),
  price: Number(cell('price1')),
  suggested: Number(cell('pricejy')),
  note: cell('intro'),
});

function held(request: PageRequest): Lines {
  const lines = openedForm<Lines>(request);
  const text = request.text('chancelist');
  if (text) lines.take(readList(text).map((cells) => readLine(request, (name) => cells[name] ?? '')), request); // prettier-ignore
  return lines;
}

/** One that is there already counts up. */
function add({ company }: PageRequest, lines: Lines, product: Product, count: number): ProjectLine {
  const known = lines.lines.find((line) => line.product === product);
  const { price } = product;
  const terms = { price, suggested: round(price * 0.8), note: '' };
  const line = known ?? { id: company.nextId(), product, quantity: 0, ...terms };
  const more = { ...line, quantity: line.quantity + count };
  lines.put(more);
  return more;
}

const customers = '../../../../sysn/view/sales/customer/CustomerList.ashx';

function newProject(request: PageRequest): Form {
  const lines: Lines = new OpenLines(randomUUID(), []);
  request.session.forms.set(lines.sign, lines);
  return {
    title: '项目添加',
    tools: [],
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '项目主题', '', required),
        field.link(
          'company',
          '客户',
          request.named(request.company.customers, 'company'),
          customers,
          required,
        ),
        field.date('date1', '预计签约', day(30)),
        field.select('ProcId', '项目流程', '', workflowOptions(request), required),
        field.hidden('formsign', lines.sign),
      ]),
      details(lines),
    ],
  };
}

/** A line on a page of its own, as it stands on its card. The form takes from there all that the line has. */
function linePage(request: PageRequest): Form {
  const { id, product, quantity, price, suggested, note } = readLine(request, (name) => request.text(name));
  return {
    title: '编辑明细项',
    tools: [saveButton()],
    groups: [
      field.group('product', '产品信息', [
        field.text('title', '产品名称', product.title, readonly),
        field.text('order1', '产品编号', product.code, readonly),
        field.hidden('id', id),
        field.hidden('ProductID', product.id),
        field.hidden('productPhoto', `/pictures/${product.shape}.svg`),
        field.hidden('unitname', product.unit),
      ]),
      field.group('price', '价格信息', [
        field.number('num1', '数量', quantity, { ...required, unit: product.unit }),
        field.money('price1', '未税单价', price, required),
        field.money('money2', '金额', round(price * quantity), {
          ...field.tells(`client:HandleFieldFormul("money2",${places.money},${places.money},"",true)`),
        }),
        field.money('pricejy', '建议进价', suggested),
        field.money('tpricejy', '建议总价', round(suggested * quantity), readonly),
      ]),
      field.group('more', '其他信息', [field.lines('intro', '备注', note)]),
    ],
  };
}

const projectPage = formPage({
  open: newProject,
  held,
  changed(request, lines) {
    if (request.has('addData')) {
      const { product, unit } = taken(request.company, request.number('addData'));
      add(request, lines, product, unit.size);
    }
    return { newbill: { groups: [details(lines)] } };
  },
  openLine: linePage,
  deleteLine: (request, lines) => lines.remove(request.number('keyfieldvalue')),
  save(request, { lines }) {
    const { customers, sales, user } = request.company;
    const title = request.text('title') || refuse('请填写项目主题');
    const customer = customers.find(({ id }) => id === request.number('company')) ?? refuse('请选择客户');
    if (!request.text('ProcId')) refuse('请选择项目流程');
    if (!lines.length) refuse('请添加明细');
    for (const { product, quantity } of lines) if (!(quantity > 0)) refuse(`数量必须大于0：${product.title}`);
    const id = Math.max(...sales.projects.map((project) => project.id)) + 1;
    sales.projects.unshift({
      id,
      code: `XM${String(id).padStart(4, '0')}`,
      title,
      customer,
      date: day(0),
      keeper: user,
      stage: '初步接触',
      amount: round(lines.reduce((sum, line) => sum + amountOf(line), 0)),
    });
    return '保存成功';
  },
});

const scanPage = scanPageOf<Lines>({
  held,
  sign: ({ sign }) => sign,
  scan: (request, lines) =>
    add(request, lines, productByCode(request.company, request.text('__currcodetext')), 1),
  change: changeQuantity,
  price: ['price1', ({ product }) => product.price],
});

const folder = 'sysn/view/sales/project/';

export const pages: Pages = {
  [`${folder}Chance.ashx`]: projectPage,
  [`${folder}ChanceMobileBillScan.ashx`]: scanPage,
};

export const entries: Entry[] = [{ title: '项目添加', ico: 'engineering', url: `${folder}Chance.ashx` }];

export const english = {
  项目添加: 'Add project',
  项目主题: 'Project',
  预计签约: 'Expected to be signed',
  项目流程: 'Workflow',
  项目明细: 'Project lines',
  编辑明细项: 'Edit lines',
  建议进价: 'Suggested purchase price',
  建议总价: 'Suggested total',
  请填写项目主题: 'Please enter what the project is about',
  请选择项目流程: 'Please choose a workflow',
};
