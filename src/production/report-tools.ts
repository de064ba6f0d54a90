/** The tools that are assigned to a task. They are chosen on a page of their own. */
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';

export interface ToolChoice {
  /** The chosen tools; the same as encoded text. */
  oldData?: unknown;
  encodeData?: string;
  UsedNum?: number | string;
}

const PARAMETER = 'ToolsJsonResult=';

const formFields = (): Field[] => fieldsOf(window.newApp?.bill?.groups);

function takeTools({ oldData = {}, encodeData = '', UsedNum }: ToolChoice): void {
  const fields = formFields();
  for (const field of fields) if (field.dbname === 'ToolsJsonResult') field.value = JSON.stringify(oldData);
  const children = fields.flatMap((field) => field.children ?? []);
  for (const child of children) {
    if (child.dbname === 'BtnAppointTools') nameTools(child, encodeData);
    if (child.dbname === 'ToolsStatus')
      child.text = child.value = t(Number(UsedNum) > 0 ? '已指定' : '未指定');
  }
}

/** The button opens the page of the tools with those that are chosen already. */
export function nameTools(button: Field, tools: string): void {
  const { keyevent } = (button.autocomplete ?? {}) as { keyevent?: { callback?: string } };
  const [page = ''] = (keyevent?.callback ?? '').split(PARAMETER);
  const callback = `${page}${PARAMETER}${tools}`;
  button.autocomplete = { ...button.autocomplete, keyevent: { callback }, barevent: { callback } };
}

export const listenForTools = (): void =>
  app.addMessageEvent<ToolChoice | null>('utensilsManager', (choice) => takeTools(choice ?? {}));

/** "0" while the tools weren't handed out, "2" for a task without tools. */
export function toolsState(): string {
  const { value, defvalue } = fieldNamed(formFields(), 'IsHasUseTools') ?? {};
  return ['2', '0'].find((state) => [value, defvalue].map(String).includes(state)) ?? '1';
}
