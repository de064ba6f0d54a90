/**
 * What fields of files and of pictures share. Such a field shows the files that it came with and those that were added
 * since, and posts their ids. Both stand in the record, so that a copy of it loses no upload.
 */
import { watch } from 'vue';
import { isEmpty, isSet } from '@/document/values';
import type { ShownFile, StoredFile } from '@/shell/page-document';
import { FieldControl, isBlank } from './field-control';

export abstract class FilesControl extends FieldControl {
  protected abstract entryOf(file: StoredFile): ShownFile;

  created(): void {
    super.created();
    const { shownFiles, value, files } = this.datas;
    const isEmptied = isEmpty(value) && this.fileurls.length > 0;
    if (shownFiles?.from === this.filesText && !isEmptied) return;
    this.takeFiles();
    if (files?.length) this.writeValue();
  }

  follow(): void {
    watch(
      () => this.filesText,
      (text) => {
        if (this.datas.shownFiles?.from === text) return;
        this.takeFiles();
        this.writeValue();
      },
    );
    watch(
      () => this.datas.value,
      (value) => {
        if (isEmpty(value) && this.fileurls.length) this.clearImg();
      },
    );
  }

  takeDefaults(): void {}

  private get filesText(): string {
    return JSON.stringify(this.datas.files ?? []);
  }

  private takeFiles(): void {
    const entries = (this.datas.files || []).map((file) => ({ ...this.entryOf(file), isStored: true }));
    this.datas.shownFiles = { from: this.filesText, entries };
  }

  /** The field itself has changed its `files`: what it shows is in step with them. */
  protected noteFiles(): void {
    this.datas.shownFiles!.from = this.filesText;
  }

  get list(): ShownFile[] {
    return this.datas.shownFiles?.entries ?? [];
  }

  /** What is posted, one for each file that has an id. */
  get fileurls(): string[] {
    return this.list.flatMap(({ id }) => (id ? [id] : []));
  }

  protected writeValue(): void {
    // An empty value would have the text posted.
    this.datas.value = this.datas.text = this.fileurls.join(',');
  }

  protected add(entry: ShownFile): void {
    this.list.push(entry);
    this.writeValue();
  }

  /** Empties what is shown; whoever calls it empties the value. */
  clearImg(): void {
    this.datas.shownFiles = { from: this.filesText, entries: [] };
  }

  get required(): boolean {
    return isSet(this.datas.notnull);
  }

  get isMissing(): boolean {
    return isBlank(this.datas.value);
  }
}
