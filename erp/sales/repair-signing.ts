/** The customer signs for a repair on the phone. */
import { detailList, info, OpenLines } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { type Line, linesOf } from './after-sales.ts';

/** The one that was worked on last. */
const repairOf = ({ company }: PageRequest) =>
  company.sales.repairs.find(({ state }) => state === '维修中') ?? refuse('没有待签收的维修单');

const columns = [
  info<Line>('title', '产品名称', ({ product }) => product.title),
  info<Line>('amount', '更换数量', () => '', { formathtml: '@used @unit' }),
  { header: { dbname: 'used' }, cell: ({ quantity }: Line) => quantity },
  { header: { dbname: 'unit' }, cell: ({ product }: Line) => product.unit },
];

const signing = formPage({
  open(request) {
    const { id, code, title, customer, fault } = repairOf(request);
    return {
      title: '维修签收',
      groups: [
        field.group('base', '基本信息', [
          field.text('code', '维修编号', code, readonly),
          field.text('title', '维修主题', title, readonly),
          field.text('customer', '客户', customer.title, readonly),
          field.text('fault', '故障描述', fault, readonly),
        ]),
        field.group('parts', '更换配件明细', [
          detailList(
            'mxlvw',
            '更换配件明细',
            columns,
            new OpenLines('', linesOf(request.company, id).slice(0, 2)),
          ),
        ]),
        field.group('signing', '客户签字', [field.field('sign', 'signature', '签名', '', required)]),
      ],
    };
  },
  save(request) {
    if (!request.text('signature')) refuse('请客户签名');
    repairOf(request).state = '已完成';
    return '签收成功';
  },
});

const address = 'sysn/view/sales/pages/repair/MobileRepairSignConfirm.ashx';

export const pages: Pages = { [address]: signing };
export const entries: Entry[] = [{ title: '维修签收', ico: 'draft', subject: 'service', url: address }];

export const english = {
  维修签收: 'Sign for a repair',
  更换配件明细: 'Replaced parts',
  更换数量: 'Replaced',
  客户签字: 'Customer',
  请客户签名: 'The customer has to sign',
  没有待签收的维修单: 'No repair waits to be signed for',
  签收成功: 'Signed',
};
