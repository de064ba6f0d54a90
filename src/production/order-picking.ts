/** Materials are taken out for orders: each product is a card, with its parts below it. */
import { markRaw } from 'vue';
import { cardStyles, generalCards } from '@/editor/card-lists';
import DetailLines from '@/editor/DetailList.vue';
import { EditorPage } from '@/editor/editor-page';
import { editorRules } from '@/editor/field-rules';
import { formTitled } from '@/editor/form-kind';
import { isNamed } from '@/editor/form-place';
import { PickingCards } from './picking-cards';

const LINES = 'lllvw';

export class OrderPicking extends EditorPage {
  override CardBuilder = PickingCards;
  override cardStyles = { ...cardStyles, [LINES]: { ...generalCards, hasParts: true } };
  override fieldRules = markRaw([{ applies: isNamed(LINES), view: DetailLines }, ...editorRules]);
}

export const orderPicking = formTitled('生产按单领料', { page: OrderPicking });
