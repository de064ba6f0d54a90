/** The cards of a plan: what is to be counted, and where. Nothing is counted on them. */
import { cellContent, plainCell } from '@/document/cells';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { CardBuilder } from '@/editor/card-builder';
import { t } from '@/shell/language';
import type { Cell } from '@/shell/page-document';
import { choiceOf, labels, serialNumbers } from './count-cards';
import { numberOf, quantityText } from './count-quantities';

export class PlanCards extends CardBuilder {
  protected override quantities = [];

  protected override place({ infos, details }: DetailCard, field: CardField, row: Cell[]): void {
    const { dbname = '', title, display } = field;
    const cell = (name: string) => this.columns.cell(row, name);
    const show = (value = field.text) => {
      field.value = field.text = value;
      infos.pInfos.push(field);
    };
    if (labels[dbname]) {
      field.title ||= t(labels[dbname]);
      return show();
    }
    if (dbname === 'unit' || dbname === 'AssistUnit' || title === t('单位')) return show();
    if (dbname === 'num1' || dbname === 'BookAssistNum')
      return show(quantityText(numberOf(plainCell(cell(dbname)))));
    // Where there are goods of a product, the books know it.
    if (title === t('仓库') && String(plainCell(cell('IsNoKu'))) === '0') {
      return show((plainCell(cell('kuname')) || cellContent(cell('ku')).text) as CardField['value']);
    }
    // What depends on the assist unit is entered when the goods are counted.
    if (field.dynattributes?.some(({ n }) => n === 'display')) return undefined;
    if (dbname === 'kcxlh') field.value = field.text = serialNumbers(field.value);
    else if (display === 'readonly') return show(choiceOf(field));
    else if (display !== 'editable') return undefined;
    return void details.push(field);
  }
}
