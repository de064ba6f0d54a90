/** The form on which a post for colleagues is written or changed. */
import type { Dialog } from '@/frame/message-dialog';
import type { TopBarRecord } from '@/frame/top-bar';
import { takePageBackKey } from '@/shell/back-key';
import type { InsertRequest } from '@/shell/editor-functions';
import { postChange } from '@/shell/consent';
import { t } from '@/shell/language';
import type { BillRecord, Field, FieldOption } from '@/shell/page-document';
import { changeStatusBar } from '@/shell/rich-content';
import { currentWindow, windowDocument } from '@/shell/surface';
import { billIn, opening } from './posts';
import { type ChosenPeople, choosePeople, shareText, SOME, visibilities, writtenText } from './sharing';

/** The message with which the chosen people come. */
const PEOPLE = 'filteEvent_work';

export class PostForm {
  topbar: TopBarRecord = { topbarTitle: '', tools: [], needConfirm: true };
  /** The fields are there once the document has been read. */
  isReady = false;
  subject: Field = {};
  topic = '';
  /** The text to begin with, and the id of its editor. */
  content: InsertRequest = { type: 'html', html: '' };
  editor = { id: 0 };
  sorts: FieldOption[] = [];
  selectSort: FieldOption['v'] = '';
  /** Who may see it: the place of the choice, and what is posted for it. */
  visibility?: number;
  scopes: FieldOption[] = [];
  member1: FieldOption['v'] = '';
  shareValue = '0|0|0';
  dialog?: Dialog;
  /** The post is on its way, or has arrived: it isn't sent twice. */
  isSaving = false;

  private saveUrl = '';
  private fields: Record<'title' | 'sort2' | 'intro' | 'member' | 'share', Field> = {
    title: {},
    sort2: {},
    intro: {},
    member: {},
    share: {},
  };

  onPageLoad(): void {
    app.addMessageEvent<ChosenPeople | null>(PEOPLE, (chosen) => this.takePeople(chosen));
    const document = windowDocument();
    const bill = document && billIn(document);
    if (!bill) return;
    this.read(bill);
    this.isReady = true;
    takePageBackKey({ isOpen: () => this.isSaving || !this.isEmpty, leave: () => this.backConfirm() });
  }

  private read({ caption = '', tools, groups }: BillRecord): void {
    this.topbar.topbarTitle = document.title = caption;
    this.saveUrl = tools?.[0]?.url ?? '';
    groups?.slice(0, 2).forEach(({ fields }, group) => {
      for (const field of fields) {
        const name = field.id as keyof PostForm['fields'];
        if (name in this.fields && (name === 'share') === (group === 1)) this.fields[name] = field;
      }
    });
    const { title, sort2, intro, member, share } = this.fields;
    this.subject = title;
    this.topic = String(title.text ?? '');
    this.content.html = String(intro.value ?? '');
    this.sorts = sort2.source?.options ?? [];
    this.selectSort = (sort2.value as FieldOption['v'] | undefined) ?? this.sorts[0]?.v ?? '';
    if (share.id) this.shareValue = String(share.value ?? '');
    const scopes = member.source?.options ?? [];
    if (scopes.length !== visibilities.length) return;
    this.scopes = scopes;
    const chosen = scopes.findIndex(({ v }) => String(v) === String(member.value));
    if (chosen >= 0) this.mark(chosen);
  }

  // Who may see it

  /** What the row says of the choice. */
  get scopeText(): string {
    const chosen = visibilities[this.visibility ?? -1];
    return chosen ? t(chosen.text) : (this.fields.member.caption ?? '');
  }

  private mark(visibility: number): void {
    this.visibility = visibility;
    this.member1 = this.scopes[visibility]!.v;
  }

  /** Some colleagues have to be chosen first. */
  choose(visibility: number): void {
    if (visibility !== SOME) this.mark(visibility);
    else void choosePeople(this.fields.share, this.shareValue, PEOPLE).catch(console.warn);
  }

  private takePeople(chosen: ChosenPeople | null): void {
    this.shareValue = shareText(chosen);
    if (chosen?.selectData?.length && this.scopes.length) this.mark(SOME);
  }

  // Publishing

  private get text(): string {
    return writtenText(this.editor, this.content);
  }

  async publish(): Promise<void> {
    if (this.isSaving) return;
    const { topic, text, fields } = this;
    if (!topic) return ui.toast(t('请输入互动主题'));
    if (!text) return ui.toast(t('请输入互动内容'));
    const datas = [
      { id: fields.title.id, val: topic },
      { id: fields.sort2.id, val: this.selectSort },
      { id: fields.share.id, val: this.shareValue },
      { id: fields.intro.id, val: text },
      { id: 'member1', val: this.member1 },
    ].map(({ id = '', val }) => ({ id, val }));
    this.isSaving = true;
    try {
      await postChange(`${info.hosturl}/${this.saveUrl}`, { ...opening('bill'), datas });
      app.sendMessage('onRefreshMessage');
      this.leave();
    } catch (failure) {
      // The user has been told, and the post stands.
      console.warn(failure);
      this.isSaving = false;
    }
  }

  // Leaving

  private get isEmpty(): boolean {
    return !this.topic && !this.text;
  }

  backConfirm(): void {
    // The page closes by itself then, or says what is wrong.
    if (this.isSaving) return;
    if (!this.isReady || this.isEmpty) return this.leave();
    changeStatusBar(0);
    this.dialog?.creatDialog({
      title: t('确定要退出当前编辑页面吗？'),
      cancelButton: true,
      cancelButtontxt: t('取消'),
      sureButtontxt: t('确定'),
    });
    return undefined;
  }

  answer(leaves: boolean): void {
    changeStatusBar(1);
    if (leaves) this.leave();
  }

  leave(): void {
    currentWindow()?.close();
  }
}
