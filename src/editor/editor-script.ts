/** The private scripts of forms and of the pages over the camera. */
import { type PrivateScript, privateScript } from '@/shell/private-script';
import type { EditorPage } from './editor-page';

/** The form that a script runs on. */
export const form = () => window.newApp as EditorPage;

export type EditorScript = PrivateScript<FormHooks>;
export const editorScript = (script: EditorScript): void => privateScript(script);

declare global {
  interface ScanHooks {
    /** Ticks or unticks all rows of the sheet. */
    checkBoxSelect?(isTicked: boolean): void;
    /** Takes the ticked rows of the sheet. */
    confirmSelect?(): void;
  }
}

/** The functions of the private script, as pages over the camera know them. */
export const scanHooks = () => window as unknown as ScanHooks;

export type ScanScript = PrivateScript<ScanHooks>;
export const scanScript = (script: ScanScript): void => privateScript(script);
