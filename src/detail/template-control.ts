/** The text of a reply: one of the templates, or what the user writes. Each stays while the other is looked at. */
import { callbackOf } from '@/fields/link-address';
import { TextareaControl } from '@/fields/plain-controls';
import { isBusy } from '@/frame/commands';
import { openAnswer } from '@/frame/server-links';
import { isEmpty } from '@/document/values';
import { storedHostUrl } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Field, FieldOption } from '@/shell/page-document';

declare global {
  interface PageRoot {
    /** Tells the page of a reply what its text is by now. */
    autoInputIntro?(text: string): void;
  }
}

const TEMPLATES = 0;

export class TemplateControl extends TextareaControl {
  tabcurrent = TEMPLATES;
  /** The chosen template. */
  oindex: FieldOption['v'] = '';
  ovalue = '';
  /** What the user has written, while the templates are shown. */
  textareavalue = '';

  created(): void {
    const { datas, templates } = this;
    const current = templates.find(({ n }) => n === datas.value);
    const [first] = templates;
    if (current ?? first) this.keep((current ?? first)!);
    if (isEmpty(datas.value) && first) datas.value = first.n;
    else if (!current) this.tabcurrent = 1;
    this.tell();
  }

  get templates(): FieldOption[] {
    return this.datas.source?.options ?? [];
  }

  get tabs() {
    return [{ caption: t('选择模板') }, { caption: t('自由填写') }];
  }

  get placeholder(): string {
    return t('请输入完成情况');
  }

  private keep({ v, n = '' }: FieldOption): void {
    this.oindex = v;
    this.ovalue = n;
  }

  select(template: FieldOption): void {
    this.keep(template);
    this.datas.value = this.ovalue;
    this.tell();
  }

  tabLineChange({ index }: { index: number }): void {
    const { datas } = this;
    if (index === this.tabcurrent) return;
    if (index === TEMPLATES) this.textareavalue = String(datas.value ?? '');
    datas.value = index === TEMPLATES ? this.ovalue : this.textareavalue;
    this.tabcurrent = index;
    this.tell();
  }

  validate(): void {
    super.validate();
    this.tell();
  }

  private tell(): void {
    window.newApp?.autoInputIntro?.(String(this.datas.value ?? ''));
  }

  /** What keeps the reply from being sent. */
  get lack(): string {
    if (!this.isMissing) return '';
    return t(this.tabcurrent === TEMPLATES ? '请选择模版' : '自由填写不可为空');
  }

  /** The server page that adds a template. */
  get url(): string {
    const { url, links } = this.datas as Field;
    const named = url || links?.[0]?.url || callbackOf(this.datas);
    const address = named.includes('url:') ? named.split('url:')[1]! : named;
    if (!address) return '';
    return new URL(address.includes('http') ? address : `${storedHostUrl()}/${address}`, location.href).href;
  }

  async openlink(): Promise<void> {
    const { url } = this;
    if (!url || isBusy()) return;
    await openAnswer({ url, envelope: window.getParams(), button: {} });
  }
}
