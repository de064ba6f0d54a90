/** The attachment field: a list of files, which are uploaded as soon as they are chosen. */
import { changePath, storedHostUrl } from '@/shell/addresses';
import { t } from '@/shell/language';
import { callService } from '@/shell/native';
import type { ShownFile, StoredFile } from '@/shell/page-document';
import { field } from './field';
import { fileKind } from './file-kinds';
import { FilesControl } from './files-control';
import InputFile from './InputFile.vue';
import { loadLate } from './late-scripts';
import { findLater, presentFields } from './present-fields';
import { pathBelowRoot, withSession } from './stored-files';
import { beginUpload, endUpload, isWanted, type Upload, uploadsOf } from './uploads';

const LARGEST = 512000000;

/** These fields post the ids of their files; all others post paths. */
const fieldsOfIds = ['FileID', 'FileId', 'attachurl', 'UploadWorkBook', 'Attachment'];

/** What the server answers to an upload. */
export interface Uploaded {
  /** What is posted for the file: its id, or its path. */
  id: string;
  filename: string;
  filepath: string;
  size?: string | number;
}

export class FileControl extends FilesControl {
  readonly inputRef = `file${Date.now()}`;
  /** A new file takes the place of the old one. */
  readonly isSingleFile = this.datas.dbname === 'FileID';
  readonly isUserFileId = fieldsOfIds.includes(this.datas.dbname ?? '');

  protected entryOf({ filename, filepath, size, dbhwnd, serverid }: StoredFile): ShownFile {
    const id = dbhwnd || serverid;
    return {
      ...(id && { id: String(id) }),
      filename,
      filepath: pathBelowRoot(filepath),
      size,
      type: fileKind(filename),
    };
  }

  follow(): void {
    super.follow();
    const { dbname = '' } = this.datas;
    app.addMessageEvent(`${dbname}clear`, () => {
      for (const field of presentFields(dbname)) {
        if (!(field instanceof FileControl)) continue;
        field.clearImg();
        field.writeValue();
      }
    });
  }

  get uploads(): Upload[] {
    return uploadsOf(this);
  }

  uploadFile(file: File): Promise<void> | void {
    this.msg = '';
    if (file.size > LARGEST) return window.alert(`${t('文件超过500M上传限制，禁止上传')}！`);
    return this.send(beginUpload(file, findLater(this, 'undrawn')));
  }

  /** Sends a file, also once more. Until it has arrived or is given up, the form can't be saved without it. */
  async send(upload: Upload): Promise<void> {
    const isRetry = upload.hasFailed;
    Object.assign(upload, { hasFailed: false, sent: 0 });
    try {
      const { sendFile } = await loadLate(() => import('./file-upload'), isRetry);
      const { uploaded, message = '', hasFailed = false } = await sendFile(this, upload);
      if (!isWanted(upload)) return;
      const field = upload.find();
      if (field) field.msg = message;
      if (uploaded) field?.take(uploaded);
      if (hasFailed) upload.hasFailed = true;
      else endUpload(upload);
    } catch (failure) {
      console.warn(failure);
      upload.hasFailed = true;
    }
  }

  giveUp(upload: Upload): void {
    this.msg = '';
    endUpload(upload);
  }

  take({ id, filename, filepath, size }: Uploaded): void {
    const { datas, isSingleFile, isUserFileId } = this;
    const path = isUserFileId ? pathBelowRoot(filepath) : filepath;
    if (isSingleFile) {
      if (datas.files?.length) {
        datas.files = [{ dbhwnd: id, downurl: filepath, filepath, filename, size }];
      }
      this.clearImg();
    }
    this.add({ id, filename, filepath: path, size, type: fileKind(filename) });
  }

  delFile(_file: ShownFile, position: number): void {
    this.list.splice(position, 1);
    const { files } = this.datas;
    if (files && position < files.length) {
      files.splice(position, 1);
      this.noteFiles();
    }
    this.writeValue();
  }

  preViewFile({ filepath = '', filename }: ShownFile): void {
    const host = storedHostUrl();
    const address = /sysa/i.test(filepath)
      ? changePath(host, (path) => path.replace('/sysa', '')) + filepath
      : `${host}/${filepath}`;
    callService('ServiceManager', 'previewFile', [withSession(address), filename]);
  }

  problem(): string {
    // What the user doesn't see, he can neither send again nor remove.
    const uploads = this.hidden ? [] : this.uploads;
    if (uploads.some(({ hasFailed }) => hasFailed)) return t('有附件未上传成功，请重试或移除');
    return uploads.length ? t('附件正在上传，请稍候') : super.problem();
  }
}

export default field(FileControl, InputFile);
