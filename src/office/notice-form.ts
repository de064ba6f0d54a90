/** The form on which a notice of the company is written or changed. */
import type { TopBarRecord } from '@/frame/top-bar';
import type { Dialog } from '@/frame/message-dialog';
import { isEmpty } from '@/document/values';
import { askService } from '@/own-pages/service';
import type { InsertRequest } from '@/shell/editor-functions';
import { t } from '@/shell/language';
import { stored } from '@/shell/native';
import type { BillRecord, Field, FieldOption, PageDocument } from '@/shell/page-document';
import { toPost, toShow } from '@/shell/rich-markup';
import { currentWindow, windowDocument } from '@/shell/surface';

/** Who may read a notice, in the order of the server's options. */
export const visibilities = [
  { name: '公开', text: '所有人可见', icon: 'eye-o' },
  { name: '部分', text: '部分可见', icon: 'friends-o' },
  { name: '私密', text: '仅自己可见', icon: 'lock' },
];
const [EVERYONE, SOME, NOBODY] = [0, 1, 2];

/** The message with which the chosen people come. */
const PEOPLE = 'filteEvent_notice';

interface ChosenPeople {
  selectData?: { id?: string; value: string | number }[] | null;
}

/** What the server may write before a path, which would make another host of it. */
const withOneSlash = (markup: string) => markup.replace(/"\/\//g, '"/');

/** The departments and the people in a share text, which stand behind its first part. */
const sharedWith = (share: string) =>
  share.split('|').slice(1, 3).join().split(',').filter(Boolean).map(Number);

export class NoticeForm {
  topbar: TopBarRecord = { topbarTitle: '添加公告', tools: [], needConfirm: true };
  /** The fields are there once the document has been read. */
  isReady = false;
  isNew = true;
  title = '';
  category: Field = {};
  validity: Field = {};
  visibility = EVERYONE;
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
    app.addMessageEvent<ChosenPeople | null>(PEOPLE, (chosen) => this.takePeople(chosen));
    const bill = windowDocument()?.body.bill;
    if (!bill) return;
    this.topbar.topbarTitle = document.title = bill.caption ?? '';
    this.isNew = bill.caption === t('公告添加');
    this.read(bill);
    this.isReady = true;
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
    this.visibility = named < 0 ? NOBODY : named;
    this.before = this.state();
  }

  /** The text as it is posted. Before its editor has loaded, that is what the notice came with. */
  private markup(): string {
    const isThere = window.editorMap[this.editor.id];
    const markup = isThere
      ? window.getEditorContents(this.editor.id)
      : toPost(toShow(this.content.html ?? ''));
    return withOneSlash(markup);
  }

  /** What a change of the notice changes. */
  private state(): string {
    const { title, category, validity, visibility } = this;
    return JSON.stringify([
      title,
      String(category.value ?? ''),
      String(validity.value ?? ''),
      visibility,
      this.markup(),
    ]);
  }

  // Who may read it

  selClick(visibility: number): void {
    this.visibility = visibility;
    if (visibility === SOME) void this.choosePeople().catch(console.warn);
  }

  private async choosePeople(): Promise<void> {
    const url = `${info.hosturl}/${this.people.url}`;
    const body = { model: 'bill', action: 'init', session: stored('session') };
    const answer = await askService<PageDocument>(url, body);
    answer.defaultVal = sharedWith(String(this.people.value ?? ''));
    await ui.CQVMLPageHandle(answer, url, { cbName: PEOPLE });
  }

  private takePeople(chosen: ChosenPeople | null): void {
    const ids = (kind: string) =>
      (chosen?.selectData ?? []).filter(({ id }) => id === kind).map(({ value }) => value);
    this.share = `0|${ids('w2').join()}|${ids('w3').join()}`;
  }

  // Saving

  /** What the notice still lacks. */
  private problem(text: string): string | undefined {
    if (!this.title) return '请添加公告主题';
    if (isEmpty(this.category.value)) return '请选择公告分类';
    if (!text.trim()) return '请添加公告内容';
    if (this.visibility === SOME && !sharedWith(this.share).length) return '请选择可见范围';
    return undefined;
  }

  async submint(): Promise<void> {
    if (this.isSaving) return;
    const markup = this.markup();
    // Without pictures and links, a notice is plain text.
    const text = /href|src/.test(markup) ? markup : markup.replace(/<[^>]*>/g, '');
    const problem = this.problem(text);
    if (problem) return ui.toast(t(problem));
    const values = {
      title: this.title,
      sort2: this.category.value,
      intro: text,
      validDays: this.validity.value,
      member: this.options[this.visibility]?.v,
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
    const { body: answer } = await askService<PageDocument>(`${info.hosturl}/${this.saveUrl}`, body);
    const text = answer?.message?.text ?? '';
    ui.toast(text || t('访问不太顺畅，请稍后再试'));
    if (!text.toLowerCase().includes(t('保存成功').toLowerCase())) return false;
    app.sendMessage('onRefreshMessage');
    ui.close();
    return true;
  }

  // Leaving

  private get isUnchanged(): boolean {
    return this.isNew ? !this.title && !this.markup() : this.state() === this.before;
  }

  backConfirm(): void {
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
