/** The cards of a plan: what is to be counted, and where. Nothing is counted on them. */
import { cellContent, plainCell } from '@/document/cells';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { CardBuilder } from '@/editor/card-builder';
import { t } from '@/shell/language';
import type { Cell } from '@/shell/page-document';
import { choiceOf, labels, serialNumbers, showLine } from './count-cards';
import { numberOf, quantityText } from './count-quantities';

export class PlanCards extends CardBuilder {
  protected override quantities = [];
  /** The product joins the plan now. */
  isNew = false;

  protected override place(card: DetailCard, field: CardField, row: Cell[]): void {
    const { dbname = '', title } = field;
    const cell = (name: string) => this.columns.cell(row, name);
    const show = (value?: unknown) => showLine(card, field, value);
    if (labels[dbname]) {
      field.title ||= t(labels[dbname]);
      return show();
    }
    if (dbname === 'unit' || dbname === 'AssistUnit' || title === t('单位')) return show();
    if (dbname === 'num1' || dbname === 'BookAssistNum') {
      const quantity = plainCell(cell(dbname));
      // The books of a plan are shown as the server has them; of a product that joins it sends plain numbers.
      return show(this.isNew ? quantityText(numberOf(quantity)) : quantity);
    }
    // Where there are goods of a product, the books know it.
    if (title === t('仓库') && String(plainCell(cell('IsNoKu'))) === '0') {
      return show(plainCell(cell('kuname')) || cellContent(cell('ku')).text);
    }
    // What depends on the assist unit is entered when the goods are counted.
    if (field.dynattributes?.some(({ n }) => n === 'display')) return undefined;
    const isSerials = dbname === 'kcxlh';
    // What is only read isn't posted, but these are. Which of them are counted is chosen with the product.
    if (isSerials) field.value = field.text = serialNumbers(cell(dbname));
    if (isSerials && this.isNew && field.display === 'readonly') field.display = 'editable';
    if (field.display === 'readonly' && !isSerials) return show(choiceOf(field));
    if (!['readonly', 'editable'].includes(field.display ?? '')) return undefined;
    if (this.isNew && title === t('实盘数量')) field.value = field.text = '';
    return void card.details.push(field);
  }
}
