/** What keeps the plans of a supplier in step: how it is paid, how its invoices come, and how both are reconciled. */
import { eventName, fieldCallback } from '@/document/field-callback';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { type EditorScript, form } from '@/editor/editor-script';
import type { Choice } from '@/editor/field-answers';
import { SheetPlans } from '@/frame/sheet-plans';
import { readCall } from '@/shell/literals';
import type { Field } from '@/shell/page-document';
import { initialsOf } from '@/shell/pinyin';

const names = { payment: 'payoutMode', receipt: 'invoiceMode', mode: 'payOutReconciliationType' };

const fields = () => fieldsOf(form().bill.groups);

/** The code by which the supplier is found. */
async function fillCode(): Promise<void> {
  const name = String(fieldNamed(fields(), 'name')?.value ?? '');
  const code = await initialsOf(name);
  const field = fieldNamed(fields(), 'pym');
  // The name may have been typed on meanwhile.
  if (field && name === String(fieldNamed(fields(), 'name')?.value ?? '')) field.value = field.text = code;
}

/** `keepsMode`: a plan may name the way of reconciliation that it begins with. */
export function supplierForm({ keepsMode }: { keepsMode: boolean }): EditorScript {
  function run(command: string): void {
    const call = readCall(command);
    if (call?.name === 'getPYM') void fillCode().catch(console.warn);
    else new SheetPlans(fields(), names, keepsMode).run(command);
  }

  return {
    hooks: {
      listCallback(_page, choice) {
        const [, command] = /client:(.*)/s.exec(eventName(choice as Field) ?? '') ?? [];
        if (command === undefined) void form().listCallback(choice as Choice, true);
        else run(command);
      },
      inputCallback(_page, field) {
        const callback = fieldCallback(field);
        if (callback) void form().listCallback({ ...field, callback } as Choice);
      },
    },
  };
}
