/** Materials are taken out for orders: each product is a card, with its parts below it. */
import { markRaw } from 'vue';
import { plainCell } from '@/document/cells';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { fillTemplate } from '@/document/templates';
import { CardBuilder } from '@/editor/card-builder';
import { cardStyles, generalCards } from '@/editor/card-lists';
import DetailLines from '@/editor/DetailList.vue';
import { EditorPage } from '@/editor/editor-page';
import { editorRules } from '@/editor/field-rules';
import { formTitled } from '@/editor/form-kind';
import { isNamed } from '@/editor/form-place';
import type { Cell } from '@/shell/page-document';

class PickingCards extends CardBuilder {
  /** A line that stands for several has a page on which these are seen. */
  protected override placeLine(card: DetailCard, field: CardField, row: Cell[]): void {
    if (field.dbname !== 'listIds') return super.placeLine(card, field, row);
    const link = field.mobileui?.linkurl;
    if (!field.value || !link) return undefined;
    const url = fillTemplate(link, (name) => plainCell(this.columns.cell(row, name)) ?? '', { url: true });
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

const LINES = 'lllvw';

export class OrderPicking extends EditorPage {
  override CardBuilder = PickingCards;
  override cardStyles = { ...cardStyles, [LINES]: { ...generalCards, hasParts: true } };
  override fieldRules = markRaw([{ applies: isNamed(LINES), view: DetailLines }, ...editorRules]);
}

export const orderPicking = formTitled('生产按单领料', { page: OrderPicking });
