/** The cards of loaded material: what there is of a batch, and how much of it is loaded, stand among the fields. */
import type { CardField, DetailCard } from '@/document/detail-rows';
import { addField, type CardForm } from '@/editor/card-builder';
import { PickingCards } from '@/production/picking-cards';
import type { Cell, ListView } from '@/shell/page-document';

const amounts = ['CanUseNum', 'UsedNum'];
const ownFields = [...amounts, 'BatchNumber', 'SerialNumber'];

export class LoadingCards extends PickingCards {
  protected override names = ['ProductName', 'title', 'Title', 'ProTitle', 'protitle'];
  protected override partQuantities = ['num1', 'NumPlan', 'UsedNum'];
  protected override pictures = ['productphoto', 'productpictureurl'];

  constructor(list: ListView, form: CardForm) {
    super(list, { ...form, writesEntries: true });
  }

  protected override place(card: DetailCard, field: CardField, row: Cell[], place: number): void {
    const { dbname = '' } = field;
    if (amounts.includes(dbname) && !this.isParts) field.unit = this.columns.unitOf(row).unitname;
    if (ownFields.includes(dbname)) addField(card, field);
    else super.place(card, field, row, place);
  }
  protected override placeOther(card: DetailCard, field: CardField): void {
    addField(card, field);
  }
}
