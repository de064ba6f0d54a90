/** The components of the filter sheet. Each writes what the user sets into its record, where the sheet reads it. */
import { watch } from 'vue';
import { isEmpty } from '@/document/values';
import { DateRangeControl, type Side } from '@/fields/date-control';
import { FieldControl } from '@/fields/field-control';
import { InputControl, isPlainNumber, withoutWideForms } from '@/fields/input-control';
import { afterPrefix, callbackOf } from '@/fields/link-address';
import { requestPicker } from '@/fields/picker';
import type { PickedNode, PickerAnswer } from '@/fields/picker-answers';
import { awaitMessage } from '@/fields/present-fields';
import { storedHostUrl } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Field, FieldOption } from '@/shell/page-document';
import { defaultRange, filterKey, type FilterRecord, takeDefault } from './filter-records';

const limitOf = ({ maxl, max }: Field) => Number(maxl) || (Number(max) > 0 ? Number(max) : undefined);

export class TextFilter extends InputControl<FilterRecord> {
  isChecked = false;

  takeDefaults(): void {}

  get maxlength(): number {
    return limitOf(this.datas) ?? 200;
  }
}

// Ranges

/** Two bounds that are typed. */
export class RangeFilter extends FieldControl<FilterRecord> {
  isChecked = false;

  takeDefaults(): void {}

  get maxlength(): number | undefined {
    return limitOf(this.datas);
  }

  /** Takes what was typed into a bound; returns what stays of it. */
  type(side: Side, text: string): string {
    return (this.datas[side] = this.accepted(withoutWideForms(text), this.datas[side] ?? ''));
  }

  accepted(text: string, _before: string): string {
    return text;
  }

  /** A bound is left. */
  format(side: Side): void {
    const text = this.datas[side];
    if (text && !isPlainNumber(text)) this.datas[side] = '0.00';
  }
}

const isZero = (bound: Field['max']) => bound !== undefined && bound !== null && Number(bound) === 0;
const LONGEST = 12;

/** Two bounds that keep to the decimals and the size of the numbers that they are for. */
export class NumberRangeFilter extends RangeFilter {
  takeDefaults(): void {
    takeDefaultRange(this.datas);
  }

  get maxlength(): undefined {
    return undefined;
  }

  get suffix(): string {
    return (this.datas.dbname === 'upPercent' ? '%' : '') + super.suffix;
  }

  private get places(): number {
    const { ratebit, numberbit } = window.newApp?.qvml?.header ?? {};
    const isUrgency = (this.datas.title || this.datas.caption || '').includes(t('紧急程度'));
    return Number((isUrgency ? ratebit : numberbit) ?? Infinity);
  }

  accepted(text: string, before: string): string {
    const { max, min, uiskin } = this.datas;
    const [whole = '', decimals = ''] = text.split('.');
    const isPlain = text === '' || isPlainNumber(text);
    if (!(isZero(max) && isZero(min))) {
      const most = isEmpty(max) ? Infinity : 10 ** Number(max);
      if (!isPlain || Number(text) > most || decimals.length > this.places) return before;
    }
    if (uiskin !== 'number') return text;
    if (!isPlain) return before;
    const [wholeBefore = '', decimalsBefore = ''] = before.split('.');
    const places = Number(Bill.dot.number ?? Infinity);
    const kept = whole.length > LONGEST ? wholeBefore.slice(0, LONGEST) : whole;
    if (!text.includes('.')) return kept;
    return `${kept}.${decimals.length > places ? decimalsBefore.slice(0, places) : decimals}`;
  }
}

function takeDefaultRange(record: FilterRecord): void {
  if (String(record.defvalue ?? '').includes(',')) Object.assign(record, defaultRange(record));
}

/** Two dates. Either can be picked, whatever the other is. */
export class DateRangeFilter extends DateRangeControl {
  isChecked = false;

  takeDefaults(): void {
    takeDefaultRange(this.datas);
  }

  get dates(): DateRangeControl['dates'] {
    const { startV = '', endV = '' } = this.datas;
    return { startV, endV };
  }

  limits(): ReturnType<DateRangeControl['limits']> {
    return { start: '', end: '' };
  }

  keep(dates: DateRangeControl['dates']): void {
    Object.assign(this.datas, dates);
  }
}

const dateKinds = ['date', 'datetime', 'dates', 'datetimes'];

/** Whether the bounds of a range are picked as dates, and not typed. */
export const isDateRange = ({ uiskin = '', type = '' }: FilterRecord) =>
  dateKinds.slice(0, 2).includes(uiskin) || dateKinds.slice(2).includes(type);

// Options

/** What is chosen among options that are all on the screen. */
export abstract class ChipsFilter extends FieldControl<FilterRecord> {
  isChecked = false;
  /** Several can be chosen. */
  isMultiple = false;
  /** All options are shown from the start, and not only the first line of them. */
  isOpen = false;

  takeDefaults(): void {
    takeDefault(this.datas);
  }

  get options(): FieldOption[] {
    return this.datas.source?.options ?? [];
  }

  isDisabled(_option: FieldOption): boolean {
    return false;
  }

  isChosen({ v }: FieldOption): boolean {
    return this.datas.value === v;
  }

  abstract choose(option: FieldOption): void;
}

export class CheckFilter extends ChipsFilter {
  isMultiple = true;

  isChosen({ v }: FieldOption): boolean {
    return Boolean(this.datas.selVal?.includes(v));
  }

  choose(option: FieldOption): void {
    const { selVal = [] } = this.datas;
    this.datas.selVal = this.isChosen(option) ? selVal.filter((v) => v !== option.v) : [...selVal, option.v];
  }
}

export class SelectFilter extends ChipsFilter {
  choose(option: FieldOption): void {
    this.datas.value = this.isChosen(option) ? '' : option.v;
  }
}

/** A tap on an option filters by it at once. */
export class RadioSearchFilter extends ChipsFilter {
  isOpen = true;

  choose({ v }: FieldOption): void {
    this.emit('conditionchange', { [filterKey(this.datas)]: v });
  }
}

export class RadioFilter extends ChipsFilter {
  isOpen = true;

  get options(): FieldOption[] {
    const { value, defvalue } = this.datas;
    const shown = String(isEmpty(value) ? defvalue : value);
    return super.options.filter(({ v }) => !this.readonly || String(v) === shown);
  }

  isDisabled({ v }: FieldOption): boolean {
    const { discheckvalues } = this.datas;
    return this.readonly || (discheckvalues !== undefined && String(discheckvalues) === String(v));
  }

  isChosen({ v }: FieldOption): boolean {
    return String(this.datas.value ?? '') === String(v);
  }

  choose(option: FieldOption): void {
    this.datas.value = option.v;
  }
}

// Pickers

/** Pages that lie beside the folder of the older server pages. */
const besideFolder = [
  'SYSN/json/officeManage/attendance/ListOfTravel',
  'SYSN/view/attendance/attendancemanage/ApplyManagement.ashx',
];

/** What is picked on a page of the server, one or several. */
export class LinkFilter extends FieldControl<FilterRecord> {
  isChecked = false;
  selectNames: string[] = [];
  selectIds: PickedNode['value'][] = [];
  selectNodes: PickedNode[] = [];

  takeDefaults(): void {
    this.showValue();
  }

  get shownText(): string {
    return this.selectNames.join(',');
  }

  /** The sheet has no other fields that could fill the names in an address. */
  get url(): string {
    const { datas } = this;
    if (datas.url) return `${storedHostUrl()}/${datas.url}`;
    const address = afterPrefix(datas.links?.[0]?.url || callbackOf(datas));
    return !address || address.includes('http') ? address : window.getvirurl(address);
  }

  async openlink(): Promise<void> {
    const { datas, url } = this;
    if (!url) return;
    const address = besideFolder.some((page) => url.includes(page)) ? url.replace('sysa', '') : url;
    const cbName = `filteEvent_${filterKey(datas)}${Number(Math.random().toFixed(6)) * 60000}`;
    awaitMessage(this, cbName, (field, answer: PickerAnswer) => field.takeAnswer(answer));
    const picker = await requestPicker(address, cbName, [...this.selectIds]);
    if (picker) void ui.CQVMLPageHandle(picker.document, address, { cbName, caption: this.label });
  }

  takeAnswer(answer: PickerAnswer | null): void {
    if (answer?.cbModel === 'radioCb') this.take([answer.text], [answer.value], [answer]);
    if (answer?.cbModel !== 'checkCb') return;
    const { selectDataName, selectDataId, selectData = [] } = answer;
    this.take(selectDataName, selectDataId, selectData);
  }

  private take(names: string[], ids: PickedNode['value'][], nodes: PickedNode[]): void {
    Object.assign(this, { selectNames: names, selectIds: ids, selectNodes: nodes });
    const known = { ...this.datas.names };
    ids.forEach((id, place) => (known[id] = names[place] ?? ''));
    this.datas.names = known;
    this.datas.value = this.posted();
  }

  /** Of customer categories, the server wants to know which are branches. */
  private posted(): string {
    if (this.datas.title !== t('客户分类')) return this.selectIds.join(',');
    const valuesOf = (isBranch: boolean) =>
      this.selectNodes
        .filter(({ nodes }) => Boolean(nodes?.length) === isBranch)
        .map(({ value }) => value)
        .join(',');
    return `${valuesOf(true)}|${valuesOf(false)}`;
  }

  /** The sheet empties the value when it is reset, and sets it to that of a filter in force. */
  follow(): void {
    watch(
      () => this.datas.value,
      (value) => {
        if (value === '') this.take([], [], []);
        else if (value !== this.posted()) this.showValue();
      },
    );
  }

  private showValue(): void {
    const { value, names = {} } = this.datas;
    this.selectIds = String(value ?? '')
      .split(/[,|]/)
      .filter(Boolean);
    this.selectNames = this.selectIds.map((id) => names[id] ?? String(id));
    this.selectNodes = [];
  }
}
