/** The single-choice field: its value is one of a list of options. */
import { watch } from 'vue';
import { cellContent, isEncoded } from '@/document/cells';
import { fieldCallback } from '@/document/field-callback';
import { isInHiddenGroup } from '@/document/field-checks';
import { isEmpty, isSet } from '@/document/values';
import { t } from '@/shell/language';
import { openPage } from '@/shell/open-page';
import type { Field, FieldOption } from '@/shell/page-document';
import { ChosenControl } from './chosen-control';
import { noteValues } from './former-values';
import { chosenOption, hasValue, optionsOf } from './options';
import { awaitMessage } from './present-fields';

/** Longer lists have a page of their own, with a search. */
const MOST_OPTIONS = 50;

export const withoutTags = (markup?: string) => (markup ?? '').replace(/<[^>]*>/g, '');

declare global {
  interface PageRoot {
    /** The unit of working time has its title. Elsewhere it stands behind the time. */
    showsUnitTitles?: boolean;
  }
}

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
    this.followChoice(chosenOption(datas));
  }

  get showsUnitTitle(): boolean {
    return Boolean(window.newApp?.showsUnitTitles);
  }

  takeDefaults(): void {
    const { datas } = this;
    const options = optionsOf(datas);
    const { dbname, defvalue } = datas;
    if (window.isCustomField(dbname)) {
      const chosen = this.namedOption ?? options[0];
      if (chosen) Object.assign(datas, { text: chosen.n, value: chosen.v });
    } else if (isEmpty(datas.value)) datas.value = this.startValue;

    if (isEncoded(defvalue)) {
      const { value, text, source } = cellContent(defvalue);
      if (!isEmpty(value)) datas.text = text as Field['text'];
      datas.source = source ?? datas.source;
    } else if (options.length) datas.text = chosenOption(datas)?.n ?? '';
  }

  /** The option with which a field starts that always holds one. */
  protected get namedOption(): FieldOption | undefined {
    const { datas } = this;
    if (!this.hasOwnDefault) return chosenOption(datas);
    const { value, defvalue } = datas;
    return optionsOf(datas)
      .filter((option) => hasValue(option, defvalue) || hasValue(option, value))
      .pop();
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
    if (isEmpty(datas.value)) datas.value = this.startValue;
    datas.text = chosenOption(datas)?.n ?? datas.text;
  }

  /** Shows what depends on the option that the field holds. */
  protected followChoice(_option: FieldOption | undefined): void {}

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

  private get isOwnField(): boolean {
    return Boolean(this.datas.dbname?.includes('Field_'));
  }

  get suffix(): string {
    const { unit, remark } = this.datas;
    if (this.isOwnField) return '';
    return withoutTags(unit) || (/<[^>]+>/.test(remark ?? '') ? withoutTags(remark) : '');
  }

  get remark(): string {
    return this.isOwnField ? (this.datas.remark ?? '') : super.remark;
  }

  get sheetTitle(): string {
    const { title, caption, dbname = '' } = this.datas;
    const others: Record<string, string> = { ReworkMode: '返工方式', UnitTime: '工时单位' };
    return title || caption || t(others[dbname] ?? '');
  }

  /** What a tap on the remark does, where that is a link. */
  openRemark?(): void;

  // Opening the choice

  changeStatus(isOpen: boolean): void {
    this.showOptions = false;
    if (!isOpen) return;
    // The keyboard would cover the options.
    (document.activeElement as HTMLElement | null)?.blur();
    if (this.opens) this.openChoice();
  }

  protected openChoice(): void {
    if (optionsOf(this.datas).length > MOST_OPTIONS) this.search();
    else this.showOptions = true;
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
    this.msg = '';
    this.keepBefore(option);
    this.choose(option);
  }

  /** Scripts put the old choice back when the user doesn't confirm the new one. */
  protected keepBefore(option: FieldOption): void {
    const { text, value, dbname = '' } = this.datas;
    noteValues(this.datas);
    option.originObj = { text: text ?? '', value: value ?? '', dbname };
  }

  protected choose(option: FieldOption): void {
    this.take(option.n, this.valueOf(option));
    if (this.isOwnField) return;
    this.followChoice(option);
    this.tell(option);
  }

  /** What the field holds of an option. */
  protected valueOf({ v }: FieldOption): string {
    return String(v);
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
