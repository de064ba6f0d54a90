import type { StoredFile } from '../../src/shell/page-document.ts';
import { picture } from '../framework/pictures.ts';

export interface CompanyFile {
  id: number;
  name: string;
  type: string;
  content: Buffer;
}

const FOLDER = 'sysa/upload/';

/** What employees have uploaded, and what has been made for print. Each file is kept under its number, whatever it was called. */
export class Files {
  private readonly kept: CompanyFile[] = [];

  add(name: string, type: string, content: Buffer): CompanyFile {
    const file = { id: this.kept.length + 1, name, type, content };
    this.kept.push(file);
    return file;
  }

  /** The file at a path below the application's root. */
  at(path: string): CompanyFile | undefined {
    const [, number] = /^sysa\/upload\/(\d+)(?:\.\w+)?$/i.exec(path) ?? [];
    return this.kept[Number(number) - 1];
  }

  /** The files that the client has posted for a field: by their numbers, their paths or as the markup of pictures. */
  posted(value: string): StoredFile[] {
    return value.split(',').flatMap((entry) => {
      const [, number] = /(\d+)(?:\.\w+)?(?:'>)?$/.exec(entry) ?? [];
      const file = this.kept[Number(number) - 1];
      return file ? [recordOf(file)] : [];
    });
  }
}

export function createFiles(): Files {
  const files = new Files();
  files.add('采购合同.txt', 'text/plain', Buffer.from('采购合同\n\n甲方：远岫精工制造有限公司\n'));
  files.add('二季度紧固件到货检验记录与处理意见.txt', 'text/plain', Buffer.from('全部合格。\n'));
  for (const shape of ['bolt', 'bearing'])
    files.add(`${shape}.svg`, 'image/svg+xml', Buffer.from(picture(shape)!));
  return files;
}

/** Where the client finds a file, from the application's root on. */
export const pathOf = ({ id, name }: CompanyFile) => `${FOLDER}${id}${/\.\w+$/.exec(name)?.[0] ?? ''}`;

export const sizeOf = ({ content }: CompanyFile) => `${(content.length / 1024).toFixed(3)}KB`;

const recordOf = (file: CompanyFile): StoredFile => ({
  filename: file.name,
  filepath: `~/${pathOf(file)}`,
  size: sizeOf(file),
  dbhwnd: String(file.id),
});
