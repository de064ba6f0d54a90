/** Forms whose fields tell the server of their changes, and that take its answers field by field. */
import type { BillValues } from '@/document/bill-values';
import { eventName } from '@/document/field-callback';
import { addChoice, type Choice } from '@/editor/field-answers';
import type { FieldEvents } from '@/editor/field-events';
import { fieldEvent, type Question, tellServer } from '@/document/questions';
import { SmallForm } from '@/editor/small-form';
import type { Field, GroupLayout, PageDocument } from '@/shell/page-document';
import { renewedGroups, showTitles, withLayout } from './plain-form';

export const toldEvents = {
  listcallback: 'listCallback',
  inputfocuschange: 'inputFocusChange',
} satisfies FieldEvents<ToldForm>;

export abstract class ToldForm extends SmallForm {
  override formEvents: Record<string, string> = toldEvents;

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    showTitles(this.bill.groups);
  }

  /** What the form takes of a picked row. */
  protected abstract takePicked(row: Choice): void;

  /** With a kind, the event itself is given. */
  override listCallback(choice: Choice | string, kind?: unknown): Promise<void> | void {
    if (typeof choice === 'string' || kind !== undefined) return this.tellChoice(fieldEvent(String(choice)));
    const question = fieldEvent(eventName(choice.src ?? (choice as Field)) ?? '');
    // A field that was filled by a scan comes itself, and no row with it.
    if (!choice.src) return this.tellChoice(question);
    this.takePicked(choice);
    const complete = (posted: BillValues) => {
      question.complete?.(posted);
      addChoice(posted, choice);
    };
    return this.tellChoice({ ...question, complete });
  }
  protected tellChoice(question: Question): Promise<void> {
    return this.tell(question);
  }
  inputFocusChange(field: Field) {
    const event = eventName(field);
    return event ? this.tell(fieldEvent(event)) : undefined;
  }
  private tell(question: Question): Promise<void> {
    return tellServer(question, (answer) => {
      if (typeof answer === 'object') this.updateBillDatasToDatas(answer);
    });
  }

  override updateBillDatasToDatas({ body }: PageDocument) {
    this.bill.groups = renewedGroups(this.bill.groups ?? [], body?.callback ?? {});
  }
  override updateBillDatasUi(layouts?: GroupLayout[]) {
    this.bill.groups = withLayout(this.bill.groups ?? [], layouts);
  }
}
