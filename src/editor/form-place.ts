/** A field in its place on a form, and what the page draws there. */
import type { Component } from 'vue';
import { isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field, Group } from '@/shell/page-document';
import type { EditorPage } from './editor-page';

/** Whether a form has one of these titles. */
export const isTitled = ({ topbar }: Pick<EditorPage, 'topbar'>, ...titles: string[]): boolean =>
  titles.some((title) => t(title) === topbar.topbarTitle);

export interface FormPlace {
  /** What tells forms apart; each page has it. */
  page: Pick<EditorPage, 'topbar' | 'qvml' | 'isScanWindow' | 'isApproval' | 'cardStyles' | 'hasCards'>;
  group: Group;
  field: Field;
  /** The place in the group. */
  index: number;
}

export interface FieldRule {
  applies(place: FormPlace): boolean;
  /** Gets page, group and field. */
  view?: Component;
  /** Or the global name of a field component. Nothing is drawn without either. */
  component?: string;
}

/** The first rule that applies counts; a field without one is shown by its component. */
export const ruleFor = (rules: FieldRule[], place: FormPlace): FieldRule | undefined =>
  rules.find(({ applies }) => applies(place));

/** For rules that know fields by their names. */
export const isNamed =
  (...names: string[]) =>
  ({ field }: FormPlace): boolean =>
    names.includes(field.dbname ?? '');

/** The same, while the fields are to be seen. */
export const isShownAs =
  (...names: string[]) =>
  (place: FormPlace): boolean =>
    isNamed(...names)(place) && isSet(place.field.visible);
