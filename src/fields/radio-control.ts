/** The radio field: a few options side by side, one of which counts at once. */
import { watch } from 'vue';
import { eventName, fieldCallback } from '@/document/field-callback';
import { isEmpty } from '@/document/values';
import { t } from '@/shell/language';
import type { FieldOption } from '@/shell/page-document';
import { FieldControl, isBlank } from './field-control';
import { noteValues } from './former-values';
import { hasValue, optionsOf } from './options';
import { actionEvent } from './tick-control';

/** What the page is told of a choice in these fields, where they ask the server for nothing. */
const ownEvents: Record<string, string | undefined> = {
  paybackMode: 'paybackModeChange',
  invoiceMode: 'paybackModeChange',
  PlanStageType: 'planstagetypechange',
};

/** Their choice is a callback of its own. */
const checkResults = ['AcceptanceItemResult', 'IsRectification', 'CheckItemResult'];

export class RadioControl extends FieldControl {
  follow(): void {
    const { datas } = this;
    if (datas.dbname !== 'QTType') return;
    watch(
      () => datas.defvalue,
      (value) => {
        datas.value = value;
        Bill.doFieldCallBack('radioQTClick', datas);
      },
    );
  }

  takeDefaults(): void {
    if (isEmpty(this.datas.value)) this.datas.value = this.startValue;
  }

  get options(): FieldOption[] {
    return optionsOf(this.datas);
  }

  /** The name of what is chosen, for those who only read it. */
  get shownText(): string {
    const { value, defvalue } = this.datas;
    return this.options.find((option) => hasValue(option, isEmpty(value) ? defvalue : value))?.n ?? '';
  }

  isChosen(option: FieldOption): boolean {
    return hasValue(option, this.datas.value);
  }

  isDisabled({ v }: FieldOption): boolean {
    const { discheckvalues } = this.datas;
    return discheckvalues !== undefined && String(v) === String(discheckvalues);
  }

  choose(option: FieldOption): void {
    const { datas } = this;
    if (this.readonly || this.isChosen(option) || this.isDisabled(option)) return;
    noteValues(datas);
    datas.value = option.v;
    // From inside a composite field, the text is posted in the place of a 0.
    datas.text = String(option.v);
    option.dbname = datas.dbname;
    this.noteEntry();
    this.tell(option);
  }

  private tell(option: FieldOption): void {
    const { datas } = this;
    const { id, dbname = '', title } = datas;
    const callback = fieldCallback(datas);
    const event = actionEvent(datas);
    if (callback && title === t('审核结果')) this.emit('listcallback', { src: datas });
    else if (callback) {
      option.callback = callback;
      Bill.doFieldCallBack(eventName(datas) ?? '', option);
    } else if (id === 'member1' || id === 'dk') this.emit('sharechange', option);
    else if (event !== undefined) {
      if (event) Bill.doFieldCallBack(event, datas);
    } else {
      if (title === t('明细质检结果')) Bill.doFieldCallBack(dbname, datas);
      if (ownEvents[dbname]) this.emit(ownEvents[dbname], option);
      if (checkResults.includes(dbname)) Bill.doFieldCallBack(dbname, datas, this.place.index);
    }
  }

  get isMissing(): boolean {
    return isBlank(this.datas.value) && isEmpty(this.datas.defvalue);
  }
}
