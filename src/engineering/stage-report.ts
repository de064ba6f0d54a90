/** A report on a phase of a project. How far the phase is, the server works out from what is entered. */
import { fieldCallback } from '@/document/field-callback';
import { type EditorScript, form } from '@/editor/editor-script';
import type { Group } from '@/shell/page-document';

/** The server sends the progress as the first field of the second group. */
function takeProgress(groups: Group[], renewed: Group[]): void {
  const progress = renewed[1]?.fields?.[0];
  if (!progress) return;
  const { dbname, display, value: sent } = progress;
  const value = Number(sent ?? '');
  for (const field of groups.flatMap(({ fields }) => fields)) {
    if (field.dbname !== dbname) continue;
    Object.assign(field, { display }, !Number.isNaN(value) && { value, text: value });
  }
}

export const stageReport: EditorScript = {
  hooks: {
    updateBillGroup: takeProgress,
    dateTimeChange(field) {
      const callback = fieldCallback(field);
      if (callback) void form().listCallback({ callback });
    },
  },
};
