/** The work on a stage of a sales project. */
import { fieldNamed } from '@/document/form-fields';
import { editorScript, form } from '@/editor/editor-script';
import { hasValue, optionsOf } from '@/fields/options';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';

const isFinished = (status: Field) =>
  optionsOf(status).some((option) => hasValue(option, status.value) && option.n.includes(t('执行完毕')));

/** How far the work is, is only asked until it is finished. */
function showCompletion(): void {
  const bars = form().bill.groups?.[0]?.fields.filter(({ title }) => title === t('执行状态'));
  let finished = false;
  for (const child of fieldNamed(bars, 'execstatusbar')?.children ?? []) {
    if (child.dbname === 'Status' && isFinished(child)) finished = true;
    if (child.dbname === 'execValue') child.visible = !finished;
  }
}

editorScript({ hooks: { updateProduct: showCompletion } });
