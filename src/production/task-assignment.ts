/** A part of a process is given to a work centre and a machine, with the tools that the work needs. */
import { nameOf } from '@/document/bill-values';
import { fieldsOf } from '@/document/form-fields';
import { decimalText } from '@/document/numbers';
import { type EditorScript, form } from '@/editor/editor-script';
import type { Choice } from '@/editor/field-answers';
import { addressValue, changeParameter } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { leadTo, toolsHook, toolButtons } from './report-tools';

const QUANTITY = 'Num';
const WORK_CENTRE = 'WorkCenterID';

/** What the page of the tools is told, by the fields in which it is chosen. */
const parameters: Record<string, string | undefined> = { [WORK_CENTRE]: 'WCID', MachineID: 'MLIDs' };

/** The quantity goes without decimals that say nothing. */
function shorten(field: Field): void {
  const quantity = parseFloat(String(field.value));
  if (nameOf(field) === QUANTITY && Number.isFinite(quantity)) field.value = decimalText(quantity);
}

function mayBeSaved(field: Field): boolean {
  const isNothing = nameOf(field) === QUANTITY && parseFloat(String(field.value)) === 0;
  if (isNothing) ui.toast(`${field.title ?? ''}${t('不可低于下限:下限为0')}`);
  return !isNothing;
}

function followChoice({ src }: Choice): void {
  const parameter = src && parameters[nameOf(src)];
  if (!parameter) return;
  for (const button of toolButtons())
    leadTo(button, (page) => changeParameter(page, parameter, addressValue(src.value)));
}

function withWorkCentre(url: string): string {
  const centre = fieldsOf(form().bill.groups)
    .filter((field) => nameOf(field) === WORK_CENTRE)
    .pop();
  return changeParameter(url, 'WCID', addressValue(centre?.value));
}

export function taskAssignment(): EditorScript {
  return {
    hooks: {
      applyCommit: shorten,
      checkNum: mayBeSaved,
      addTaskUtensils: (choice) => followChoice(choice as Choice),
      getUtensilsUrl: withWorkCentre,
      ...toolsHook(),
    },
  };
}
