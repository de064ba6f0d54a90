/** The tools that are assigned to a task. They are chosen on a page of their own. */
import { fieldNamed } from '@/document/form-fields';
import { Answers } from '@/editor/answers';
import { formFields } from '@/fields/form';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';

export interface ToolChoice {
  /** The chosen tools; the same as encoded text. */
  oldData?: unknown;
  encodeData?: string;
  UsedNum?: number | string;
}

const PARAMETER = 'ToolsJsonResult=';

/** The fields of a name that stand inside others. */
export const innerFields = (name: string): Field[] =>
  formFields()
    .flatMap(({ children = [] }) => children)
    .filter(({ dbname }) => dbname === name);

export const toolButtons = () => innerFields('BtnAppointTools');

function takeTools({ oldData = {}, encodeData = '', UsedNum }: ToolChoice): void {
  for (const field of formFields())
    if (field.dbname === 'ToolsJsonResult') field.value = JSON.stringify(oldData);
  for (const button of toolButtons()) nameTools(button, encodeData);
  for (const state of innerFields('ToolsStatus'))
    state.text = state.value = t(Number(UsedNum) > 0 ? '已指定' : '未指定');
}

/** Changes the address of the page that a button for tools opens. */
export function leadTo(button: Field, change: (page: string) => string): void {
  const { keyevent } = (button.autocomplete ?? {}) as { keyevent?: { callback?: string } };
  const callback = change(keyevent?.callback ?? '');
  button.autocomplete = { ...button.autocomplete, keyevent: { callback }, barevent: { callback } };
}

/** The page of the tools opens with those that are chosen already. */
export const nameTools = (button: Field, tools: string): void =>
  leadTo(button, (page) => `${page.split(PARAMETER)[0]}${PARAMETER}${tools}`);

/**
 * Takes the tools that are chosen for this form. The hook that it gives is asked before their page opens, and may know
 * of a state in which it doesn't.
 */
export function toolsHook(
  stateAt: (position?: number) => string | undefined = () => undefined,
  take: (choice: ToolChoice) => void = takeTools,
): Pick<FormHooks, 'checkProductIsHasUseTools'> {
  const tools = new Answers('utensils');
  tools.take<ToolChoice | null>('utensilsManager', (choice) => take(choice ?? {}));
  return {
    checkProductIsHasUseTools(position) {
      tools.expect();
      return stateAt(position);
    },
  };
}

/** "0" while the tools weren't handed out, "2" for a task without tools. */
export function toolsState(): string {
  const { value, defvalue } = fieldNamed(formFields(), 'IsHasUseTools') ?? {};
  return ['2', '0'].find((state) => [value, defvalue].map(String).includes(state)) ?? '1';
}
