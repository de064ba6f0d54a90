/** Contracts are written here: a new one, and one that nobody has approved yet. Products are scanned into both. */
import { randomUUID } from 'node:crypto';
import type { CallbackRecord, Field, PageDocument } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import type { Partner } from '../company/partners.ts';
import { invoiceTypes, priceFor, round } from '../company/prices.ts';
import { productByCode } from '../company/products.ts';
import { notShared } from '../company/sales.ts';
import { call, callWith, changedElsewhere, type Form, message, run, sheet } from '../framework/answers.ts';
import { OpenLines } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage, openLineOn } from '../framework/form.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { addPieces, type ContractLine, details, finalPrice, linesOf, type OpenContract, openedBy, priced, signOf, sumOf, totalOf } from './contract-lines.ts'; // prettier-ignore
import { taken } from './products.ts';

const customers = '../../../../sysn/view/sales/customer/CustomerList.ashx';

function formOf(opened: OpenContract, customer?: Partner): Form {
  const { contract } = opened;
  return {
    title: contract ? '合同修改' : '合同添加',
    value: contract?.id ?? '',
    tools: [],
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '合同主题', contract?.title ?? '', required),
        field.link('company', '客户', contract?.customer ?? customer, customers, {
          ...required,
          ...tells('CompanyChange'),
        }),
        field.select('invoiceType', '发票类型', 1, field.options(invoiceTypes)),
        field.date('date1', '签订日期', contract?.date ?? day(0), required),
        field.date('date2', '到期日期', contract?.end ?? day(180), required),
        // The client keeps the discount here that is granted on the whole contract.
        field.composite(
          'yhinfo',
          '',
          [
            ['yhtype', '0'],
            ['yhmoney', '0'],
            ['zk', '1'],
          ].map(([name, value]) => field.hidden(name!, value!)),
          { visible: false, nshow: false },
        ),
        signOf(opened),
      ]),
      details(opened),
    ],
  };
}

function remember(request: PageRequest, opened: OpenContract): OpenContract {
  request.session.forms.set(opened.lines.sign, opened);
  return opened;
}

/**
 * What was agreed with one customer doesn't hold for another: he gets the usual prices. The form posts them with its lines,
 * which may have other quantities by then.
 */
function pricesAnew({ contract, lines }: OpenContract): CallbackRecord {
  const prices = lines.lines
    .map((line) => priced(line, line.quantity))
    .map((line) => ({
      Id: line.id,
      PriceIncludeTax: line.price,
      PriceAfterTax: finalPrice(line),
      Money1: totalOf(line),
      MoneyAfterTax: totalOf(line),
    }));
  const command = contract ? 'UpdateContractBillDetailFields' : 'UpdateMobilContractDetailFields';
  return { scripttext: call(`window.${command}`, prices) };
}

/** Another customer was chosen; or lines were scanned, picked from the list or changed on their own page. */
function changed(request: PageRequest, opened: OpenContract): CallbackRecord {
  if (request.event === 'CompanyChange') return pricesAnew(opened);
  const key = request.number('addData');
  if (key) {
    const { product, unit } = taken(request.company, key);
    addPieces(request, opened.lines, product, unit.size);
  }
  return { newbill: { groups: [details(opened)] } };
}

const shared = {
  held: openedBy,
  changed,
  openLine: (request: PageRequest) => openLineOn(request, 'ContractMxEdit.ashx'),
  deleteLine: (request: PageRequest, { lines }: OpenContract) =>
    lines.remove(request.number('keyfieldvalue')),
};

const newContract = formPage<OpenContract>({
  ...shared,
  open(request) {
    // The way of payment was chosen anew, which ends the instalments that were planned.
    if (request.query.has('del')) {
      delete openedBy(request).instalments;
      return run(request);
    }
    return formOf(
      remember(request, { lines: new OpenLines<ContractLine>(randomUUID(), []) }),
      request.named(request.company.customers, 'company'),
    );
  },
  save: saveNew,
});

const changeContract = formPage<OpenContract>({
  ...shared,
  open(request) {
    const contract = request.named(request.company.sales.contracts) ?? refuse('该合同已被删除');
    const lines = linesOf(request, contract);
    return formOf(remember(request, { contract, lines: new OpenLines(randomUUID(), [...lines]) }));
  },
  save(request, opened) {
    const { contract, lines } = opened;
    if (!contract || !['待审批', '审批退回'].includes(contract.state)) return changedElsewhere(request);
    const changed = check(request, opened);
    linesOf(request, contract).splice(0, Infinity, ...lines.lines);
    Object.assign(contract, { ...changed, state: '待审批' });
    return '保存成功';
  },
});

/** What a contract holds, and what it comes to with the discount on the whole. */
function check(request: PageRequest, { lines: { lines } }: OpenContract) {
  const { customers } = request.company;
  const title = request.text('title') || refuse('请填写合同主题');
  const customer = customers.find(({ id }) => id === request.number('company')) ?? refuse('请选择客户');
  if (request.text('date2') < request.text('date1')) refuse('到期日期不能早于签订日期');
  if (!lines.length) refuse('请添加合同明细');
  for (const { product, quantity, price } of lines) {
    if (!(quantity > 0)) refuse(`数量必须大于0：${product.title}`);
    if (!(price >= 0)) refuse(`单价不正确：${product.title}`);
  }
  const total = sumOf(lines);
  const isRate = request.number('c_yhtype') === 1;
  const amount = round(isRate ? total * (request.number('c_zk') || 1) : total - request.number('c_yhmoney'));
  if (amount < 0) refuse('优惠金额不能超过总额');
  return {
    title,
    customer,
    date: request.text('date1'),
    end: request.text('date2'),
    amount,
    product: lines[0]!.product,
    left: new Map(lines.map(({ product, quantity }) => [product, quantity])),
  };
}

const INSTALMENTS = 2;

/** A new contract is saved with the way in which it is paid. */
function saveNew(request: PageRequest, opened: OpenContract): PageDocument | string {
  const { company } = request;
  const held = check(request, opened);
  if (!request.has('approver')) return sheet(request, '合同结算', settlement(request, opened, held.amount));
  if (!request.text('approver')) refuse('请选择审批人');
  const inParts = request.number('plan') === INSTALMENTS;
  const instalments = inParts ? opened.instalments : [{ share: 1, due: day(30) }];
  const { contracts } = company.sales;
  const id = Math.max(...contracts.map((one) => one.id)) + 1;
  const { lines } = opened.lines;
  const contract = {
    ...held,
    id,
    code: `HT${String(id).padStart(4, '0')}`,
    instalments: instalments ?? refuse('请设置分期计划'),
    sharing: notShared(),
    seller: company.user,
    state: '待审批' as const,
  };
  contracts.unshift(contract);
  linesOf(request, contract).splice(0, Infinity, ...lines);
  return '提交成功';
}

const plans = [
  { n: '一次性回款', v: 1 },
  { n: '分期回款', v: INSTALMENTS },
  { n: '开票自动收款', v: 3 },
  { n: '对账手动生成', v: 4 },
];

function settlement({ company }: PageRequest, { lines }: OpenContract, amount: number) {
  const plan = 'pages/contract/MobileContractPayback.ashx?type={@paybackstagetype}&money={@money1}';
  const managers = company.managers.map(({ id, name, department }) => ({
    id,
    title: `${name}（${department.title}）`,
  }));
  const stages: Field = field.link('plan_hk', '分期计划', undefined, `../${plan}&sign=${lines.sign}`, {
    visible: false,
  });
  return field.group('settlement', '合同结算', [
    field.money('money1', '合同总额', amount, readonly),
    field.select('plan', '收款计划', 1, plans, tells('HandlePlanTypeCallBack')),
    stages,
    field.select('CKAccModel', '对账方式', 1, field.choices(['按合同对账', '按开票对账']), {
      visible: false,
    }),
    field.hidden('paybackstagetype', 1),
    field.select('approver', '审批人', '', field.options(managers), required),
  ]);
}

// Scanning

const totals = ({ lines: { lines } }: OpenContract) => ({
  num1: round(lines.reduce((sum, { quantity }) => sum + quantity, 0)).toFixed(2),
  money1: sumOf(lines).toFixed(2),
});

const scanPage = formPage<OpenContract>({
  open(request) {
    const opened = openedBy(request);
    return {
      title: '扫描产品',
      tools: [],
      groups: [field.group('base', '扫描产品', [signOf(opened)])],
      script: `var ScanfItem=${JSON.stringify(totals(opened))}`,
    };
  },
  held: openedBy,
  scan(request, opened) {
    addPieces(request, opened.lines, productByCode(request.company, request.text('__currcodetext')), 1);
    return run(request, callWith('window.AddScanfItem', totals(opened)));
  },
});

// Prices by quantity

/** What a line costs when that many are bought. It stands on a form, or on a page of its own. */
const ladderPrice: Page = (request) => {
  const { query, session } = request;
  const [id, quantity] = [Number(query.get('rowId')), Number(query.get('quantity'))];
  const forms = [...session.forms.values()] as Partial<OpenContract>[];
  const line = forms
    .map(({ lines }) => (lines instanceof OpenLines ? lines.find(id) : undefined))
    .find((line) => line?.product);
  const known = line ?? refuse('该明细已被删除');
  /** A line that was changed on its own page brings its price. */
  const given = (name: string) => (query.has(name) ? Number(query.get(name)) : undefined);
  const price = given('priceIncludeTax') ?? priceFor(known.product, quantity).price;
  const discount = given('discount') ?? known.discount;
  const tax = 1 + (given('taxrate') ?? known.taxRate) / 100;
  const priced = { ...known, quantity, price, discount, concession: 0 };
  const ofLine = {
    ReturnPrice: round(price / tax),
    ReturnPriceTax: price,
    IsTaxWithScheme: known.product.scheme?.taxIncluded ?? false,
  };
  const ofForm = [
    {
      Id: id,
      Num1: quantity,
      PriceIncludeTax: price,
      PriceAfterTax: finalPrice(priced),
      Money1: totalOf(priced),
      MoneyAfterTax: totalOf(priced),
      Price1: round(price / tax),
      PriceAfterDiscount: round(finalPrice(priced) / tax),
      MoneyBeforeTax: round(totalOf(priced) / tax),
    },
  ];
  const response = query.get('__msgId') === 'DetailQuantityChange' ? ofLine : ofForm;
  return message(request, '获取产品价格方案数据！', { data: JSON.stringify({ response }) });
};

const folder = 'sysn/view/sales/contract/';

export const pages: Pages = {
  [`${folder}MobilContract.ashx`]: newContract,
  [`${folder}ContractBill.ashx`]: changeContract,
  [`${folder}ContractBillScan.ashx`]: scanPage,
  'sysn/view/sales/ladderPrice/MobileQuantityChange.ashx': ladderPrice,
};

export const entries: Entry[] = [{ title: '合同添加', ico: 'draft', url: `${folder}MobilContract.ashx` }];

export const english = {
  合同添加: 'New contract',
  合同修改: 'Change contract',
  请填写合同主题: 'Please enter what the contract is about',
  到期日期不能早于签订日期: 'The contract cannot end before it is signed',
  请添加合同明细: 'Please add lines',
  合同结算: 'Settlement',
  合同总额: 'Contract total',
  收款计划: 'Payment plan',
  分期计划: 'Instalments',
  分期回款: 'In instalments',
  请设置分期计划: 'Please set the instalments',
  一次性回款: 'At once',
  开票自动收款: 'With the invoice',
  对账手动生成: 'After reconciliation',
  对账方式: 'Reconciled by',
  按合同对账: 'The contract',
  按开票对账: 'The invoice',
};
