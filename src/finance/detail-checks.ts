/**
 * Lists on which lines are ticked: those that belong to a form. Each tick goes to the server at once, which keeps it; the
 * form hears of it, and fetches its lines anew.
 */
import { markRaw } from 'vue';
import type { RowTable } from '@/cards/card';
import { textOf } from '@/cards/row-cards';
import { leadingNumber, withoutNoise } from '@/document/numbers';
import { holdTaps, isBusy, runCommand } from '@/frame/commands';
import { answerOpener, closeWith } from '@/frame/picker-answer';
import type { Tool } from '@/frame/tools';
import type { TopBarRecord } from '@/frame/top-bar';
import { load } from '@/list/list-data';
import { ListPage } from '@/list/list-page';
import { pageCommand } from '@/list/page-command';
import { type Report, reportTabs } from '@/list/report';
import { type ListRequest, plainQuery } from '@/list/report-query';
import { postChange } from '@/shell/consent';
import type { PostedValues } from '@/shell/envelope';
import { inTurn } from '@/shell/in-turn';
import { phrase, t } from '@/shell/language';
import { holdPage, holdToEnd } from '@/shell/leaving';
import type { PageDocument, ToolButton } from '@/shell/page-document';
import type { RequestOptions } from '@/shell/requests';
import { currentWindow, type PageWindow } from '@/shell/surface';
import { keepsPlace } from '@/shell/tidy-document';
import {
  addressOf,
  type AmountRow,
  type CheckRow,
  type LaidOutRow,
  linesIn,
  type Own,
  placed,
} from './check-rows';
import CheckLine from './CheckLine.vue';
import { CHANGED, commandSteps } from './detail-check-replies';

/** Which of the texts says what. The first one tells whether the row is ticked. */
const amounts = { name: 1, money: 2 };
const claimedAmounts = { title: 1, name: 2, money: 3 };

const toolOf = (caption: string, ico: string): Tool => ({
  // Documents of the current interface name their tools by a title.
  title: caption,
  caption,
  ico,
  method: 'get',
  action: '',
  url: '',
});

const ticked = (isTicked: boolean) => ({ checked: isTicked ? '1' : '0' });

/** What other pages hear of a tick, of one for all lines, and of lines that were deleted. */
type News = Record<'tick' | 'all' | 'deletion', string[]>;

export class DetailChecks extends ListPage {
  override queryProfile = { ...plainQuery, hidesField: true };
  override cardView: ListPage['cardView'] = markRaw(CheckLine);
  override topbar: TopBarRecord & { showEdit?: boolean } = { topbarTitle: '', tools: [] };
  /** The buttons of the report: the first two stand at the foot, the third one while lines are edited. */
  bottomBar: ToolButton[] = [];
  /** The ticked lines, the last one behind the others. */
  selectDataId: string[] = [];
  /** Where a tick for all lines goes. */
  allUrl = '';

  /** A tap anywhere on a line ticks it. */
  ticksByLine = true;
  /** The tool of the top bar, and the one that takes its place while lines are edited. */
  protected modes: [caption: string, ico: string][] = [
    ['保存', 'save'],
    ['编辑', 'update'],
  ];
  /** What stands before the number of ticked lines. */
  protected countLabel = '全选';
  /** A button may only renew the form, and is not posted then. */
  protected hasRefreshButton = true;
  /** How ticks are posted. */
  protected tickOptions: RequestOptions = {};

  /** Changes of lines that are on their way. Commands wait for them. */
  private changes = 0;
  private settled: Promise<unknown> = Promise.resolve();
  /** Something has changed since the rows were asked for, which may lack it. */
  private isOutdated = false;
  /** Such rows have come. Others have to take their place. */
  private lacksRows = false;
  /** Something that the form hasn't heard of. It does when the list closes, however that happens. */
  protected isUntold = false;
  /** Does one thing after the other, where the last one has to count. */
  protected inTurn = inTurn();

  /** A text of the page, as it is shown. */
  says(text: string): string {
    return t(text);
  }
  /** Whether the server calls something by this name. */
  protected isNamed(name: string | undefined, word: string): boolean {
    return name === word || name === t(word);
  }

  protected get news(): News {
    const { qvml } = (currentWindow()?.opener() ?? {}) as Partial<PageWindow>;
    // This form only counts its lines when the list closes.
    const isClaim = qvml?.body?.model === 'bill' && qvml.body.bill?.uitype === 'bill.paybx.add';
    const ticks = isClaim ? [] : [CHANGED];
    return { tick: ticks, all: ticks, deletion: [CHANGED] };
  }
  tell(what: keyof News) {
    const messages = this.news[what];
    this.isUntold = !messages.length;
    for (const message of messages) app.sendMessage(message);
  }

  // The page

  override get tabs(): ListPage['tabs'] {
    return [];
  }
  override get isSearch(): boolean {
    return false;
  }
  override get isSort(): boolean {
    return false;
  }
  /** All rows come together. */
  override get hasmore(): boolean {
    return false;
  }
  override getQueryCondition(): Record<string, unknown> {
    return {};
  }

  override listen() {
    app.addMessageEvent('CloseEditMXList', () => currentWindow()?.close());
    currentWindow()?.addEventListener('close', () => this.isUntold && this.tellForm());
  }

  override pageReady(document: PageDocument) {
    const report = (document.body.report ?? {}) as Report;
    const { tools, commandbuttons = [], caption, title } = report;
    this.qvml = document;
    this.report = report;
    this.pageType = report.listview ? 'listview' : 'source';
    this.groups = reportTabs(report);
    this.bottomBar = (tools?.length ? tools : commandbuttons).filter((button) => !keepsPlace(button));
    this.topbar = { topbarTitle: caption || title || '', tools: [], privateBtnEvent: true };
    this.showMode(false);
    window.document.title = this.topbar.topbarTitle!;
    void load(this);
  }

  topBarClick() {
    this.showMode(!this.topbar.showEdit);
  }
  private showMode(isEdit: boolean) {
    const [caption, ico] = this.modes[Number(isEdit)]!;
    this.topbar.showEdit = isEdit;
    this.topbar.tools = this.bottomBar.length > 2 ? [toolOf(this.says(caption), ico)] : [];
  }

  // The lines

  get lines(): CheckRow[] {
    return this.list as CheckRow[];
  }

  /** They are asked for in one way, whatever their form. */
  override listRequest(conditions: Record<string, unknown>, number: number): ListRequest {
    const { model, action } = this.qvml.body;
    const envelope = window.getParams(conditions, model, action, 'refresh');
    return { ...super.listRequest(conditions, number), envelope };
  }
  override getListData(conditions?: Record<string, unknown>, number?: number): Promise<void> {
    this.isOutdated = this.isHeld;
    const asked = super.getListData(conditions, number);
    asked.then(
      // A private script may have made the lines.
      () => this.countLines(),
      // Earlier rows, if they are still to come, count then.
      () => (this.isOutdated = true),
    );
    return asked;
  }
  override getList(): void | Promise<void> {
    this.lacksRows = this.isOutdated || this.isHeld;
    if (this.lacksRows) return this.loadMissing();
    const { table } = this.source as { table?: RowTable };
    if (this.pageType === 'listview') this.showLines([]);
    if (this.pageType === 'listview' || !table) return;
    const address = addressOf(table, currentWindow()?.url);
    this.allUrl = address.replace('{@id}', '0');
    this.showLines(linesIn(table, address, (row) => this.lineOf(row)));
  }
  private loadMissing(): void | Promise<void> {
    if (this.lacksRows && !this.isHeld) return load(this);
  }
  private showLines(lines: CheckRow[]) {
    this.list = lines;
    this.selectDataId = lines.filter(({ checked }) => checked).map(({ id }) => id);
    this.countLines();
  }
  private countLines() {
    this.page = { ...this.page, recordcount: this.lines.length };
  }
  /** What a line shows. */
  protected lineOf({ cells, texts }: LaidOutRow): Own<CheckRow> {
    const isClaim = this.isNamed(this.topbar.topbarTitle, '报销明细');
    const line: Own<AmountRow> = {
      checked: texts[0] !== '0',
      id: textOf(cells[3]),
      title: '',
      name: '',
      money: '',
      ...placed(texts, amounts),
      ...(isClaim && placed(texts, claimedAmounts)),
    };
    return line;
  }

  // What is ticked

  get allCheck(): boolean {
    return this.lines.every(({ checked }) => checked);
  }
  set allCheck(isTicked: boolean) {
    for (const line of this.lines) line.checked = isTicked;
    this.selectDataId = isTicked ? this.lines.map(({ id }) => id) : [];
  }
  get selectNums(): number | string {
    return this.selectDataId.length;
  }
  get selectMoney(): number | string {
    const ticked = (this.lines as AmountRow[]).filter(({ checked }) => checked);
    return withoutNoise(ticked.reduce((sum, { money }) => sum + (leadingNumber(money) || 0), 0));
  }
  /** What the foot of the page says of it. */
  get notes(): string[] {
    if (!this.topbar.showEdit) return [phrase(this.says('总计') + this.says('：'), this.total)];
    return [phrase(this.says(this.countLabel), this.selectNums, this.says('个'))];
  }
  protected get total(): number | string {
    return this.selectMoney;
  }

  override async liClick(line: CheckRow) {
    if (line.isWaiting) return;
    line.isWaiting = true;
    const isTicked = !line.checked;
    const post = (isTicked: boolean) => this.post(line.sourceData.url, ticked(isTicked), this.tickOptions);
    const take = () => {
      line.unsent?.delete('tick');
      line.checked = isTicked;
      const others = this.selectDataId.filter((id) => id !== line.id);
      this.selectDataId = isTicked ? [...others, line.id] : others;
      this.tell('tick');
    };
    const tick = post(isTicked).then(take, (failure) => {
      // What was lost may have been done: the line still shows what was before.
      const isLost = failure instanceof Error;
      if (isLost) (line.unsent ??= new Map()).set('tick', () => post(Boolean(line.checked)));
      throw failure;
    });
    await this.keep(tick);
    line.isWaiting = false;
  }
  async allClick() {
    const isTicked = !this.allCheck;
    this.allCheck = isTicked;
    // Single lines may be ticked otherwise before it goes out again.
    let isAgain = false;
    const post = async () => {
      const since = isAgain ? this.lines.filter(({ checked }) => checked !== isTicked) : [];
      isAgain = true;
      await this.post(this.allUrl, ticked(isTicked), this.tickOptions);
      for (const { sourceData } of since)
        await this.post(sourceData.url, ticked(!isTicked), this.tickOptions);
    };
    await this.keepEntry('all', () => this.inTurn(post).then(() => this.tell('all')));
  }

  // Changes

  /** Lines that come now would take something away from the user. */
  protected get isHeld(): boolean {
    return this.changes > 0;
  }
  protected post(
    url: string | undefined,
    values: PostedValues,
    options?: RequestOptions,
  ): Promise<PageDocument | undefined> {
    const command = pageCommand(this, url, { values });
    return postChange(command.url, command.envelope, { unguarded: true, ...options });
  }
  /** Waits for the end of a change. The user knows of a failure by then. */
  protected async keep(change: Promise<unknown>) {
    this.changes += 1;
    this.isOutdated = true;
    const end = holdPage(change).catch(() => {});
    this.settled = Promise.all([this.settled, end]);
    await end;
    this.changes -= 1;
    void this.loadMissing();
  }
  private async settle() {
    while (this.changes) await this.settled;
  }

  /** The same for what lines show from now on. Until the server has it, or has sent the lines anew, buttons send it again. */
  protected keepEntry(what: string, send: () => Promise<unknown>, lines = this.lines) {
    for (const line of lines) (line.unsent ??= new Map()).set(what, send);
    return this.deliver(send);
  }
  private deliver(send: () => Promise<unknown>) {
    const arrive = () => {
      for (const { unsent } of this.lines) {
        for (const [what, other] of unsent ?? []) if (other === send) unsent!.delete(what);
      }
    };
    return this.keep(send().then(arrive));
  }
  private get unsent() {
    return new Set(this.lines.flatMap(({ unsent }) => [...(unsent?.values() ?? [])]));
  }
  /** Whether the server gets what it still lacks. The user knows of a failure by then. */
  private async completesLines(): Promise<boolean> {
    for (const send of this.unsent) void this.deliver(send);
    await this.settle();
    return !this.unsent.size;
  }

  // The buttons

  async bottomBarClick(button: ToolButton) {
    if (isBusy()) return undefined;
    const isDeletion = this.isNamed(button.caption, '删除');
    const isReady = async () => {
      await this.settle();
      // What the server refuses can still be deleted.
      return isDeletion || (await this.completesLines());
    };
    if (!(await holdToEnd(holdTaps(isReady)))) return undefined;
    if (isDeletion && !this.selectDataId.length)
      return this.refuseDeletion(this.says('请选择要删除的明细！'));
    const endsHere = this.hasRefreshButton && button.action === '_bill_refresh';
    if (endsHere || this.bottomBar.length === 1)
      return closeWith(
        () => this.tellForm(),
        () => ui.close(),
      );
    const values = isDeletion ? { id: this.selectDataId.join() } : null;
    return runCommand(pageCommand(this, button.url, { values, button }), commandSteps(this));
  }
  protected refuseDeletion(notice: string) {
    ui.error(notice);
  }
  /** A list with a single button only says which lines are ticked. */
  private tellForm() {
    this.isUntold = false;
    app.sendMessage(CHANGED, this.bottomBar.length === 1 ? this.selectDataId.join() : undefined);
  }

  dropTicked() {
    this.showLines(this.lines.filter(({ id }) => !this.selectDataId.includes(id)));
  }

  /** Answers the page that the list was opened for. */
  getResult() {
    answerOpener(this.cbName, { selectDataId: this.selectDataId, cbModel: 'checkCb' });
  }
}
