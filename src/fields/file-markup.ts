/** Markup that is built here, of what people have typed and of the files that they have added. */
import { changePath } from '@/shell/addresses';
import type { StoredFile } from '@/shell/page-document';

export const escaped = (text: unknown) =>
  String(text ?? '').replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);

/** The address of a file of the ERP server, whose application's root is written "~". */
export const serverFile = ({ filepath = '' }: StoredFile) =>
  changePath(filepath.replace('~', info.hosturl), (path) => path.replace('/sysa', ''));

export const picture = (address: string) => `<img src="${escaped(address)}">`;

/** The paths of files may leave the "~" out. */
export const fileLink = ({ filename, filepath = '' }: StoredFile) =>
  `<a url="${escaped(serverFile({ filepath: filepath.replace(/^(?=\/)/, '~') }))}">${escaped(filename)}</a>`;
