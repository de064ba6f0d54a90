/** The page for the lines of an inspection: what is only read stands among the fields of their cards. */
import type { CardField, DetailCard } from '@/document/detail-rows';
import { addField, CardBuilder } from '@/editor/card-builder';
import { isNotSupportEditState } from '@/editor/card-columns';
import { EditorPage } from '@/editor/editor-page';
import { formTitled } from '@/editor/form-kind';
import type { Cell } from '@/shell/page-document';

class LineCards extends CardBuilder {
  protected override readonly hasLines = false;

  protected override place(card: DetailCard, field: CardField, row: Cell[], place: number): void {
    if (isNotSupportEditState(field)) addField(card, field);
    else super.place(card, field, row, place);
  }
}

export class InspectionLines extends EditorPage {
  override CardBuilder = LineCards;
}

export const inspectionLines = formTitled('质检明细', { page: InspectionLines });
