/** A cell that is only shown, and the buttons that its row has there. */
import { fixedDecimals } from '@/document/numbers';
import { isEmpty, isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { FieldControl } from './field-control';

declare global {
  interface PageRoot {
    /** The form has several detail lists. */
    isManyMX?: boolean;
  }
}

export interface NoneRecord extends Field {
  /** The row stays. */
  delete?: boolean;
  /** A script of the server, which is only searched for what the row offers. */
  script?: string;
  /** Which row a button was tapped in. */
  position?: number;
  deleteindex?: number;
  operationPosition?: number;
}

const deletingCells = ['@indexcol', 'ctrlCol', 'RowIndex', 'LineTag', 'Account'];
const editingCells = ['BABalanceDetail', 'AdvancesRecDetail', 'PayOutDetail', 'CompanyName'];

export class NoneControl extends FieldControl<NoneRecord> {
  isChecked = false;

  created(): void {
    super.created();
    const { datas } = this;
    const { value, numbit } = datas;
    const isNumber = !isEmpty(value) && !Number.isNaN(Number(value));
    if (isNumber && !isEmpty(numbit)) datas.value = fixedDecimals(Number(value), Number(numbit));
  }

  takeDefaults(): void {
    if (this.hasOwnDefault && Number(this.datas.defvalue)) this.datas.value = this.datas.defvalue;
  }

  get isProductDetail(): boolean {
    return this.datas.dbname === 'ProductDetail';
  }

  get shownText(): Field['text'] {
    const { dbname, text, value, title } = this.datas;
    if (this.isProductDetail) return t('产品明细');
    return text || value || (dbname === '@indexcol' ? '' : title);
  }

  /** What stands across from the text. */
  get detail(): Field['text'] {
    return '';
  }

  /** Further rows belong to this one. */
  get leadsDown(): boolean {
    return false;
  }

  get canAdd(): boolean {
    return false;
  }

  get canDelete(): boolean {
    const { dbname = '', delete: isKept } = this.datas;
    if (window.dealFtData) return false;
    if (dbname === 'CarUseOrderNUmber') return !isSet(isKept);
    return deletingCells.includes(dbname) && (dbname !== '@indexcol' || this.isOneOfMany);
  }

  /** The last row of a list stays; of several lists, those of workers and machines may be emptied. */
  private get isOneOfMany(): boolean {
    const { isManyMX, detailList } = window.newApp ?? {};
    return isManyMX || !detailList || (detailList.length > 1 && !this.readonly);
  }

  get canEdit(): boolean {
    return editingCells.includes(this.datas.dbname ?? '');
  }

  deleteRow(): void {
    this.tellRow('deleteitem');
  }

  addRow(): void {
    this.tellRow('additem');
  }

  private tellRow(event: string): void {
    const { datas, place } = this;
    Object.assign(datas, { position: place.position, deleteindex: place.index });
    this.emit(event, datas);
  }

  editRow(): void {
    this.datas.operationPosition = this.place.position;
    this.emit('editpaydetail', this.datas);
  }
}
