/** The form on which material is taken out for a project, or what is left of it is brought back. */
import { fieldsOf } from '@/document/form-fields';
import { Answers } from '@/editor/answers';
import { type CardStyles, cardStyles, generalCards } from '@/editor/card-lists';
import { EditorPage } from '@/editor/editor-page';
import { isTitled } from '@/editor/form-place';
import type { Group } from '@/shell/page-document';

/** The page of a line sends its groups when it is saved. */
export const SAVED_LINE = 'mx-edit-save';

/** The lines of material, whatever the group is called in which they stand. */
const MATERIAL = 'lllvw';

export class ProjectMaterial extends EditorPage {
  override cardStyles: CardStyles = { ...cardStyles, [MATERIAL]: generalCards };
  /** The page of a line answers the form that has opened it. */
  override readonly answers = new Answers(SAVED_LINE);

  override linesIn(groups: Group[] = []) {
    return fieldsOf(groups)
      .filter(({ dbname, listview }) => dbname === MATERIAL && listview)
      .pop();
  }
  override get choiceButton() {
    return isTitled(this, '项目领料添加') ? { text: '确认领料' } : undefined;
  }
}
