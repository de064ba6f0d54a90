/**
 * The import of calls or messages of one phone number from the phone's log: the user ticks entries, and the server
 * gets them with the remark of the phone field that led here. Its texts are the same in every language.
 */
import type { TopBarRecord } from '@/frame/top-bar';
import { postAndAsk } from '@/shell/consent';
import { timeText } from '@/shell/date-text';
import { t } from '@/shell/language';
import { callService, store, stored } from '@/shell/native';
import type { PageDocument } from '@/shell/page-document';
import { currentWindow, type PageWindow } from '@/shell/surface';

export interface LogEntry {
  id: string | number;
  /** Milliseconds since 1970. */
  date: number | string;
  type: string;
  number: string;
}

/** What a row shows beside its time. */
export interface EntryFace {
  /** Whether the user was called or wrote, and so on. */
  type: string;
  duration?: string;
  picture?: string;
  body?: string;
}

/** How the import of calls and that of messages differ. */
export interface LogKind<Entry extends LogEntry> {
  title: string;
  /** The host's action that gives the entries. */
  action: string;
  /** What is told when the number has no entries, and when none is ticked. */
  noEntries: string;
  noneTicked: string;
  /** Where the phone keeps the ids of imported entries. */
  importedKey: string;
  /** Where the host keeps the path of the server page that takes them. */
  uploadKey: string;
  datum: string;
  cmdkey?: string;
  listed(entries: Entry[], isImported: (entry: Entry) => boolean): Entry[];
  face(entry: Entry): EntryFace;
  /** An entry as the server takes it. */
  record(entry: Entry, begin: string): object;
}

interface Row<Entry> extends EntryFace {
  entry: Entry;
  time: string;
  isImported: boolean;
  isTicked: boolean;
}

const IMPORTED = '导入成功';
const CLOSE_AFTER = 3000;

export class PhoneLog<Entry extends LogEntry = LogEntry> {
  topbar: TopBarRecord;
  remark = '';
  /** Nothing until the host has answered. */
  rows: Row<Entry>[] | null = null;
  /** What the next tap on "select all" does: 0 ticks every entry, 1 clears them. */
  allTicked: 0 | 1 = 0;
  /** Entries are on their way, or have arrived: none is sent twice. */
  isUploading = false;
  private number = '';

  constructor(readonly kind: LogKind<Entry>) {
    this.topbar = { topbarTitle: kind.title };
  }

  onPageLoad(): void {
    const page = currentWindow() as PageWindow & { PhoneNumber?: string; Remark?: string };
    this.number = page.PhoneNumber ?? '';
    this.remark = page.Remark ?? '';
    setTimeout(() => this.createlistxml(), 100);
  }

  createlistxml(): void {
    callService<{ dataList?: Entry[] | null }>(
      'ServiceManager',
      this.kind.action,
      [{ phoneNumber: this.number }],
      ({ dataList }) => this.showList(dataList ?? []),
    );
  }

  showList(entries: Entry[]): void {
    const { kind } = this;
    const imported = stored(kind.importedKey) ?? '';
    const isImported = ({ id }: Entry) => holds(imported, id);
    if (!entries.length) ui.toast(kind.noEntries);
    this.rows = kind.listed(entries, isImported).map((entry) => ({
      ...kind.face(entry),
      entry,
      time: timeText(new Date(Number(entry.date))),
      isImported: isImported(entry),
      isTicked: false,
    }));
  }

  selectall(): void {
    for (const row of this.rows ?? []) row.isTicked = !this.allTicked;
    this.allTicked = this.allTicked ? 0 : 1;
  }

  async uploadlog(): Promise<void> {
    const { kind, remark } = this;
    const ticked = (this.rows ?? []).filter(({ isTicked }) => isTicked);
    if (!ticked.length) return ui.toast(kind.noneTicked);
    if (this.isUploading) return undefined;
    const records = ticked.map(({ entry, time }) => kind.record(entry, time));
    const envelope = {
      datas: [
        { id: 'remark', val: remark },
        { id: kind.datum, val: JSON.stringify(records) },
      ],
      session: stored('session'),
      cmdkey: kind.cmdkey,
    };
    this.isUploading = true;
    try {
      const answer = await postAndAsk(`${stored('hosturl')}/${stored(kind.uploadKey)}`, envelope);
      this.isUploading = this.finish(answer, ticked);
    } catch {
      // The user has been told, and the ticks stand.
      this.isUploading = false;
    }
  }

  /** Takes the server's answer to some entries. Gives whether they have arrived. */
  private finish(answer: PageDocument | string | undefined, sent: Row<Entry>[]): boolean {
    // The user has seen a text already, or it was a command and has been carried out.
    if (typeof answer !== 'object') return false;
    if (!answer.header) {
      const notice = '状态异常，注销系统!';
      void ui.confirm(notice, { title: '温馨提示', btns: ['确定'] }).then(() => app.loginOut(notice));
      return false;
    }
    const text = answer.body?.message?.text;
    if (!text) {
      ui.toast('访问不太顺畅，请稍后再试');
      return false;
    }
    if (text === IMPORTED || text === t(IMPORTED)) this.remember(sent);
    ui.toast(text);
    setTimeout(() => ui.close(), CLOSE_AFTER);
    return true;
  }

  private remember(sent: Row<Entry>[]): void {
    const { importedKey } = this.kind;
    const add = (ids: string, { entry }: Row<Entry>) => (holds(ids, entry.id) ? ids : `${ids}${entry.id},`);
    store(importedKey, sent.reduce(add, stored(importedKey) ?? ''));
  }
}

/** Each id in the text ends with a comma. */
const holds = (ids: string, id: string | number) => `,${ids}`.includes(`,${id},`);
