/** Files on their way to the server. They belong to the page: the field's component may be made anew meanwhile. */
import { reactive, toRaw } from 'vue';
import { isInHiddenGroup } from '@/document/field-checks';
import { checkSaves } from '@/shell/save-check';
import type { FileControl } from './file-control';

export interface Upload {
  readonly file: File;
  /** Finds the field again that the file is for. */
  readonly find: () => FileControl | undefined;
  /** How much of the file has gone out, from 0 to 1. */
  sent: number;
  /** It didn't arrive, and waits for another try. */
  hasFailed: boolean;
  /** Breaks it off. */
  stop?: () => void;
}

const uploads = reactive<Upload[]>([]);

/** No form is saved without the files that were chosen for it: the field of the first one says what is wrong. */
function haveArrived(): boolean {
  const field = uploads.map(({ find }) => find()).find(isOnForm);
  if (!field) return true;
  const { element, place } = field;
  if (element) element.scrollIntoView({ block: 'center' });
  else if (window.newApp) window.newApp.shownCard = { position: place.position! };
  field.submitValidate(true);
  return false;
}

/** Whether the user sees the field, or finds it by scrolling. */
const isOnForm = (field?: FileControl) =>
  field && !field.hidden && !(field.element && isInHiddenGroup({ element: field.element }));

export function beginUpload(file: File, find: Upload['find']): Upload {
  checkSaves(haveArrived);
  uploads.push({ file, find, sent: 0, hasFailed: false });
  return uploads[uploads.length - 1]!;
}

export function endUpload(upload: Upload): void {
  const place = uploads.indexOf(upload);
  if (place >= 0) uploads.splice(place, 1);
  upload.stop?.();
}

/** Whether the user still wants the file. */
export const isWanted = (upload: Upload) => uploads.includes(upload);

export const uploadsOf = ({ datas }: FileControl) =>
  uploads.filter(({ find }) => toRaw(find()?.datas) === toRaw(datas));
