/**
 * What all field components share. A component is a control (this class or one that extends it), which holds
 * the rules, and a view that draws it. The control edits the field record in place; the page posts the record.
 */
import type { ComponentInternalInstance } from 'vue';
import { noteEntered } from '@/document/entries';
import { isEmpty, isSet } from '@/document/values';
import type { Field } from '@/shell/page-document';
import { creationTime } from './creation-time';

/** Where a field stands: the row of its detail card, and the row inside it on stocktaking pages. */
export interface FieldPlace {
  index?: number;
  rowindex?: number;
  /** The card's row, as link fields and read-only cells take it. */
  position?: number;
  /** The other fields of the same group. */
  pdatas?: Field[];
}

/** Tells the page that placed the component what happened. */
export type Emit = (event: string, ...args: unknown[]) => void;

/**
 * What the user sees of a component, or where it stands while it shows nothing. A view that loads late takes the place
 * of another element, so this is asked anew each time.
 */
export function elementOf({ vnode }: Pick<ComponentInternalInstance, 'vnode'>): Element {
  const node = vnode.el as Node;
  return node instanceof Element ? node : node.parentElement!;
}

export class FieldControl<Record extends Field = Field> {
  /** The states in which the field only shows its value. */
  readonlyDisplays = ['readonly', 'disedit', 'locked'];
  /** Whether the field is asked before a save. */
  isChecked = true;
  /** The component that shows it, while it is on the page. */
  component: Pick<ComponentInternalInstance, 'vnode'> | undefined = undefined;

  constructor(
    public datas: Record,
    public place: FieldPlace = {},
    public emit: Emit = () => {},
  ) {}

  /**
   * Set-up. Defaults are taken once for each record that comes from the server: an answer that changes a field
   * puts a copy in its place, and a default would undo what the user has entered.
   */
  created(): void {
    if (!this.datas.isSetUp) this.takeDefaults();
    this.datas.isSetUp = true;
  }

  /** Watches what the field depends on, while it is on the page. */
  follow(): void {}

  get element(): Element | undefined {
    return this.component && elementOf(this.component);
  }

  /** The hint line under the field. It stands in the record, so that a card which isn't drawn yet shows it later. */
  get msg(): string {
    return this.datas.hint ?? '';
  }

  set msg(msg: string) {
    this.datas.hint = msg;
  }

  get readonly(): boolean {
    return this.readonlyDisplays.includes(this.datas.display ?? '');
  }

  get label(): string {
    return this.datas.caption || this.datas.title || '';
  }

  /** What stands beside the label. */
  get labelNote(): string {
    return '';
  }

  /** Whether the label carries the required mark. */
  get required(): boolean {
    return isSet(this.datas.notnull) && !this.readonly;
  }

  get hidden(): boolean {
    return isHidden(this.datas);
  }

  /** The unit after the value, as text or markup. */
  get suffix(): string {
    return this.datas.unit ?? '';
  }

  /** Markup under the value: the remark of a field that the company added to a process. */
  get remark(): string {
    return this.datas.dbname?.includes('!Gxbz') ? (this.datas.remark ?? '') : '';
  }

  loadInternationalWord(word: string): string {
    return window.loadInternationalWord(word);
  }

  updateReturnMessage(msg: string | null): void {
    this.msg = msg ?? '';
  }

  /** The user has entered what the field holds now. */
  noteEntry(): void {
    noteEntered(this.datas, this.place.position ?? this.place.index);
  }

  /** What stands in the field counts as entered from now on, though the cursor stays there. */
  enter?(): void;

  /** The window messages that set the hint line. */
  hintNames(): string[] {
    return [];
  }

  /**
   * The names of a field in a detail card: one that is told by the row's number, and one of its own, since a name
   * stays with the first component that listens to it.
   */
  rowHintNames(row = this.place.index, separator = '_'): string[] {
    if (row === undefined) return [];
    const { dbname = '' } = this.datas;
    this.datas.eventMsgName ??= `${dbname}_${row}_${creationTime()}`;
    return [`${dbname}${separator}${row}`, this.datas.eventMsgName];
  }

  /** The save check: shows what is wrong under the field, and as a toast when asked. */
  submitValidate(isShowToast: boolean): boolean {
    this.msg = this.problem();
    if (this.msg && isShowToast) ui.toast(this.msg);
    return !this.msg;
  }

  /** What keeps the field from being saved; empty when nothing does. */
  problem(): string {
    return isSet(this.datas.notnull) && this.isMissing ? this.missingMessage() : '';
  }

  /** Whether a required field still needs something. */
  get isMissing(): boolean {
    return isBlank(this.datas.value) || isBlank(this.datas.text);
  }

  missingMessage(name = this.label): string {
    return name + this.loadInternationalWord('不可为空').toLowerCase();
  }

  formatMessage(): string {
    return this.label + this.loadInternationalWord('不符合格式要求');
  }

  /** What the field starts with where the server gave no value. */
  get startValue(): string | number {
    return this.datas.defaultVal || this.datas.defvalue || '';
  }

  /**
   * Whether a default that says what the server holds now may take the place of the value. That of a cell is its
   * column's, and the row has a value of its own.
   */
  protected get hasOwnDefault(): boolean {
    return this.datas.index === undefined || isEmpty(this.datas.value);
  }

  takeDefaults(): void {
    const { datas, startValue } = this;
    if (isEmpty(datas.value)) datas.value = startValue;
    if (isEmpty(datas.text)) datas.text = startValue;
  }
}

/** Empty, or white space only. */
export const isBlank = (value: unknown): boolean =>
  isEmpty(value) || (typeof value === 'string' && value.trim() === '');

/** A field is shown unless the server says otherwise. */
export const isHidden = ({ visible }: Field): boolean =>
  visible !== undefined && visible !== null && !isSet(visible);
