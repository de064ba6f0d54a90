/*
 * Builds the page on which an order is read and no longer edited. The order form calls
 * orderDetails once it has found that the order cannot be changed; what comes back is a set of
 * groups with the head, the lines, the approvals, the notes of talks, payment and files, and the
 * buttons for what can still be done. The approval table is worked out from the order's state at
 * each call and is not stored. Nothing here changes the order.
 */
import type { Cell, Field, PageDocument } from '../../src/shell/page-document.ts';
import { orderKinds, orderTotal, type PurchaseOrder } from '../company/orders.ts';
import { currencies, invoiceTypes } from '../company/prices.ts';
import { form, places } from '../framework/answers.ts';
import { listToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import type { PageRequest } from '../framework/page.ts';
import { repliesTo, replyAddress } from '../office/replies.ts';
import { readColumns } from './lines.ts';
import { print, tool } from './tools.ts';

/**
 * The first match wins, and an unknown id gives an empty title instead of an error.
 */
const titleOf = (list: readonly { id: number; title: string }[], id: number) =>
  list.find((one) => one.id === id)?.title ?? '';

/** Of suppliers: where nobody answers, these do. Together with a contact's own number, they are longer than a line. */
const switchboards = ['051000001234', '051000001235', '051000001236'];

/** With separators, as it stands before a note of the budget too. */
const written = (order: PurchaseOrder) =>
  orderTotal(order).toLocaleString('en-US', {
    minimumFractionDigits: places.money,
    maximumFractionDigits: places.money,
  });

/** An order that was submitted, to read. */
export function orderDetails(request: PageRequest, order: PurchaseOrder): PageDocument {
  const { ord, state, supplier, contact, buyer, currency } = order;
  // A currency that is not in the list leaves the sign empty, so amounts still show, just without
  // one.
  const { sign = '' } = currencies.find(({ id }) => id === currency) ?? {};
  // Supplier and contact may both be missing; the name then falls back to empty text.
  const person = supplier?.contacts.find(({ id }) => id === contact);
  const { files } = request.company;
  // The value serves twice: as what the field holds and as the key with which the company's files
  // are looked up, here numbers with commas between them.
  const attached = (uitype: string, dbname: string, title: string, value: string): Field =>
    field.field(uitype, dbname, title, value, { files: files.posted(value) });

  // Both money fields carry the same total, but the second adds it as written text: with two
  // decimals, 1234.5 reads 1,234.50. Kind 1 is the first title in orderKinds, hence the minus 1.
  // The approval button exists just while the order waits, and details=1 in its address tells the
  // decision page to close afterwards. An empty remark gives way to the general notes.
  return form(request, {
    title: '采购详情',
    uistate: 'details',
    value: ord,
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '采购主题', order.title),
        field.money('money1', '采购金额', orderTotal(order), { fronttext: sign }),
        field.money('money2', '优惠后总额', orderTotal(order), { fronttext: sign, text: written(order) }),
        field.text('state', '状态', state),
        field.link('company', '供应商', supplier, '', {
          links: supplier && [
            {
              title: supplier.title,
              url: `../../../../sysn/view/store/supplier/SupplierContent.ashx?ord=${supplier.id}`,
            },
          ],
        }),
        field.text('person', '联系人', person?.name ?? ''),
        field.mobile('phone', '联系电话', [person?.phone ?? '', ...switchboards].join('/')),
        field.text('cgid', '采购编号', order.code),
        field.text('cateid', '采购人员', `${buyer.name}（${buyer.department.title}）`),
        field.date('Date3', '采购日期', order.date),
        field.text('delivery', '到货期限', order.delivery.replace(',', ' ~ ')),
        field.text('sort', '采购分类', orderKinds[order.kind - 1] ?? ''),
      ]),
      field.group('lines', '采购明细', [listToRead('caigoulist', readColumns, order.lines)]),
      field.group('approvals', '审批记录', [approvals(request, order)]),
      field.group('replies', '洽谈进展', [repliesTo(request, ord)]),
      field.group('payment', '结算信息', [
        field.text('bz', '币种', titleOf(currencies, currency)),
        field.number('hl', '汇率', order.rate.toFixed(places.rate), { uitype: 'text', dbtype: '' }),
        field.text('invoiceType', '发票类型', titleOf(invoiceTypes, order.invoiceType)),
        field.money('freight', '运费', order.freight, { fronttext: sign }),
      ]),
      field.group('files', '附件', [
        attached('uploadbox', 'papers', '附件', '1,2'),
        attached('picturebox', 'pictures', '图片', '3,4'),
      ]),
      field.group('notes', '备注', [field.formatted('intro', '', order.remark || notes, { title: '' })]),
    ],
    tools: [
      ...(state === '待审批'
        ? [tool('approve', '审批', 'approve', `?ord=${ord}&details=1`, 'CaiGouApprove.ashx')]
        : []),
      { ...tool('reply', '添加洽谈', 'update', ''), url: replyAddress(request, ord) },
      print(ord),
      tool('copy', '复制', 'copy', `?copy=${ord}`),
    ],
  });
}

/** What the purchase team has agreed with all suppliers. */
const notes =
  '<p>到货后<b>三日内</b>完成检验，不合格品由供应商取回。</p>' +
  '<ul><li>外包装须标明<span style="color:#c9281f">采购编号</span></li><li>随货附检验报告</li></ul>';

/**
 * Every state but the waiting one counts as decided, a cancelled order included; that one merely
 * loses the manager's opinion in the table.
 */
const isDecided = ({ state }: PurchaseOrder) => state !== '待审批';

/** Who has approved an order, and who is still to. */
function approvals({ company }: PageRequest, order: PurchaseOrder): Field {
  const { date, state } = order;
  // The order of managers matters: the general manager comes first, the head of the department
  // second. Both must exist, since reading the name of a missing one would throw.
  const [manager, head] = company.managers;
  const rows: Cell[][] = [
    [date, '部门审批', head!.name, '同意', ''],
    isDecided(order)
      ? [date, '总经理审批', manager!.name, '同意', state === '已作废' ? '' : '按计划到货']
      : ['', '总经理审批', manager!.name, '待审批', ''],
  ];
  // These captions stand in the same order as the cells of each row above. Adding a cell means
  // adding a caption at the same place.
  const captions = ['审批时间', '审批阶段', '审批人员', '审批结果', '审批意见'];
  const columns = captions.map((title, index) => ({
    header: { dbname: `approval${index}`, title },
    // Each column remembers its own place, so approval0 reads the time and approval3 the result.
    cell: (row: Cell[]) => row[index],
    shown: true,
  }));
  return listToRead('approvals', columns, rows);
}

/**
 * Keys must match the Chinese texts used above to the letter.
 */
export const english = {
  复制: 'Copy',
  部门审批: 'Department',
  总经理审批: 'General manager',
  添加洽谈: 'Add a note',
};
