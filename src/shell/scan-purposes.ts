/** What scanning is for: the host says it when it asks the user for the camera. */
import { t } from './language';
import type { PageDocument } from './page-document';
import { windowDocument } from './surface';

/** The document of a scan. Small scans without a bill or report have a title only. */
export interface ScanDocument extends Partial<PageDocument> {
  title?: string | null;
}

/** The first purpose counts whose test holds for the document's title. */
type Purpose = [test: (title: string) => boolean, text: string];

/** The title holds the word, is its translation, or is one of the English titles. */
const about =
  (word: string, ...english: string[]): Purpose[0] =>
  (title) =>
    title.includes(word) || title === t(word) || english.includes(title);

const billPurposes: Purpose[] = [
  [
    (title) => about('扫码质检', 'Code Scan for QI')(title) || title.includes(t('扫码质检')),
    '便于您使用该功能扫描采购单/质检任务码/产品码，用于关联采购、关联质检任务、质检明细信息录入',
  ],
  [about('项目添加'), '便于您使用该功能扫描产品码，用于项目添加项目明细录入'],
  [about('报价添加'), '便于您使用该功能扫描产品码，用于报价添加报价明细录入'],
  [about('合同添加'), '便于您使用该功能扫描产品码，用于合同添加合同明细录入'],
  [about('销售开单'), '便于您使用该功能扫描产品码，用于销售开单明细录入'],
  [about('采购添加'), '便于您使用该功能扫描产品码，用于采购添加采购明细录入'],
  [about('扫码入库'), '便于您使用该功能扫描产品码，用于直接入库明细录入'],
  [about('入库申请'), '便于您使用该功能扫描产品码，用于入库申请产品明细录入'],
  [about('仓库扫描'), '便于您使用该功能扫描仓库码，用于仓库信息录入'],
  [about('扫码出库'), '便于您使用该功能扫描产品码，用于直接出库明细录入'],
  [about('快递单扫描'), '便于您使用该功能扫描快递单号，用于快递单号录入'],
  [about('直接盘点'), '便于您使用该功能扫描产品码，用于盘点明细录入'],
  [about('产品追溯'), '便于您使用该功能扫描产品码，用于产品信息查询'],
  [about('预计划添加'), '便于您使用该功能扫描产品码，用于预计划明细录入'],
  [about('扫码汇报'), '便于您使用该功能扫描派工返工单码/工序码/周转码/序列号码/批号码，用于汇报信息录入'],
  [about('按单汇报'), '便于您使用该功能扫描派工单码/返工单码/周转码，用于按单汇报信息录入'],
  [about('生产人员扫描'), '便于您使用该功能扫描人员码，用于生产人员信息录入'],
  [about('工序扫描'), '便于您使用该功能扫描工序码，用于工序信息录入'],
  [about('直接领料'), '便于您使用该功能扫描产品码，用于领料明细信息录入'],
  [about('序列号录入', 'Select serial number'), '便于您使用该功能扫描序列号码，用于产品信息录入'],
  [about('预购添加'), '便于您使用该功能扫描产品码，用于预购添加预购明细录入'],
  [about('入库打包台'), '便于您使用该功能扫描包装码，用于产品信息查询'],
  [about('出库打包台'), '便于您使用该功能扫描包装码，用于产品信息查询'],
  [about('物料核验'), '便于您使用该功能，用于扫描派工单/返工单/工序码/产品码'],
  [about('上料明细'), '便于您使用该功能，用于扫描批号、序列号、出库明细码'],
  [about('任务分配'), '便于您使用该功能，用于扫描派工单码/返工单码/工序码/执行工序码/人员码/设备码'],
];

const reportPurposes: Purpose[] = [
  [
    (title) => about('入库')(title) || title.includes('Store-in'),
    '便于您使用该功能扫描采购单、生产退料单、生产废料单、派工单、返工单条码，用于入库信息查询',
  ],
  [
    (title) => about('出库', 'Ex-W')(title) || title.includes('Store-out'),
    '便于您使用该功能扫描领料单、合同、生产补料条码，用于出库信息查询',
  ],
  [
    (title) => title === t('库位选择') || title === 'Location selection',
    '便于您使用该功能扫描库位码，用于库位快速检索',
  ],
];

const otherPurposes: Purpose[] = [
  [about('库存查看'), '便于您使用该功能扫描仓库码、产品码，用于产品信息查询'],
];

function purposesFor({ body, title }: ScanDocument): [Purpose[], title: string] {
  if (body?.bill?.ui) return [billPurposes, billTitle(body.bill.ui.title ?? '')];
  if (body?.report) return [reportPurposes, body.report.caption || body.report.title || ''];
  return [otherPurposes, title ?? ''];
}

/** Some scans are named after scanning only: the page that starts them says what for. */
function billTitle(title: string): string {
  if (!['扫一扫', '扫描产品', '扫码汇报'].some((word) => title === word || title === t(word))) return title;
  const page = windowDocument()?.body;
  return page?.bill?.ui ? (page.bill.ui.title ?? '') : page?.report?.title || title;
}

export function getScanPermissionTips(document: ScanDocument): string {
  const [purposes, title] = purposesFor(document);
  const purpose = purposes.find(([test]) => test(title));
  return JSON.stringify({ title: t('相机/相册权限说明'), msg: purpose ? t(purpose[1]) : '' });
}
