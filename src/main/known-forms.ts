/**
 * Forms that are known by their titles or their lists, whichever server page sends them: approvals show the lists of all
 * rooms. What such a form has beside others loads only for it. A private script that brings the page of its form counts
 * before.
 */
import { fieldsOf } from '@/document/form-fields';
import { titleOf } from '@/document/titles';
import type { FormKind } from '@/editor/form-kind';
import { t } from '@/shell/language';
import { beginAnew } from '@/shell/lost-scripts';
import type { PageDocument } from '@/shell/page-document';

type Load = () => Promise<FormKind>;

const expenses: Load = async () => {
  const { ExpensePage, ExpenseView } = await import('@/finance/expense-page');
  return { page: ExpensePage, view: ExpenseView };
};
const purchase: Load = async () => ({ page: (await import('@/purchase/purchase-form')).PurchaseForm });
const stock: Load = async () => ({ page: (await import('@/stock/stock-page')).StockPage });
const processReport: Load = async () => ({
  page: (await import('@/reporting/process-page')).ProcessReport,
});
const processes: Load = async () => ({ page: (await import('@/reporting/process-page')).ProcessForm });
const picking: Load = async () => ({ page: (await import('@/production/order-picking')).OrderPicking });
const inspectionLines: Load = async () => ({
  page: (await import('@/quality/lines-page')).InspectionLines,
});
const construction: Load = async () => ({
  page: (await import('@/engineering/construction-report')).ConstructionReport,
});
const projectMaterial: Load = async () => ({
  page: (await import('@/engineering/project-material')).ProjectMaterial,
});
const countedLine: Load = async () => (await import('@/stocktaking/counted-line')).countedLineForm;
const vehicles: Load = async () => ({ page: (await import('@/equipment/vehicle-form')).VehicleForm });

type SalesForms = typeof import('@/sales/sales-forms');
const sales =
  (name: keyof SalesForms): Load =>
  async () => ({ page: (await import('@/sales/sales-forms'))[name] });

type ProjectForms = typeof import('@/engineering/project-forms');
const projects =
  (name: keyof ProjectForms): Load =>
  async () => ({ page: (await import('@/engineering/project-forms'))[name] });

const titles: Record<string, Load> = {
  费用报销添加: expenses,
  费用报销修改: expenses,
  费用申请添加: expenses,
  费用申请修改: expenses,
  费用报销审批: expenses,
  报销出账: expenses,
  入库申请: stock,
  出库申请: stock,
  发货申请: stock,
  调拨审批: stock,
  调拨出库: stock,
  调拨入库: stock,
  直接入库: stock,
  直接出库: stock,
  工序汇报: processReport,
  生产按单领料: picking,
  质检明细: inspectionLines,
  盘点明细编辑: countedLine,
  合同添加: sales('ContractForm'),
  报价添加: sales('QuotationForm'),
  报价复制: sales('QuotationForm'),
  报价修改: sales('QuotationForm'),
  正式报价: sales('QuotationForm'),
  销售开单: sales('QuotationForm'),
  销售退货添加: sales('ReturnForm'),
  项目添加: projects('ProjectForm'),
  项目领料添加: projectMaterial,
};

/** Orders and requests say more in their titles. */
const purchases = ['采购添加', '预购添加'];

const lists: [names: RegExp, load: Load][] = [
  [
    /^(?:BxDetailList|DetailSharingList|paysqList|appPaylist|BxApproveDetailList|bxlist|ghlistlvw|DirectMoneyGroupList|Bankin2|bankout2|payBackSureList)$/,
    expenses,
  ],
  [/^(?:caigoulist|yujihualist|shouhuolist)$/, purchase],
  [/^(?:ConstructionReport(?:MaterialList|LaborCost)|ConstructionMachinerysList)$/, construction],
  [/^(?:QualityAcceptanceList|SecurityCheckList)$/, projects('SiteInspection')],
  [/^ProcessInfoListView$/, processes],
  [/^(?:nextnodeList|proList)$/, sales('RepairForm')],
  [/^VehicleDetailsLvw$/, vehicles],
  // Who does a process, on a form that has no list of them.
  [/^CateName$/, processes],
];
/** Older documents name the kinds of their lists. */
const expenseKinds = /paybxlist|payjk/;

function find({ url = '', body }: PageDocument): Load | undefined {
  const title = titleOf(body.bill);
  const fields = fieldsOf(body.bill?.groups);
  if (/\/finan?ce/i.test(url) || fields.some(({ uitype = '' }) => expenseKinds.test(uitype))) return expenses;
  const titled = Object.keys(titles).find((one) => t(one) === title);
  if (titled) return titles[titled];
  if (purchases.some((one) => title.includes(t(one)))) return purchase;
  return lists.find(([names]) => fields.some(({ dbname = '' }) => names.test(dbname)))?.[1];
}

export function knownForm(document: PageDocument): Promise<FormKind> | undefined {
  const load = find(document);
  return load?.().catch(beginAnew);
}
