/** The tools of a single report: each row of the server's list is a card whose cells can be changed. */
import { fieldsOf } from '@/document/form-fields';
import type { FieldEvents } from '@/editor/field-events';
import { kindsOf, sheetKinds } from '@/fields/field-kinds';
import { mayPost } from '@/frame/commands';
import { countWhole, saveTools } from '@/packing/assigned-tools';
import type { Field } from '@/shell/page-document';
import { LineForm } from './line-form';

const events: FieldEvents<ToolAssignment> = { inputtextchange: 'sumvUpdate' };

export class ToolAssignment extends LineForm {
  override reflect = {
    ...sheetKinds,
    ...kindsOf({
      'input-text': ['lvwindexcol'],
      'none-box': ['none'],
      'tree-box': ['linkagebox'],
      'detail-buttons': ['ScanfButtonBG'],
    }),
  };
  override cardEvents = events;

  override get listField() {
    return fieldsOf(this.bill.groups)
      .filter(({ listview }) => listview)
      .pop();
  }
  override sumvUpdate(cell?: Field, position = -1) {
    const card = this.billList[position];
    if (card && cell) this.write(card, [cell]);
  }
  override async save() {
    const { lvw } = this;
    if (!lvw || !(await mayPost())) return;
    // Choices tell the page nothing.
    for (const card of this.billList) this.write(card);
    await saveTools(this.bill, lvw, lvw.rows, countWhole);
  }
}
