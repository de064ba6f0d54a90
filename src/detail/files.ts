/** Files and pictures that a read-only page shows: what it lists of them, and what a tap opens in the host's viewers. */
import { fileKind } from '@/fields/file-kinds';
import { pathBelowRoot } from '@/fields/stored-files';
import { previewFile } from '@/frame/previews';
import { changePath, storedHostUrl } from '@/shell/addresses';
import { parseJson } from '@/shell/json';
import type { Field, StoredFile } from '@/shell/page-document';

export interface FileRecord extends StoredFile {
  /** The kind of its icon. */
  type?: string;
  /** 1 for a file that the user may open. */
  isDetailsPower?: unknown;
  fileUrl?: string;
}

/** How cells write a file. */
interface CellFile {
  FileName?: string;
  FilePath?: string;
  Size?: number;
  /** Nothing, or what counts as 0, when the user may not open it. */
  Verify?: unknown;
}

const isRefused = (verify: unknown) => verify !== undefined && verify !== null && Number(verify) === 0;

const fileAddress = (path = '') => changePath(storedHostUrl(), (base) => base.replace('/sysa', '')) + path;

function entryOf({ FileName = '', FilePath, Size, Verify }: CellFile): FileRecord {
  const filepath = pathBelowRoot(FilePath);
  return {
    filename: FileName,
    filepath,
    size: Size,
    type: fileKind(FileName) || 'defaultFile',
    isDetailsPower: isRefused(Verify) ? Verify : 1,
    fileUrl: fileAddress(filepath),
  };
}

/** The files of a field, or those that the text of a cell tells of. */
export function fileRecords(source?: string | Pick<Field, 'files'>): FileRecord[] {
  if (typeof source === 'object') return source?.files ?? [];
  const records = parseJson<CellFile | CellFile[]>(source);
  return records && typeof records === 'object' ? [records].flat().map(entryOf) : [];
}

export const isPictureName = (name = '') => /\.(?:png|jpe?g)/i.test(name);

/** The host asks for the file with the user's session. */
export function openFile({ isDetailsPower, filepath, filename }: FileRecord): void {
  if (Number(isDetailsPower) === 1) previewFile(fileAddress(filepath), filename);
}
