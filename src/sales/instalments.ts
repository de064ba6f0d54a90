/** The instalments in which a contract is paid. They are planned on a page that opens from the sheet after a save. */
import { lastNamed } from '@/document/form-fields';
import { fillTemplate } from '@/document/templates';
import { form } from '@/editor/editor-script';
import { dropsInstalments, keepInstalments } from '@/frame/sheet-plans';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';

/** The way in which a plan was made, and the field that keeps it. */
export interface PlanRecord {
  dbname: string;
  value: unknown;
}

const BY_PROGRESS = 2;

/** The last field of a name in the sheet. */
const fieldOf = (name: string): Field | undefined => lastNamed(form().commitLayerData.body.fields, name);

/** The address of the plan, with the values of the sheet. */
export const planAddress = (address: string): string =>
  fillTemplate(address, (name) => fieldOf(name) && (fieldOf(name)!.value ?? ''), { url: true, once: true });

/** Whether a field of the form may open. The instalments wait until those before are gone. */
export function mayOpen({ dbname }: Field): boolean {
  const mustWait = dbname === 'plan_hk' && dropsInstalments();
  if (mustWait) ui.toast(t('数据正在加载中，亲稍后~'));
  return !mustWait;
}

export function takePlan({ dbname, value }: PlanRecord): void {
  const [plan, way] = [fieldOf('plan_hk'), fieldOf(dbname)];
  if (!plan || !way) return;
  keepInstalments();
  plan.value = t('已设置');
  plan.text = t(Number(value) === BY_PROGRESS ? '按执行进度分期' : '按合同分期');
  way.value = value as Field['value'];
}
