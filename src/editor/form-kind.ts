/** The page that a private script brings for the forms of its server page. Without one, they have the editor's own. */
import type { Component } from 'vue';
import { titleOf } from '@/document/titles';
import { t } from '@/shell/language';
import type { PageDocument } from '@/shell/page-document';
import type { EditorPage } from './editor-page';

export interface FormKind {
  page: new () => EditorPage;
  view?: Component;
  /** Components of the form's own, in the place of others of their names. */
  components?: Record<string, Component>;
}

/** One server page may send several forms, such as that of a line: then the script looks at the document. */
export type ChooseForm = (document: PageDocument) => FormKind | undefined;

/** A page for the form of a title. */
export const formTitled =
  (title: string, form: FormKind): ChooseForm =>
  ({ body }) =>
    titleOf(body.bill) === t(title) ? form : undefined;

let chooseForm: ChooseForm | undefined;

export function bringForm(form: FormKind | ChooseForm): void {
  chooseForm = 'page' in form ? () => form : form;
}

export const broughtForm = (document: PageDocument): FormKind | undefined => chooseForm?.(document);
