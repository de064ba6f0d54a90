/** Link fields of certain forms, known by their names or titles: each has a rule that no other field has. */
import { fieldCallback } from '@/document/field-callback';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import type { ScannedItem } from './chosen-control';
import { formField } from './form';
import { billAddress, fillFromRow, fillWithQuantity } from './link-address';
import { LinkControl, plainTitle } from './link-control';

declare global {
  interface PageRoot {
    /** What the field of the work order held when it was opened. */
    oldWfpaid?: { val?: Field['value']; text?: Field['text']; position?: number };
  }

  interface FormHooks {
    /** Gives the address of the picker for storage locations. */
    dealWareHouse?(field: Field, position?: number): string | void;
    /** Looked for: stock is assigned to the lines of a stock-out. */
    kuoutmxedit?: unknown;
  }
}

/** The department of a claim for expenses is asked for on a later step, and may be one of several. */
class Department extends LinkControl {
  get required(): boolean {
    return super.required && !this.datas.isBxFirst;
  }

  missingMessage(): string {
    return super.missingMessage(formField('IsMultiDepartment_Html')?.title || this.label);
  }
}

/** Leads to a page of its own, for all rows together. */
class LoadedMaterials extends LinkControl {
  created(): void {
    super.created();
    this.datas.text = t('查看上料明细');
  }

  get hidden(): boolean {
    return super.hidden || Number(this.position) > 0;
  }

  get leadsOn(): boolean {
    return true;
  }
}

class AppointedTools extends LinkControl {
  get remark(): string {
    return this.datas.remark ?? '';
  }
}

/** The instalments in which a sum is paid back. */
class PaybackPlan extends LinkControl {
  protected takeTitles(): void {}

  get placeholder(): string {
    return this.readonly ? super.placeholder : t('请设置');
  }

  protected start(): void {
    const isAssigned = parseInt(String(window.newApp?.bottomTools?.info.price), 10) <= 0;
    if (this.opens && isAssigned) ui.toast(t('没有需要分配的金额，无法增加新的期次！'));
    else super.start();
  }
}

/** The stock that a line of a stock-out is taken from. */
class AssignedStock extends LinkControl {
  created(): void {
    super.created();
    const { datas } = this;
    if (datas.value) datas.text = t('已指定') + datas.value;
  }

  dealUrl(): string | undefined {
    const isStockOut = window.newApp?.fromtype === 'kuoutbill';
    return isStockOut ? billAddress(this.datas, this.position, fillFromRow) : super.dealUrl();
  }

  protected async request(url: string): Promise<void> {
    if (window.kuoutmxedit && /[?&]ck=0(?:&|$)/.test(url)) ui.toast(t('请先选择仓库'));
    else await super.request(url);
  }
}

class StorageLocation extends LinkControl {
  dealUrl(): string | undefined {
    return billAddress(this.datas, this.position, fillWithQuantity);
  }

  protected address(): string {
    const url = super.address();
    return window.dealWareHouse?.(this.datas, this.position) ?? url;
  }
}

/** The page puts the old process back when the new one can't be taken. */
class WorkOrderProcess extends LinkControl {
  protected start(): void {
    const { datas, position } = this;
    const page = window.newApp;
    if (page?.oldWfpaid) page.oldWfpaid = { val: datas.value || '', text: datas.text || '', position };
    super.start();
  }
}

/** The purchase or the task that a quality check is for has a scan of its own. */
class CheckedBill extends LinkControl {
  nextScan(): string {
    return `caigou_scanBillMessage_${Date.now()}`;
  }

  takeScan(item: ScannedItem): void {
    super.takeScan(item);
    if (fieldCallback(this.datas)) this.emit('listcallback', this.datas);
  }
}

class ParentStage extends LinkControl {
  takeDefaults(): void {
    super.takeDefaults();
    if (this.readonly) this.takeTitles();
  }
}

const links = new Map<string | undefined, typeof LinkControl>([
  ['BtnAppointTools', AppointedTools],
  ['Department', Department],
  ['MaterialUseListLink', LoadedMaterials],
  ['WFPAID', WorkOrderProcess],
  ['WareHousePositionID', StorageLocation],
  ['plan_hk', PaybackPlan],
  ['zdNum1', AssignedStock],
]);

const titledLink = (title = ''): typeof LinkControl | undefined => {
  if (title === t('上级阶段')) return ParentStage;
  return ['关联采购', '关联质检任务'].some((words) => title.includes(t(words))) ? CheckedBill : undefined;
};

export const specialLink = (field: Field) => links.get(field.dbname) ?? titledLink(plainTitle(field));
