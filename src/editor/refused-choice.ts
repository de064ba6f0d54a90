/** A choice that has led to a question. When the user doesn't agree, the field holds again what it held before. */
import { fieldsOf } from '@/document/form-fields';
import { formerValue } from '@/fields/former-values';
import { cancelQuestion } from '@/frame/second-confirmation';
import type { Field } from '@/shell/page-document';

interface PendingChoice extends Field {
  /** What the field of a chosen option held before. */
  originObj?: Pick<Field, 'dbname' | 'text' | 'value'>;
  /** The field for which a row was picked, where that isn't the choice itself. */
  src?: Field;
}

export function askAboutChoice(choice: unknown, question: string): void {
  window.confirmDialog(question, choice);
  // It isn't a save that waits for the user.
  window.bottomToolsConfirm = '';
}

export function takeBack(choice: PendingChoice): void {
  const { originObj, src = choice } = choice;
  const name = originObj?.dbname ?? (src.uitype === 'linkbox' ? src.dbname : undefined);
  for (const field of fieldsOf(window.newApp?.bill?.groups).flatMap((one) => [
    one,
    ...(one.children ?? []),
  ])) {
    const before = name && field.dbname === name && (originObj ?? formerValue(field));
    if (before) Object.assign(field, { text: before.text, value: before.value });
  }
  cancelQuestion();
  window.listCallbackConfirmData = null;
}
