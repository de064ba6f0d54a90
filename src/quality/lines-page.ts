/** The page for the lines of an inspection: what is only read stands among the fields of their cards. */
import type { CardField, DetailCard } from '@/document/detail-rows';
import { addField, CardBuilder } from '@/editor/card-builder';
import { isNotSupportEditState } from '@/editor/card-columns';
import { EditorPage } from '@/editor/editor-page';
import { formTitled } from '@/editor/form-kind';

class LineCards extends CardBuilder {
  protected override readonly hasLines = false;

  protected override placeOther(card: DetailCard, field: CardField): void {
    if (isNotSupportEditState(field)) addField(card, field);
  }
}

export class InspectionLines extends EditorPage {
  override CardBuilder = LineCards;
}

export const inspectionLines = formTitled('质检明细', { page: InspectionLines });
