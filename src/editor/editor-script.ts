/** The private scripts of forms and of the pages over the camera. */
import { type PrivateScript, privateScript } from '@/shell/private-script';
import type { EditorPage } from './editor-page';
import { bringForm, type ChooseForm, type FormKind } from './form-kind';

/** The form that a script runs on. */
export const form = () => window.newApp as EditorPage;

export interface EditorScript extends PrivateScript<FormHooks> {
  /** The page that shows the form, where it isn't the editor's own. */
  form?: FormKind | ChooseForm;
}

export function editorScript({ form, ...script }: EditorScript): void {
  privateScript(script);
  if (form) bringForm(form);
}

export type ScanScript = PrivateScript<ScanHooks>;
export const scanScript = (script: ScanScript): void => privateScript(script);
