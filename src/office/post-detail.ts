/** The page on which a post is read and answered. Who has written it can change and delete it there. */
import type { RowTable } from '@/cards/card';
import { cellReader, textOf } from '@/cards/row-cards';
import type { Dialog } from '@/frame/message-dialog';
import { plainEnvelope } from '@/frame/plain-envelope';
import { postToService, readService, refuseAnswer } from '@/own-pages/service';
import { openServerPage } from '@/shell/server-pages';
import { addressValue } from '@/shell/addresses';
import { postChange } from '@/shell/consent';
import { t } from '@/shell/language';
import { latest } from '@/shell/latest';
import { holdPage, holdToEnd } from '@/shell/leaving';
import type { BillRecord, Field, PageDocument } from '@/shell/page-document';
import { expectClose, renewOn } from '@/shell/refresh';
import { changeStatusBar } from '@/shell/rich-content';
import { currentWindow, windowDocument } from '@/shell/surface';
import { PostSheets } from './post-sheets';
import { billIn, linkedDocument, opening, sendComment } from './posts';
import { writtenText } from './sharing';

/** A comment, and whom it answers. */
export interface Comment {
  id: string;
  name: string;
  callname: string;
  intro: string;
  photos: string;
  time: string;
}

/** Names of commenters say so, where a comment answers another one. */
const ANSWERS = ' 回复';

/** A time without its seconds. */
const toMinute = (time: string) => time.slice(0, -3);

const below = (path: string) => `${info.hosturl}/${path}`;
const withId = (template: string, id: string) => template.replace('{@id}', addressValue(id));

function readComments(table: RowTable | undefined): Comment[] {
  const cellsOf = cellReader((table?.cols ?? []).map(({ id }) => id));
  return (table?.rows ?? []).map((row) => {
    const text = (column: string) => textOf(cellsOf(row)(column));
    const name = text('name');
    const isAnswer = name.includes(ANSWERS);
    return {
      id: text('id'),
      name: name.replace(ANSWERS, ''),
      callname: text('callname'),
      intro: (isAnswer ? `${t('回复')}：` : '') + text('intro'),
      photos: text('Photos'),
      time: toMinute(text('date7')),
    };
  });
}

/** Gives the texts of fields by their ids. */
const fieldReader = (fields: Field[] = []) => {
  const field = (name: string) => fields.find(({ id }) => id === name);
  return { field, text: (name: string) => String(field(name)?.text ?? '') };
};

function readPost({ value: ord, groups }: BillRecord) {
  const head = fieldReader(groups?.[0]?.fields);
  const more = fieldReader(groups?.[1]?.fields);
  return {
    ord,
    author: head.text('cateidname'),
    gatetitle: more.text('gatetitle'),
    photo: more.text('Photos'),
    time: toMinute(head.text('date7')),
    sort: more.text('sort2'),
    text: head.text('intro'),
    linked: linkedDocument(head.text('@billType')),
    linkedTitle: head.field('@billType')?.caption ?? '',
    comments: /\(([^)]*)\)/.exec(head.text('@num'))?.[1] ?? '',
    views: more.text('lookCnt'),
    readers: more.text('RCount'),
    visible: more.text('MCount'),
    isPrivate: more.text('member') === t('私密'),
    isForSome: more.text('member') === t('部分'),
  };
}

const askAddress = latest();
const renewing = latest();

export class PostDetail {
  title = '';
  post?: ReturnType<typeof readPost>;
  comments: Comment[] = [];
  /** Where the post is changed and deleted, for those who may. */
  editUrl = '';
  deleteUrl = '';
  hasMenu = false;
  /** The sheet in which a comment on the post is written, with its editor. */
  isCommenting = false;
  editor = { id: 0 };
  readonly sheets = new PostSheets(false);
  dialog?: Dialog;

  /** The page that says where an answer to a comment goes, and what it has said. */
  private replyPage = '';
  private replyUrl = '';
  private replyTo = '';
  private isSending = false;

  onPageLoad(): void {
    renewOn('onRefreshMessage', () => void this.reload().catch(console.warn));
    const document = windowDocument();
    if (document) this.load(document);
  }

  private load(answer: PageDocument): void {
    const bill = billIn(answer) ?? refuseAnswer(answer);
    this.title = document.title = bill.caption ?? '';
    const tools = bill.tools ?? [];
    const deletes = ({ caption }: (typeof tools)[number]) => caption === t('删除');
    this.deleteUrl = tools.find(deletes)?.url ?? '';
    this.editUrl = tools.filter((tool) => !deletes(tool)).pop()?.url ?? '';
    this.post = readPost(bill);
    const table = bill.groups?.[1]?.fields[0]?.source?.table as RowTable | undefined;
    this.replyPage = table?.layout?.fields?.find(({ action }) => action === '{@url}')?.url ?? '';
    this.comments = readComments(table);
    this.sheets.replyBox?.hideComment();
  }

  reload(): Promise<void> {
    const question = readService<PageDocument>(currentWindow()?.url ?? '', opening('report'), {
      unguarded: true,
    });
    return renewing(question, (answer) => this.load(answer));
  }

  // Comments on the post

  /** The number of the post, as the address of the page names it. */
  private get target(): string {
    return new URL(currentWindow()?.url ?? '', location.href).searchParams.get('ord') ?? '';
  }

  comment(): void {
    this.isCommenting = Boolean(this.target);
  }

  saveComment(): Promise<void> {
    return this.sendOnce(async () => {
      const text = writtenText(this.editor, {});
      await sendComment(this.target, text);
      // What has been written since stays.
      if (writtenText(this.editor, {}) === text) this.isCommenting = false;
    });
  }

  /** Sends what the user has written, and has all pages show it. */
  private async sendOnce(work: () => Promise<void>): Promise<void> {
    if (this.isSending) return;
    this.isSending = true;
    try {
      await holdPage(work());
      app.sendMessage('onRefreshMessage');
    } catch (failure) {
      // The user has been told, and what is written stays.
      console.warn(failure);
    } finally {
      this.isSending = false;
    }
  }

  // Answers to comments

  async answer({ id }: Comment): Promise<void> {
    const question = readService<PageDocument>(below(withId(this.replyPage, id)), opening('bill'));
    await askAddress(question, ({ body }) => {
      this.replyUrl = body?.bill?.tools?.[0]?.url ?? this.replyUrl;
      this.replyTo = id;
      this.sheets.openReply('', t('请输入回复内容'));
    }).catch(console.warn);
  }

  reply(intro: string): Promise<void> {
    return this.sendOnce(async () => {
      await postChange(below(withId(this.replyUrl, this.replyTo)), plainEnvelope({ intro }, 'bill', 'init'));
      this.sheets.replyBox?.clear(intro);
      this.sheets.replyBox?.hideComment();
    });
  }

  // The post itself

  edit(): Promise<void> {
    return openServerPage(below(this.editUrl), opening('bill'));
  }

  askToDelete(): void {
    changeStatusBar(0);
    this.dialog?.creatDialog({
      content: t('确定删除当前互动内容吗？'),
      cancelButton: true,
      cancelButtontxt: t('取消'),
      sureButtontxt: t('确定'),
    });
  }
  async delete(): Promise<void> {
    changeStatusBar(1);
    const question = postToService<PageDocument>(below(this.deleteUrl), opening('bill'));
    const answer = await holdToEnd(question).catch(console.warn);
    if (answer?.body?.message?.text !== t('删除成功！')) return;
    expectClose();
    app.sendMessage('onRefreshMessage');
    currentWindow()?.close();
  }
}
