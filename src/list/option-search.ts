/** The page for a field with more options than its sheet can show: a part of a name finds the option. */
import { toRaw } from 'vue';
import { optionsOf } from '@/fields/options';
import { closeWith } from '@/frame/picker-answer';
import { phrase, t } from '@/shell/language';
import type { Field, FieldOption } from '@/shell/page-document';
import { currentWindow, type PageWindow } from '@/shell/surface';

/** What the field hands over. */
type FieldWindow = PageWindow & { datas?: Field; cbname?: string };

export class OptionSearch {
  title = '';
  options: FieldOption[] = [];
  key = '';
  marked?: FieldOption = undefined;
  /** The message with which the page answers. */
  cbname = '';

  start(): void {
    document.addEventListener('plusready', () => this.show(), { once: true });
  }

  show(): void {
    const { datas = {}, cbname = '' } = (currentWindow() ?? {}) as Partial<FieldWindow>;
    this.title = document.title = datas.title ?? '';
    this.options = optionsOf(datas);
    this.cbname = cbname;
  }

  get shown(): FieldOption[] {
    return this.options.filter(({ n }) => String(n).includes(this.key));
  }

  searchKey(key: string): void {
    this.key = key;
    this.marked = undefined;
  }

  clearKey(): void {
    this.searchKey('');
  }

  save(): void {
    const { marked } = this;
    if (!marked) return ui.toast(phrase(t('请选择'), t(this.title)));
    closeWith(
      () => app.sendMessage(this.cbname, toRaw(marked)),
      () => ui.close(),
    );
  }

  back(): void {
    currentWindow()?.close();
  }
}
