/** Fields that hold several of a list of options: their values and their names, each joined by ",". */
import { watch } from 'vue';
import { fieldCallback } from '@/document/field-callback';
import { isEmpty, isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field, FieldOption, ToolButton } from '@/shell/page-document';
import { costSwitches, lockCost } from './cost-switches';
import { FieldControl, isBlank } from './field-control';
import { noteValues } from './former-values';
import { optionsOf, valuesIn } from './options';

export interface Tick extends FieldOption {
  checked: boolean;
}

/** A list of options to tick. The record holds those that were confirmed. */
export abstract class TickControl<Record extends Field = Field> extends FieldControl<Record> {
  list: Tick[] = [];

  created(): void {
    super.created();
    this.renew();
  }

  takeDefaults(): void {
    if (isEmpty(this.datas.value)) this.datas.value = this.startValue;
  }

  /** Scripts and answers of the server change the value or the options. */
  follow(): void {
    const { datas } = this;
    watch([() => datas.value, () => datas.text, () => datas.source], () => this.renew(), { deep: true });
  }

  /** Ticks what the record holds. An option that stays keeps its tick record: the page may still hold it. */
  renew(): void {
    const { datas, list } = this;
    if (!datas.source) return;
    const options = optionsOf(datas);
    const isSame =
      options.length === list.length && options.every(({ n, v }, i) => n === list[i]!.n && v === list[i]!.v);
    if (!isSame) this.list = options.map((option) => ({ ...option, checked: false }));
    const values = valuesIn(datas.value);
    for (const option of this.list) option.checked = values.includes(String(option.v));
    datas.text = this.joined('n');
  }

  joined(member: 'n' | 'v'): string {
    const ticked = this.list.filter(({ checked }) => checked);
    return ticked.map((option) => option[member]).join(',');
  }

  isDisabled(_option: FieldOption): boolean {
    return this.datas.display === 'disabled';
  }

  toggle(option: Tick): void {
    if (!this.isDisabled(option)) option.checked = !option.checked;
  }

  toggleAll(isWanted: boolean): void {
    for (const option of this.list) if (!this.isDisabled(option)) option.checked = isWanted;
  }

  /** Opens the sheet or closes it. What was ticked before without being confirmed is forgotten. */
  abstract changeStatus(isOpen: boolean): void;

  abstract confirm(): void;

  protected store(): void {
    const { datas } = this;
    noteValues(datas);
    datas.text = this.joined('n');
    datas.value = datas.defvalue = this.joined('v');
    this.noteEntry();
  }
}

const ACTION = 'sys.bill.action.callback.click:';

/** The event that a field's action asks for, if that is what it does. */
export const actionEvent = ({ action }: Field): string | undefined =>
  action?.startsWith(ACTION) ? action.slice(ACTION.length).trim() : undefined;

/** These fields are required only while the form shows them. */
const requiredWhenShown = ['returnProc', 'newApprovers', 'OutkuPerson'];

interface MultiField extends Field {
  /** "QCFieldsTag" for a field whose text may be empty. */
  tag?: string;
  /** The field is never required. */
  jccheck?: unknown;
}

/** The multi-choice field. */
export class MultiControl extends TickControl<MultiField> {
  readonlyDisplays = ['readonly', 'disedit'];
  showOptions = false;

  follow(): void {
    super.follow();
    // Nothing confirms what is ticked on the form itself, and the page may take a tick back.
    if (this.isInline)
      watch(
        () => this.joined('v'),
        () => this.store(),
      );
  }

  /** All options stand on the form. */
  get isInline(): boolean {
    return this.datas.dbname === 'PaybackType';
  }

  /** One box, which locks or frees another field. */
  get isSwitch(): boolean {
    return Boolean(costSwitches[this.datas.dbname ?? '']);
  }

  get isOn(): boolean {
    return isSet(this.datas.value);
  }

  get hidden(): boolean {
    return super.hidden && this.datas.title !== t('批量选库管');
  }

  get shownText(): Field['text'] {
    return isEmpty(this.datas.value) ? '' : this.datas.text;
  }

  isDisabled(option: FieldOption): boolean {
    return super.isDisabled(option) || valuesIn(this.datas.discheckvalues).includes(String(option.v));
  }

  changeStatus(isOpen: boolean): void {
    if (this.readonly) return;
    if (isOpen) this.renew();
    this.showOptions = isOpen;
  }

  toggle(option: Tick): void {
    const { datas } = this;
    if (datas.display === 'readonly' || this.isDisabled(option)) return;
    super.toggle(option);
    if (!fieldCallback(datas)) return;
    if (this.isInline) this.emit('checkoptionchange', option, datas, this.list);
    else this.emit('checkoptionchange', option, datas);
  }

  turn(): void {
    const { datas } = this;
    if (datas.display === 'readonly') return;
    datas.value = datas.defvalue = this.isOn ? '0' : '1';
    lockCost(datas);
  }

  confirm(): void {
    const { datas } = this;
    if (datas.display === 'disabled') return;
    this.store();
    this.showOptions = false;
    if (datas.dbname === 'batchourperson') this.emit('kuoutperson', datas.value);
    const event = actionEvent(datas);
    if (event) Bill.doFieldCallBack(event);
    if (fieldCallback(datas)) this.emit('listcallback', { src: datas });
  }

  get isMissing(): boolean {
    const { value, text, tag } = this.datas;
    return isBlank(value) || (isBlank(text) && tag !== 'QCFieldsTag');
  }

  problem(): string {
    const { dbname = '', visible, jccheck } = this.datas;
    const isLeftOut = requiredWhenShown.includes(dbname) && !isSet(visible);
    return isLeftOut || isSet(jccheck) ? '' : super.problem();
  }

  missingMessage(): string {
    return this.datas.id === 'NextNode' ? t('下级节点不可为空') : super.missingMessage();
  }
}

interface PopField extends Field {
  commandbuttons?: ToolButton[];
}

/** A multi-choice that is only its sheet, which the page opens by showing the field. Confirming it saves. */
export class MultiPopControl extends TickControl<PopField> {
  follow(): void {
    super.follow();
    watch(
      () => this.hidden,
      () => this.renew(),
    );
  }

  changeStatus(isOpen: boolean): void {
    if (this.readonly) return;
    if (isOpen) this.renew();
    this.datas.visible = isOpen;
  }

  confirm(): void {
    const { datas } = this;
    if (datas.display === 'disabled') return;
    this.store();
    datas.visible = false;
    const choice = { v: datas.value, n: datas.text, dbname: datas.dbname };
    for (const button of datas.commandbuttons ?? []) {
      if (button.dbname === 'bill.dosave') this.emit('btndosave', button, choice);
    }
  }
}
