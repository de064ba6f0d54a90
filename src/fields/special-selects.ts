/** Single choices of certain forms, known by their names: each has a rule that no other field has. */
import { decodeCell, isEncoded } from '@/document/cells';
import { clone } from '@/shell/clone';
import { t } from '@/shell/language';
import { callService } from '@/shell/native';
import { openPage } from '@/shell/open-page';
import type { Field, FieldOption, FieldSource } from '@/shell/page-document';
import { formTitle } from './form';
import { locationProblem } from './opening-checks';
import { hasValue, optionsOf } from './options';
import { awaitMessage, findLater } from './present-fields';
import { SelectControl, withoutTags } from './select-control';

declare global {
  interface Window {
    /** The options of the collection plan as they came: the confirmation sheet makes that field's options from them. */
    plan_source?: FieldSource;
  }
  interface PageRoot {
    /** Wages are shared out here. What fields elsewhere say of this page is left out. */
    sharesWages?: boolean;
  }
}

class CollectionPlan extends SelectControl {
  created(): void {
    super.created();
    window.plan_source = clone(this.datas.source);
  }
}

class AcceptanceSort extends SelectControl {
  takeDefaults(): void {
    const { datas } = this;
    if (datas.value === '0') datas.value = datas.defvalue || datas.value;
    super.takeDefaults();
  }
}

/** The present type can't be chosen again. */
class AcceptanceType extends SelectControl {
  protected choose(option: FieldOption): void {
    if (!hasValue(option, this.datas.value)) super.choose(option);
  }
}

/** The second unit of a counted line: an encoded value stays encoded. */
class AssistUnit extends SelectControl {
  protected valueOf(option: FieldOption): string {
    const { value, defvalue } = this.datas;
    const fieldvalue = super.valueOf(option);
    if (!isEncoded(value)) return fieldvalue;
    const cell = decodeCell(isEncoded(defvalue) ? defvalue : value);
    return `__json:${JSON.stringify({ ...cell, fieldvalue })}`;
  }
}

class LocationOption extends SelectControl {
  protected openChoice(): void {
    const problem = locationProblem();
    if (problem) ui.toast(t(problem));
    else super.openChoice();
  }
}

/** The host knows the printers. */
class PrinterSetting extends SelectControl {
  protected openChoice(): void {
    if (this.datas.title !== t('打印机设置')) return super.openChoice();
    const find = findLater(this);
    callService<string>('BluetoothPrint', 'setBluetooth', [], (printer) => find()?.take(printer, printer));
  }
}

/** The workflow of a project counts once its phases have been saved. */
class ProjectWorkflow extends SelectControl {
  protected choose(option: FieldOption): void {
    if (this.datas.title !== t('项目流程')) super.choose(option);
    else if (option.n === t('不需要流程') && option.v === 0) this.take(option.n, '0');
    else this.editPhases(option);
  }

  private editPhases(option: FieldOption): void {
    const eventName = `procId_event_${Date.now()}`;
    awaitMessage(this, eventName, (field) => field.take(option.n, option.v));
    openPage('view/bill-phase', {
      id: `sub_${Math.floor(Math.random() * 1000000)}`,
      styles: { zindex: 0 },
      extras: {
        qvml: { header: {} },
        url: option.url || option.openurl || '',
        title: option.title || option.caption || '',
        phaseObj: JSON.stringify({ ProcId: option.v, eventName }),
      },
    });
  }
}

class ProductAttribute extends SelectControl {
  protected followValue(): void {
    super.followValue();
    if (this.datas.text === '0') this.datas.text = '';
  }
}

class PaymentDate extends SelectControl {
  get suffix(): string {
    return withoutTags(this.datas.remark);
  }
}

/** What can be done about the wage share under each of its rules, by their places. */
const wageShareActions = ['', '调整', '设置', '设置', ''];

/** The rule of a wage share: its remark says what can be done about it, and leads to the page for that. */
export const withWageShare = (Kind: typeof SelectControl) =>
  class extends Kind {
    get suffix(): string {
      return '';
    }

    get remark(): string {
      return this.datas.remark ?? '';
    }

    protected followChoice(option: FieldOption | undefined): void {
      if (!option || !formTitle() || window.newApp?.sharesWages) return;
      this.datas.remark = t(wageShareActions[optionsOf(this.datas).indexOf(option)] ?? '');
    }

    openRemark(): void {
      this.emit('gongxujumpcallback', this.datas, this.place.index);
    }
  };

const selects = new Map<string | undefined, typeof SelectControl>([
  ['AcceptanceSort', AcceptanceSort],
  ['AcceptanceType', AcceptanceType],
  ['AssistUnit', AssistUnit],
  ['ProcId', ProjectWorkflow],
  ['WareHousePositionID', LocationOption],
  ['defaultPrint', PrinterSetting],
  ['plan', CollectionPlan],
  ['WageShareRole', withWageShare(SelectControl)],
]);

export function specialSelect({ dbname, id }: Field): typeof SelectControl | undefined {
  if (dbname?.includes('ProductAttr')) return ProductAttribute;
  return selects.get(dbname) ?? (id === 'fkdate' ? PaymentDate : undefined);
}
