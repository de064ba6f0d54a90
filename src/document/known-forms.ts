/** Forms that some rules concern, each recognised by its title: that of the page, or that of its bill. */
import { t } from '@/shell/language';

const titled =
  (form: string) =>
  (title?: string): boolean =>
    title === t(form);

const titledWith =
  (form: string) =>
  (title?: string): boolean =>
    Boolean(title?.includes(t(form)));

/** A line of a stocktaking, on a page of its own. */
export const isCountedLine = titled('盘点明细编辑');
export const isDirectStocktaking = titled('直接盘点');
/** Where goods are counted: a list of them, or a line of it. */
export const isCount = (title?: string): boolean =>
  [titledWith('直接盘点'), titled('盘点'), isCountedLine].some((isIt) => isIt(title));
export const isStocktakingPlan = titled('盘点计划添加');
/** Where quality checks are approved. */
export const isApproval = titled('审批执行');
export const isStockOutRequest = titled('出库申请');
/** Materials are taken out for an order: each product has its parts below it. */
export const isOrderPicking = titled('生产按单领料');
export const isPrePurchase = titledWith('预购添加');
export const isProcessReport = titled('工序汇报');
/** A report of work that begins with a scan. */
export const isScanReport = titledWith('扫码汇报');
export const isTaskAssignment = titled('任务分配');
export const isWageShareRule = titled('工资分摊规则');
