/** Makes the cards of a detail list, one for each row. */
import { toRaw } from 'vue';
import { plainCell } from '@/document/cells';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { optionOf } from '@/document/form-fields';
import { withoutThousands } from '@/document/numbers';
import { rowKeys } from '@/document/row-key';
import { isEmpty } from '@/document/values';
import { t } from '@/shell/language';
import type { Cell, ColumnHeader, Group, ListView } from '@/shell/page-document';
import { createCard } from './card';
import {
  type CardColumn,
  CardColumns,
  isNotSupportEditState,
  withDecimals,
  type Writing,
} from './card-columns';
import { cardStamp } from './card-stamps';
import { lateMembers } from './late-members';

/** What the cards of a form depend on beside their list. */
export interface CardForm extends Writing {
  /** The title in the top bar. */
  pageTitle: string;
  /** The bill is approved. */
  isApproval?: boolean;
  /** The server page. */
  url: string;
  /** The decimals of quantities. */
  numberbit?: number;
  groups: Group[];
  /** How many cards the page holds already. */
  cardCount: number;
}

/** The picture, the name and the quantity have places of their own on a card. */
const names = {
  pictures: ['productphoto'],
  title: ['title', 'Title', 'ProTitle', 'protitle'],
  quantity: ['num1', 'Num1', 'NumPlan'],
};

/** In lists of parts, rows that stand for a whole product have other columns for name and quantity. */
const partNames = {
  title: (isParent: boolean) => (isParent ? ['title'] : ['title', 'protitle']),
  parentQuantity: ['num0', 'NumPlan'],
  quantity: ['num1', 'NumPlan'],
};

const readOnly = ['readonly', 'disedit', 'locked'];

/** Columns that are only read, but may stand among the fields or change the whole card. */
const notOnlyRead = ['packcode', 'assistnum', 'xlh'];

const makeLinesLate = lateMembers('pName', 'pInfos', 'pImg');

/** Columns whose attributes count with the cells instead of comparing them. */
const counted = ['BatchNumber', 'timeproject', 'budgetmoney'];

export class CardBuilder {
  protected readonly columns: CardColumns;
  /** The columns that hold the name of a product, ... */
  protected names: readonly string[] = names.title;
  /** ... and its quantity. */
  protected quantities: readonly string[] = names.quantity;
  /** The same in lists of parts, ... */
  protected partQuantities: readonly string[] = partNames.quantity;
  protected parentQuantities: readonly string[] = partNames.parentQuantity;
  /** ... and those that hold a picture, in lower case. */
  protected pictures: readonly string[] = names.pictures;
  /** What is only read stands above the fields. */
  protected readonly hasLines: boolean = true;
  /** A row without an assist unit doesn't have a quantity in it either. */
  protected readonly needsUnit: boolean = true;
  protected readonly isParts: boolean;
  /** Titles of columns with rules of their own. */
  private readonly titles = { budget: t('剩余预算'), assistant: t('辅助数量') };

  constructor(
    protected readonly list: ListView,
    protected readonly form: CardForm,
  ) {
    this.columns = new CardColumns(list, form);
    this.isParts = this.columns.parentPlace !== undefined;
  }

  /**
   * The cards of some rows of the list, which stand in it from a position on. What is edited on a card is summed up,
   * checked and posted; what is only read is made when something first asks for it, as the screen does.
   */
  build(rows: readonly Cell[][], from = 0): DetailCard[] {
    const keys = rowKeys(rows);
    const { shown } = this.columns;
    // A script that completes the columns gets each one once.
    const isScripted = window.handleListViewFieldFormathtml ?? window.dealList;
    const isLate = ({ header }: CardColumn) => !isScripted && this.isOnlyRead(header);
    const atOnce = shown.filter((column) => !isLate(column));
    const cards: DetailCard[] = [];
    rows.forEach((reactiveRow, place) => {
      if (!reactiveRow) return;
      const row = toRaw(reactiveRow);
      const card = this.card(row, keys[place]!, from + place, atOnce);
      if (atOnce.length < shown.length) {
        const cells = [...row];
        makeLinesLate(card.infos, () => this.card(cells, keys[place]!, from + place, shown).infos);
      }
      cards.push(card);
    });
    return cards;
  }

  /** Whether a column always stands among what is only read on a card. */
  protected isOnlyRead(_header: ColumnHeader): boolean {
    return false;
  }

  private card(row: Cell[], key: string, position: number, shown: readonly CardColumn[]): DetailCard {
    const { columns } = this;
    const stamp = cardStamp([columns.cell(row, 'id'), columns.cell(row, 'ord'), row[0]], position);
    const card = createCard(key, this.form.cardCount, stamp);
    card.isParentNode = columns.isParent(row);
    for (const column of shown) {
      const field = column.field(row);
      this.addBudget(field, row);
      window.handleListViewFieldFormathtml?.(this.list, position, field);
      const isPlaced = this.isParts
        ? this.placePart(card, field, row)
        : this.placeProduct(card, field, row, position);
      if (!isPlaced) this.place(card, field, row, column.place);
    }
    if (card.showWatchDetailUrl) card.infos.pNum.display = 'disabled';
    return card;
  }

  /** What is left of a budget stands beside its currency or its remark. */
  private addBudget(field: CardField, row: Cell[]): void {
    if (field.title !== this.titles.budget) return;
    const cell = (reference: string) => plainCell(this.columns.cell(row, reference.replace('@', ''))) ?? '';
    if (field.fronttext) field.value = `${cell(field.fronttext)} ${field.value ?? ''}`;
    else if (field.remark) field.value = `${field.value ?? ''} ${cell(field.remark)}`;
  }

  private placePart(card: DetailCard, field: CardField, row: Cell[]): boolean {
    const { dbname = '' } = field;
    const quantities = card.isParentNode ? this.parentQuantities : this.partQuantities;
    if (this.placePicture(card, field)) return true;
    if (partNames.title(card.isParentNode).includes(dbname)) {
      card.infos.pName = field;
    } else if (quantities.includes(dbname)) {
      Object.assign(field, this.columns.unitOf(row));
      this.columns.copyAttributes(field, row);
      field.value = withoutThousands(field.value);
      card.infos.pNum = field;
    } else {
      this.columns.setParentAttribute(field, row);
      return false;
    }
    return true;
  }

  private placeProduct(card: DetailCard, field: CardField, row: Cell[], position: number): boolean {
    const { dbname = '' } = field;
    this.columns.setAttributes(field, row);
    if (this.placePicture(card, field)) return true;
    if (this.names.includes(dbname)) {
      card.infos.pName = field;
    } else if (this.quantities.includes(dbname)) {
      Object.assign(field, this.columns.unitOf(row));
      this.columns.copyAttributes(field, row);
      window.dealList?.(this.list, field, position);
      field.value = withDecimals(withoutThousands(field.value) || 0, this.placesOf(field));
      card.infos.pNum = field;
    } else {
      if (counted.includes(dbname)) this.columns.countAttributes(field, row);
      return false;
    }
    return true;
  }

  private placePicture(card: DetailCard, field: CardField): boolean {
    if (!this.pictures.includes(field.dbname?.toLowerCase() ?? '')) return false;
    field.hasImg = true;
    card.infos.pImg = field;
    return true;
  }

  /** For cards on which a column stays as it is where its condition can't be worked out, or only has it shown. */
  protected displayOf({ display }: CardField, place: number): string {
    return (display !== 'block' && display) || this.columns.headers[place]!.display || '';
  }

  private placesOf({ numbit }: CardField): number | undefined {
    return Number(numbit) || this.form.numberbit;
  }

  /** Puts a column among the info lines or the fields of its card; a column that fits nowhere isn't shown. */
  protected place(card: DetailCard, field: CardField, row: Cell[], place: number): void {
    const { dbname = '', display = '' } = field;
    if (readOnly.includes(display) && this.hasLines) {
      this.placeReadOnly(card, field, row);
    } else if (display === 'editable' && !['LineTag', 'ctrlCol', 'unitname'].includes(dbname)) {
      this.placeEditable(card, field, row);
    } else if (dbname === 'LineTag' || dbname === 'ctrlCol') {
      field.value = field.text = spanText(field.value);
      addField(card, field);
    } else this.placeOther(card, field, row, place);
  }

  /** A column that is neither edited nor read on most forms. */
  protected placeOther(_card: DetailCard, _field: CardField, _row: Cell[], _place: number): void {}

  private placeReadOnly(card: DetailCard, field: CardField, row: Cell[]): void {
    const { dbname = '', title, uitype } = field;
    if (uitype === 'numberbox') field.value = this.writtenNumber(field);
    else if (uitype === 'selectbox' || uitype === 'radioboxs') this.showOption(field);
    if (dbname === 'PackCode') {
      card.hasPackCode = true;
      card.packCode = field;
    }
    const isAssistant =
      dbname.toLowerCase() === 'assistnum' && title === this.titles.assistant && isNotSupportEditState(field);
    if (isAssistant || (dbname === 'xlh' && !this.form.isApproval)) this.placeWithUnit(card, field, row);
    else this.placeLine(card, field, row);
  }

  /** A choice that is only read shows the name of its option. */
  protected showOption(field: CardField): void {
    field.value = optionOf(field.source, field.value)?.n ?? '';
  }

  protected placeLine({ infos }: DetailCard, field: CardField, _row: Cell[]): void {
    infos.pInfos.push(field);
  }

  private placeEditable(card: DetailCard, field: CardField, row: Cell[]): void {
    const { dbname = '' } = field;
    if (dbname.toLowerCase() === 'assistnum' && field.unit) {
      this.placeWithUnit(card, field, row);
      return;
    }
    if (dbname === 'CarUseOrderNUmber' && this.form.cardCount === 0) {
      Object.assign(field, { delete: true, value: t('车辆1'), text: t('车辆1') });
    }
    if (dbname === 'ServerMoney') field.visible = field.nshow = false;
    addField(card, field);
  }

  /** Its unit names a column. */
  private placeWithUnit(card: DetailCard, field: CardField, row: Cell[]): void {
    const unit = plainCell(this.columns.cell(row, (field.unit ?? '').replace('@', '')));
    if (isEmpty(unit) && this.needsUnit) return;
    field.unit = String(unit ?? '');
    addField(card, field);
  }

  private writtenNumber(field: CardField): CardField['value'] {
    const { value } = field;
    if (value === undefined || Number.isNaN(Number(value))) return '';
    return withDecimals(value, this.placesOf(field) ?? (this.form.roundsOnce ? 0 : undefined));
  }
}

/** The cards of most forms. */
export class PlainCards extends CardBuilder {
  protected override isOnlyRead({ dbname = '', display = '', dynattributes = [] }: ColumnHeader): boolean {
    const name = dbname.toLowerCase();
    if (this.isParts || this.quantities.includes(dbname) || notOnlyRead.includes(name)) return false;
    if (this.names.includes(dbname) || this.pictures.includes(name)) return true;
    return readOnly.includes(display) && !dynattributes.some(({ n }) => n === 'display');
  }
}

/** A field starts with its default where the row has no value, also on a card that isn't drawn. */
export function addField(card: DetailCard, field: CardField): void {
  const start = field.defaultVal || field.defvalue;
  if (start && isEmpty(field.value)) {
    field.value = start;
    if (isEmpty(field.text)) field.text = start;
  }
  card.details.push(field);
}

/** The text inside the first span of a marked-up label. */
const spanText = (value: CardField['value']) =>
  /<span[^>]*>([\s\S]*?)<\/span>/.exec(String(value))?.[1] ?? String(value ?? '');
