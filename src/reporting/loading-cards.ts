/** The cards of loaded material: what there is of a batch, and how much of it is loaded, stand among the fields. */
import type { CardField, DetailCard } from '@/document/detail-rows';
import { addField, CardBuilder } from '@/editor/card-builder';
import type { Cell } from '@/shell/page-document';

const amounts = ['CanUseNum', 'UsedNum'];
const ownFields = [...amounts, 'BatchNumber', 'SerialNumber'];
const placed = ['readonly', 'disedit', 'locked', 'editable'];

export class LoadingCards extends CardBuilder {
  protected override readonly nameColumns = ['ProductName', 'title', 'Title', 'ProTitle', 'protitle'];
  protected override readonly pictures = ['productphoto', 'productpictureurl'];
  protected override readonly partQuantities = ['num1', 'NumPlan', 'UsedNum'];

  protected override place(card: DetailCard, field: CardField, row: Cell[], place: number): void {
    const { dbname = '', display = '' } = field;
    if (amounts.includes(dbname) && !this.isParts) field.unit = this.columns.unitOf(row).unitname;
    if (ownFields.includes(dbname) || !placed.includes(display)) addField(card, field);
    else super.place(card, field, row, place);
  }
}
