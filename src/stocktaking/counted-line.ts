/** The page of a counted line. Its tool doesn't save: it hands the line back to the form of the count. */
import { fieldsOf } from '@/document/form-fields';
import { titleHolds } from '@/document/titles';
import { EditorPage } from '@/editor/editor-page';
import type { FormKind } from '@/editor/form-kind';
import { mayPost } from '@/frame/commands';
import { t } from '@/shell/language';
import type { Field, Group, PageDocument } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { currentWindow } from '@/shell/surface';
import { lineFields } from './count-fields';
import { showStates, takeQuantity, takeValues } from './line-quantities';

const ownFields = ({ bill }: EditorPage): Field[] =>
  fieldsOf(bill.groups?.filter(({ title }) => titleHolds(title, '基本信息')));

export class CountedLine extends EditorPage {
  readonly formulasRest = true;

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    this.topbar.privateBtnEvent = true;
    for (const field of ownFields(this)) {
      if (field.dbname === 'BookAssistNum' || field.dbname === 'AssistNum') field.display = 'readonly';
    }
    showStates();
  }
  override async topBarClick() {
    if (!(await mayPost()) || !maySave()) return;
    const { rowIndex } = this.qvml as PageDocument & { rowIndex?: unknown };
    // The places of its card and of its row.
    app.sendMessage('refreshListItem', [this.bill, rowIndex, rowIndex]);
    currentWindow()?.close();
  }
  override takeNewGroups(groups: Group[]) {
    takeValues(groups);
    return true;
  }
  override updateProduct(field?: Field, position?: number) {
    if (field) takeQuantity(field);
    else super.updateProduct(field, position);
  }
  /** A line has no total. */
  override sumvUpdate(field?: Field) {
    if (!field) super.sumvUpdate();
  }
  /** What was counted too much, or lacks. */
  get countedDifference(): Field['value'] {
    return ownFields(this).find(({ dbname }) => dbname === 'num3')?.value;
  }
}

export const countedLineForm: FormKind = { page: CountedLine, components: lineFields };

/** The form of a count sends its lines, too. */
export const countedLine = ({ body }: PageDocument): FormKind | undefined =>
  body.bill?.ui?.title === t('盘点明细编辑') ? countedLineForm : undefined;
