/** The form on which a notice of the company is written or changed. */
import type { TopBarRecord } from '@/frame/top-bar';
import type { Dialog } from '@/frame/message-dialog';
import { isEmpty } from '@/document/values';
import { postToService } from '@/own-pages/service';
import { takePageBackKey } from '@/shell/back-key';
import type { InsertRequest } from '@/shell/editor-functions';
import { t } from '@/shell/language';
import { stored } from '@/shell/native';
import type { BillRecord, Field, FieldOption, PageDocument } from '@/shell/page-document';
import { currentWindow, windowDocument } from '@/shell/surface';
import {
  type ChosenPeople,
  choosePeople,
  EVERYONE,
  isSomebody,
  NOBODY,
  sharedWith,
  shareText,
  SOME,
  visibilities,
  writtenText,
} from './sharing';

/** The message with which the chosen people come. */
const PEOPLE = 'filteEvent_notice';

/** Without pictures, links and tables, a notice is plain text. Each of its paragraphs is a line. */
function textToPost(markup: string): string {
  if (/href|src/.test(markup)) return markup;
  const lines = markup.replace(/<br>|<\/(?:p|li|h\d)>(?=<)/g, '\n').replace(/<[^>]*>/g, '');
  if (!/<table/i.test(markup)) return lines;
  const isBlank = !lines.replace(/&nbsp;/g, ' ').trim();
  return isBlank ? '' : markup;
}

export class NoticeForm {
  topbar: TopBarRecord = { topbarTitle: '添加公告', tools: [], needConfirm: true };
  /** The fields are there once the document has been read. */
  isReady = false;
  isNew = true;
  title = '';
  category: Field = {};
  validity: Field = {};
  visibility = EVERYONE;
  /** What is posted for it. Until the user chooses, a new notice is for everyone. */
  private member: FieldOption['v'] | undefined = '0';
  share = '';
  /** The text to begin with, and the id of its editor. */
  content: InsertRequest = { type: 'html', html: '' };
  editor = { id: 0 };
  dialog?: Dialog;
  /** The notice is on its way, or has arrived: it isn't sent twice. */
  isSaving = false;

  private saveUrl = '';
  private people: Field = {};
  private options: FieldOption[] = [];
  private before = '';

  onPageLoad(): void {
    app.addMessageEvent<ChosenPeople | null>(PEOPLE, (chosen) => (this.share = shareText(chosen)));
    const bill = windowDocument()?.body.bill;
    if (!bill) return;
    this.topbar.topbarTitle = document.title = bill.caption ?? '';
    this.isNew = bill.caption === t('公告添加');
    this.read(bill);
    this.isReady = true;
    takePageBackKey({ isOpen: () => this.isSaving || !this.isUnchanged, leave: () => this.backConfirm() });
  }

  private read({ groups = [], tools = [] }: BillRecord): void {
    const field = (group: number, place: number): Field => groups[group]?.fields[place] ?? {};
    const [category, validity, visibility] = [field(0, 1), field(1, 1), field(1, 2)];
    this.saveUrl = tools[0]?.url ?? '';
    this.people = field(2, 0);
    this.share = String(this.people.value ?? '');
    this.options = visibility.source?.options ?? [];
    category.defvalue = this.isNew ? '' : category.value;
    validity.defvalue = this.isNew ? '0' : validity.value;
    Object.assign(this, { category, validity });
    if (this.isNew) return;
    this.title = String(field(0, 0).text ?? '');
    this.content.html = String(field(1, 0).text ?? '');
    const named = visibilities.findIndex(({ name }) => visibility.text === t(name));
    this.mark(named < 0 ? NOBODY : named);
    this.before = this.state();
  }

  /** What a change of the notice changes. */
  private state(): string {
    const { title, category, validity, visibility } = this;
    return JSON.stringify([
      title,
      String(category.value ?? ''),
      String(validity.value ?? ''),
      visibility,
      writtenText(this.editor, this.content),
    ]);
  }

  // Who may read it

  private mark(visibility: number): void {
    this.visibility = visibility;
    this.member = this.options[visibility]?.v;
  }

  selClick(visibility: number): void {
    this.mark(visibility);
    if (visibility !== SOME) return;
    void choosePeople(this.people, this.share, PEOPLE).catch(console.warn);
  }

  // Saving

  /** What the notice still lacks. */
  private problem(text: string): string | undefined {
    if (!this.title) return '请添加公告主题';
    if (isEmpty(this.category.value)) return '请选择公告分类';
    if (!text.trim()) return '请添加公告内容';
    if (this.visibility === SOME && !sharedWith(this.share).some(isSomebody)) return '请选择可见范围';
    return undefined;
  }

  async submint(): Promise<void> {
    if (this.isSaving) return;
    const text = textToPost(writtenText(this.editor, this.content));
    const problem = this.problem(text);
    if (problem) return ui.toast(t(problem));
    const values = {
      title: this.title,
      sort2: this.category.value,
      intro: text,
      validDays: this.validity.value,
      member: this.member,
      share: this.share,
      ClientHostUrl: info.hosturl,
      __RealDomJSON: '',
    };
    const datas = Object.entries(values).map(([id, val]) => ({ id, val }));
    this.isSaving = true;
    // The user has been told of a failure by then, and the notice stands.
    this.isSaving = await this.send({ model: 'home', session: stored('session'), datas }).catch(() => false);
  }

  /** Gives whether the notice has arrived. */
  private async send(body: object): Promise<boolean> {
    const { body: answer } = await postToService<PageDocument>(`${info.hosturl}/${this.saveUrl}`, body);
    const text = answer?.message?.text ?? '';
    ui.toast(text || t('访问不太顺畅，请稍后再试'));
    if (!text.toLowerCase().includes(t('保存成功').toLowerCase())) return false;
    app.sendMessage('onRefreshMessage');
    ui.close();
    return true;
  }

  // Leaving

  private get isUnchanged(): boolean {
    return this.isNew ? !this.title && !writtenText(this.editor, this.content) : this.state() === this.before;
  }

  backConfirm(): void {
    // The page closes by itself then, or says what is wrong.
    if (this.isSaving) return undefined;
    if (!this.isReady || this.isUnchanged) return this.leave();
    this.dialog?.creatDialog({
      title: t('确定要退出当前编辑页面吗？'),
      cancelButton: true,
      cancelButtontxt: t('取消'),
      sureButtontxt: t('确定'),
    });
    return undefined;
  }

  leave(): void {
    currentWindow()?.close();
  }
}
