/** The cards of goods to confirm. Where a column stands follows from whether it can be edited, whatever it holds. */
import { isEncoded, plainCell } from '@/document/cells';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { isEmpty } from '@/document/values';
import { CardBuilder } from '@/editor/card-builder';
import { t } from '@/shell/language';
import type { Cell } from '@/shell/page-document';

/** What tells single pieces apart is shown as a field, also where it can't be edited. */
const marks = ['ph', 'xlh', 'UDI', 'mjph'];

export class ConfirmationCards extends CardBuilder {
  protected override place(
    { infos, details }: DetailCard,
    field: CardField,
    row: Cell[],
    place: number,
  ): void {
    const { dbname = '', title } = field;
    // Units can be chosen whatever the conditions of their column come to.
    if (dbname === 'AssistUnit') field.display = this.columns.headers[place]!.display;
    const display = (field.display = this.displayOf(field, place));
    // Numbers stay as the server has written them.
    if (!isEncoded(row[place])) field.value = plainCell(row[place]) as CardField['value'];
    if (display === 'readonly') {
      if (marks.includes(dbname)) details.push(field);
      // The other lines are shown whatever their column says of that.
      else infos.pInfos.push({ ...field, visible: true });
      return;
    }
    if (display !== 'editable' && display !== 'disedit') return;
    if (dbname.toLowerCase() === 'assistnum') {
      const unit = plainCell(this.columns.cell(row, 'assistunitname'));
      const isOwn = display === 'disedit' && dbname === 'AssistNum' && title === t('辅助数量');
      if (!isEmpty(unit)) field.unit = String(unit);
      if (!isEmpty(unit) || isOwn) details.push(field);
    } else if (display === 'editable') details.push(field);
  }
}
