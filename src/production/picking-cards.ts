/** The cards of material that is taken out or loaded: a line may stand for several. */
import { cellContent } from '@/document/cells';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { fillTemplate } from '@/document/templates';
import { CardBuilder } from '@/editor/card-builder';
import type { Cell } from '@/shell/page-document';

export class PickingCards extends CardBuilder {
  /** A line that stands for several has a page on which these are seen. */
  protected override placeLine(card: DetailCard, field: CardField, row: Cell[]): void {
    if (field.dbname !== 'listIds') return super.placeLine(card, field, row);
    const link = field.mobileui?.linkurl;
    if (!field.value || !link) return undefined;
    const url = fillTemplate(link, (name) => cellContent(this.columns.cell(row, name)).value ?? '', {
      url: true,
    });
    const fields = fieldsOf(this.form.groups);
    const valueOf = (name: string) => fieldNamed(fields, name)?.value;
    card.showWatchDetailUrl = fillTemplate(url, valueOf, {
      placeholders: ['@[name]'],
      url: true,
      once: true,
    });
    return undefined;
  }
}
