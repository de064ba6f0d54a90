/** The single-choice field: its value is one of a list of options. */
import { watch } from 'vue';
import { cellContent, decodeCell, isEncoded } from '@/document/cells';
import { fieldCallback } from '@/document/field-callback';
import { isInHiddenGroup } from '@/document/field-checks';
import { isTaskAssignment, isWageShareRule } from '@/document/known-forms';
import { isEmpty, isSet } from '@/document/values';
import { clone } from '@/shell/clone';
import { t } from '@/shell/language';
import { callService } from '@/shell/native';
import { openPage } from '@/shell/open-page';
import type { Field, FieldOption, FieldSource } from '@/shell/page-document';
import { ChosenControl } from './chosen-control';
import { formTitle } from './form';
import { locationProblem } from './opening-checks';
import { chosenOption, hasValue, optionsOf } from './options';
import { awaitMessage, findLater } from './present-fields';

declare global {
  interface Window {
    /** The options of the collection plan as they came: the confirmation sheet makes that field's options from them. */
    plan_source?: FieldSource;
  }
}

/** Longer lists have a page of their own, with a search. */
const MOST_OPTIONS = 50;

/** What can be done about the wage share under each of its rules, by their places. */
const wageShareActions = ['', '调整', '设置', '设置', ''];

const withoutTags = (markup = '') => markup.replace(/<[^>]*>/g, '');

export class SelectControl extends ChosenControl {
  readonlyDisplays = ['readonly', 'disedit', 'locked', 'disabled'];
  /** These fields are required only while the form shows them. */
  requiredWhenShown = ['returnProc', 'newApprovers', 'ReworkMode', 'defaultPrint', 'reworkGX'];
  /** The sheet of options is open. */
  showOptions = false;

  created(): void {
    const { datas } = this;
    if (datas.title === t('工时单位') && !this.showsUnitTitle) datas.title = '';
    super.created();
    this.followValue();
    this.showWageShare(chosenOption(datas));
    if (datas.dbname === 'plan') window.plan_source = clone(datas.source);
  }

  get showsUnitTitle(): boolean {
    return isTaskAssignment(formTitle());
  }

  takeDefaults(): void {
    const { datas } = this;
    const options = optionsOf(datas);
    const { dbname, defvalue } = datas;
    if (window.isCustomField(dbname)) {
      const named = options.filter((option) => hasValue(option, defvalue) || hasValue(option, datas.value));
      const chosen = named.pop() ?? options[0];
      if (chosen) Object.assign(datas, { text: chosen.n, value: chosen.v });
    } else if (isEmpty(datas.value)) datas.value = this.startValue;
    else if (dbname === 'AcceptanceSort' && datas.value === '0') datas.value = defvalue || datas.value;

    if (isEncoded(defvalue)) {
      const { value, text, source } = cellContent(defvalue);
      if (!isEmpty(value)) datas.text = text as Field['text'];
      datas.source = source ?? datas.source;
    } else if (options.length) datas.text = chosenOption(datas)?.n ?? '';
  }

  /** Scripts and answers of the server change the value alone. */
  follow(): void {
    super.follow();
    watch(
      () => this.followed,
      () => this.followValue(),
    );
  }

  protected get followed(): unknown[] {
    const { value, text, source } = this.datas;
    return [value, text, source];
  }

  protected followValue(): void {
    const { datas } = this;
    datas.text = chosenOption(datas)?.n ?? datas.text;
    if (isEmpty(datas.value)) datas.value = this.startValue;
    if (datas.dbname?.includes('ProductAttr') && datas.text === '0') datas.text = '';
  }

  hintNames(): string[] {
    return this.rowHintNames();
  }

  // How it is shown

  get readonly(): boolean {
    return super.readonly || this.datas.visiblepredisplay === 'readonly';
  }

  get opens(): boolean {
    return !this.readonly && this.datas.edit !== false;
  }

  get offered(): FieldOption[] {
    const { datas } = this;
    return optionsOf(datas).filter(({ n }) => !datas.hiddenOptions?.includes(n));
  }

  get isWageShare(): boolean {
    return this.datas.dbname === 'WageShareRole';
  }

  private get isOwnField(): boolean {
    return Boolean(this.datas.dbname?.includes('Field_'));
  }

  get suffix(): string {
    const { id, unit, remark = '' } = this.datas;
    if (this.isWageShare || this.isOwnField) return '';
    if (id === 'fkdate') return withoutTags(remark);
    return withoutTags(unit) || (/<[^>]+>/.test(remark) ? withoutTags(remark) : '');
  }

  get remark(): string {
    return this.isOwnField || this.isWageShare ? (this.datas.remark ?? '') : super.remark;
  }

  get sheetTitle(): string {
    const { title, caption, dbname = '' } = this.datas;
    const others: Record<string, string> = { ReworkMode: '返工方式', UnitTime: '工时单位' };
    return title || caption || t(others[dbname] ?? '');
  }

  protected showWageShare(chosen: FieldOption | undefined): void {
    const title = formTitle();
    if (!this.isWageShare || !chosen || !title || isWageShareRule(title)) return;
    this.datas.remark = t(wageShareActions[optionsOf(this.datas).indexOf(chosen)] ?? '');
  }

  /** Goes on to the page of the wage share. */
  openWageShare(): void {
    this.emit('gongxujumpcallback', this.datas, this.place.index);
  }

  // Opening the choice

  changeStatus(isOpen: boolean): void {
    this.showOptions = false;
    if (!isOpen) return;
    // The keyboard would cover the options.
    (document.activeElement as HTMLElement | null)?.blur();
    if (!this.opens) return;
    const { dbname, title } = this.datas;
    const problem = dbname === 'WareHousePositionID' && locationProblem();
    if (problem) ui.toast(t(problem));
    else if (dbname === 'defaultPrint' && title === t('打印机设置')) this.choosePrinter();
    else if (optionsOf(this.datas).length > MOST_OPTIONS) this.search();
    else this.showOptions = true;
  }

  private choosePrinter(): void {
    const find = findLater(this);
    callService<string>('BluetoothPrint', 'setBluetooth', [], (printer) => find()?.take(printer, printer));
  }

  private search(): void {
    const cbname = `searchOptionsCb${Date.now()}`;
    awaitMessage(this, cbname, (field, { n, v }: FieldOption) => {
      field.take(n, v);
      field.emit('applytypecallback', field.datas);
    });
    openPage('view/subpage/options-search', {
      id: 'h_optionssearch',
      extras: {
        lmsrlTop: false,
        lMenuData: null,
        datas: this.datas,
        cbname,
        url: '',
        qvmodel: 'home',
        isback: 1,
        qvaction: '',
      },
    });
  }

  /** The scan of a process has a message of its own. */
  get sharedScans(): string[] {
    return [...super.sharedScans, 'scanBillSelectBoxMessage'];
  }

  // Choosing

  select(option: FieldOption): void {
    this.showOptions = false;
    const { datas } = this;
    const { dbname = '', title } = datas;
    // Scripts put the old choice back when the user doesn't confirm the new one.
    option.originObj = { text: datas.text ?? '', value: datas.value ?? '', dbname };
    if (dbname === 'AcceptanceType' && hasValue(option, datas.value)) return;
    if (dbname === 'ProcId' && title === t('项目流程')) {
      if (option.n === t('不需要流程') && option.v === 0) this.take(option.n, '0');
      else this.editPhases(option);
      return;
    }
    this.take(option.n, this.valueOf(option));
    if (this.isOwnField) return;
    this.showWageShare(option);
    this.tell(option);
  }

  /** An encoded value stays encoded. */
  private valueOf({ v }: FieldOption): string {
    const { dbname, value, defvalue } = this.datas;
    const cell = [defvalue, value].find(isEncoded);
    if (dbname !== 'AssistUnit' || !isEncoded(value) || !cell) return String(v);
    return `__json:${JSON.stringify({ ...decodeCell(cell), fieldvalue: String(v) })}`;
  }

  /** The workflow of a project counts once its phases have been saved. */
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

  protected tell(option: FieldOption): void {
    const { datas } = this;
    const { index } = this.place;
    const callback = fieldCallback(datas);
    if (callback?.procname === 'OnCateidCallBack') this.emit('gongxucallback', datas);
    else if (callback) {
      this.emit('applytypecallback', Object.assign(option, { callback, dbname: datas.dbname }));
      if (index !== undefined) this.emit('changefeildcallback', datas, index);
    } else this.tellOfField();
  }

  /** The field asks for no callback itself; its cell may. */
  protected tellOfField(): void {
    const { datas, place } = this;
    if (datas.typejson?.includes('callback')) {
      // As text, since the envelope leaves a plain 0 out.
      this.emit('lvwcallback', Object.assign(datas, { rowindex: String(place.position ?? '') }));
    } else this.emit('applytypecallback', datas, place.index);
  }

  problem(): string {
    const { dbname = '', visible } = this.datas;
    const { element } = this;
    const isLeftOut = this.requiredWhenShown.includes(dbname) && !isSet(visible);
    return isLeftOut || (element && isInHiddenGroup({ element })) ? '' : super.problem();
  }
}
