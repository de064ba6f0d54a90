/** Files on their way to the server. They belong to the page: the field's component may be made anew meanwhile. */
import { reactive } from 'vue';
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

export function beginUpload(file: File, find: Upload['find']): Upload {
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

export const uploadsOf = (control: FileControl) => uploads.filter(({ find }) => find() === control);
