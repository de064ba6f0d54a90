/** A choice that has led to a question. When the user doesn't agree, the field holds again what it held before. */
import { fieldsOf } from '@/document/form-fields';
import { cancelQuestion } from '@/frame/second-confirmation';
import type { Field } from '@/shell/page-document';

interface PendingChoice {
  originObj?: Pick<Field, 'dbname' | 'text' | 'value'>;
}

export function askAboutChoice(choice: unknown, question: string): void {
  window.confirmDialog(question, choice);
  // It isn't a save that waits for the user.
  window.bottomToolsConfirm = '';
}

export function takeBack({ originObj: before }: PendingChoice): void {
  const groups = window.newApp?.bill?.groups;
  const chosen = fieldsOf(groups).filter(({ dbname }) => before && dbname === before.dbname);
  for (const field of chosen) {
    field.text = before!.text;
    field.value = before!.value;
  }
  cancelQuestion();
  window.listCallbackConfirmData = null;
}
