/**
 * The form on which the stock of a warehouse is counted. All lines are one list; those that are still to be counted
 * and those that are done stand under two tabs.
 */
import { markRaw, toRaw } from 'vue';
import type { DetailList } from '@/document/detail-list';
import { type CardField, type DetailCard, DetailLine } from '@/document/detail-rows';
import { fieldNamed, fieldsOf, optionOf } from '@/document/form-fields';
import { writeCells, writeEntry } from '@/document/line-formulas';
import { isEmpty, isSet } from '@/document/values';
import type { EditorPage } from '@/editor/editor-page';
import { runBottomButton } from '@/editor/saving';
import { openPicker } from '@/fields/picker';
import type { BottomButton } from '@/frame/bottom-bar';
import { ignoresSaves, isBusy, runCommand } from '@/frame/commands';
import { nothingCame } from '@/frame/reply-steps';
import { addressValue, applicationRoot } from '@/shell/addresses';
import { agrees } from '@/shell/dialogs';
import { phrase, t } from '@/shell/language';
import type { BillRecord, Cell, Field, Group, PageDocument, ToolButton } from '@/shell/page-document';
import { clone } from '@/shell/clone';
import { windowDocument } from '@/shell/surface';
import { addLine, type AddedLine } from './added-lines';
import { CountCards } from './count-cards';
import { countRules } from './count-saving';
import {
  countedField,
  countType,
  followBooks,
  isCounted,
  isNumber,
  isSerials,
  numberOf,
  settleBatch,
  writeCount,
} from './count-quantities';
import CountTabs from './CountTabs.vue';
import { endTap, fieldsInUse, followTaps } from './typing';
import { lineCards, LINES, StocktakingPage } from './stocktaking-page';

const TYPE_CHANGE = 'PdStocktakingTypeChangeEvent';

const cardStyles = {
  [LINES]: {
    ...lineCards,
    top: markRaw(CountTabs),
    // A line that is being counted stays where it is until the user has done with it.
    events: {
      inputtextend: 'sumvUpdate',
      inputfocuschange: 'sumvUpdate',
      changefeildcallback: 'sumvUpdate',
      applytypecallback: 'sumvUpdate',
      deleteitem: 'deleteitem',
    },
  },
} as EditorPage['cardStyles'];

const isMissing = (field: CardField) =>
  isSet(field.notnull) &&
  (isEmpty(field.value) || (Bill.isSupportFormatNumber(field) && !isNumber(field.value)));

interface PostedLine {
  rowKey?: string;
  counted: Cell;
}

export class StockCount extends StocktakingPage {
  override cardStyles = cardStyles;
  override CardBuilder = CountCards;
  /** The script's own way is for books that come anew; a choice may also bring lines. */
  override scriptTakesCells = false;

  /** The tab: "0" for lines that are still to be counted, "1" for those that are done. */
  countType: '0' | '1' = '0';
  notCountDetailList: DetailCard[] = [];
  countDetailList: DetailCard[] = [];
  /** Whether there are tabs; without a line there is nothing to sort. */
  isShowTab = false;
  override isEdit = false;
  /** How often the count has begun anew. */
  private round = 0;
  /** The lines as they were posted, while the command is on its way. */
  posted: PostedLine[] | undefined = undefined;

  /** Tells one count from the next, or from that of another warehouse. What was asked for in one concerns no other. */
  get countKey(): string {
    return `${this.round} ${this.warehouse}`;
  }

  override get hasScanButton() {
    return true;
  }
  get tablineArr() {
    const { notCountDetailList: open, countDetailList: done } = this;
    return [{ caption: `${t('未盘点')}(${open.length})` }, { caption: `${t('已盘点')}(${done.length})` }];
  }

  override created() {
    super.created();
    followTaps(() => this.refreshDetailList());
    app.addMessageEvent<[PageDocument, string]>('ckSwitckMsg', ([document, url]) =>
      this.switchWarehouse(() => openPicker({ document, url }, 'PdwarehouseId')),
    );
    app.addMessageEvent<AddedLine>('pandianlistViewAddRows', (line) => addLine(this, line));
  }
  override pageReady(document: PageDocument) {
    super.pageReady(document);
    for (const group of this.bill.groups ?? []) {
      if (group.title === t('盘点明细')) {
        const refresh = fieldNamed(group.cmdbuttons, 'RefreshBookQuantity');
        if (refresh) refresh.title = t('账面数量');
        this.isEdit ||=
          countType() === '1' || group.fields.some(({ listview }) => Boolean(listview?.rows?.length));
      }
      if (group.title === t('扫码盘点')) group.visible = false;
      // Where there are two ways of counting, the button has a title of its own.
      if (group.title === t('手动盘点')) group.title = t('盘点明细');
    }
    this.hideHtml();
    window.dealListview?.(this, this.bill.groups ?? []);
    window.dealPandianList?.();
  }
  hideHtml() {
    for (const field of fieldsOf(this.bill.groups)) if (field.uitype === 'htmlfield') field.visible = false;
  }

  /** The type concerns all that was counted: the server is asked as soon as the user agrees. */
  takeEvent(event: string): boolean {
    if (event !== TYPE_CHANGE || !this.details.cards.length) return true;
    void this.switchType();
    return false;
  }

  // The lines and their tabs

  override shownCards(list: DetailList) {
    if (list !== this.details) return super.shownCards(list);
    return this.countType === '1' ? this.countDetailList : this.notCountDetailList;
  }
  tablineCur({ index }: { index: number }) {
    this.countType = index ? '1' : '0';
  }
  /** Brings a line into view, under its tab. */
  showLine(card: DetailCard) {
    this.countType = isCounted(card) ? '1' : '0';
    this.shownCard = { position: this.shownCards(this.details).indexOf(card) };
  }
  /** Sorts the lines under their tabs. Each stands at the place of its row: gaps that servers leave are closed. */
  refreshDetailList() {
    const { list } = this.details;
    if (toRaw(list?.rows)?.some((row) => !row)) list!.rows = list!.rows.filter(Boolean);
    const open: DetailCard[] = [];
    const done: DetailCard[] = [];
    const inUse = fieldsInUse();
    // Scans come while someone types: the line stays in sight until its input is left, and the tap that leaves it is over.
    const isDone = (card: DetailCard) =>
      inUse.length && card.details.some((field) => inUse.includes(toRaw(field)))
        ? toRaw(this.countDetailList).includes(card)
        : isCounted(card);
    this.details.rawCards().forEach((card, place) => {
      card.rowIndex = place;
      (isDone(card) ? done : open).push(card);
    });
    [...open, ...done].forEach((card, place) => (card.index = place));
    this.notCountDetailList = open;
    this.countDetailList = done;
    this.isShowTab = open.length + done.length > 0;
  }
  override sumvUpdate(field?: Field, position?: number) {
    const card = position === undefined ? undefined : this.details.cards[position];
    if (field && !card) return;
    if (field?.dbname === 'num2' && card) {
      if (!this.takeCount(card, field)) return;
    } else if (field) writeEntry(field, position);
    this.refreshDetailList();
    const isTakenBack = field?.dbname === 'num2' && !isNumber(field.value);
    if (field && !isTakenBack) window.handleFieldFormul?.(field, position, card?.rowIndex);
  }
  /** Where pieces are counted one by one, a surplus can't have serial numbers that the books know. */
  private takeCount(card: DetailCard, field: Field): boolean {
    const counted = typeof field.value === 'string' ? field.value.trim() : field.value;
    const book = card.infos.pInfos.find(({ dbname }) => dbname === 'num1')?.value;
    const serials = card.details.filter(isSerials).pop()?.value;
    const isTooMuch =
      countType() === '2' && serials && isNumber(counted) && numberOf(counted) > numberOf(book);
    if (isTooMuch) {
      ui.toast(t('实盘数量不能大于账面数量'));
      const line = this.details.line(card);
      if (line) writeCells(line, card, { num2: '', num3: '' }, {});
    } else writeCount(this.details, card, isNumber(counted) ? counted : '', field);
    return !isTooMuch;
  }
  override takeLine(card: DetailCard, bill: BillRecord) {
    const batch = fieldNamed(card.details, 'ph');
    const before = batch?.value;
    super.takeLine(card, bill);
    const line = this.details.line(card);
    if (line && batch) {
      const { value } = batch;
      writeCells(line, card, { ph: before }, {});
      settleBatch(line, card);
      // What was counted there says whether another batch from there holds.
      if (value !== before && batch.display === 'editable') writeCells(line, card, { ph: value }, {});
    }
    // Its page takes a quantity that was taken back for none at all: a shortage of everything.
    if (!isCounted(card) && numberOf(line?.get('num3'))) writeCount(this.details, card, '');
    this.refreshDetailList();
  }
  /** The server knows the button by its name in the user's language. */
  override getDeleteParams(place: number) {
    return { ...super.getDeleteParams(place), buttontext: t('删除') };
  }
  override async sureDelete() {
    const { length } = this.details.cards;
    await super.sureDelete();
    if (this.details.cards.length < length) this.arrangeRows();
  }
  /** The rows stand as their lines are shown: first those that are still to be counted. */
  private arrangeRows() {
    const { details } = this;
    const places = details.places();
    const cards = details.rawCards();
    cards.sort((one, other) => one.index - other.index);
    details.replaceAll(cards.map((card) => details.rows[places.get(card)!]!));
    details.show(cards);
    this.refreshDetailList();
  }
  override billGbtnClick(button?: ToolButton) {
    if (button?.dbname !== 'RefreshBookQuantity') return super.billGbtnClick(button);
    if (this.shownCards(this.details).length) window.btmToolsBtnEvent(button);
    return undefined;
  }
  saveProblem(): string | undefined {
    const lines = [...this.countDetailList, ...this.notCountDetailList];
    const line = lines.find(({ details }) => details.some(isMissing));
    if (!line) return undefined;
    this.showLine(line);
    return phrase(line.details.find(isMissing)!.title ?? '', t('不可为空'));
  }
  async runButton(button: BottomButton) {
    endTap();
    // Another tap doesn't end the command that is still on its way.
    const isFirst = !ignoresSaves();
    await runBottomButton(this, button, countRules);
    if (isFirst) this.endCommand();
  }
  private endCommand() {
    const { details, posted = [] } = this;
    this.posted = undefined;
    // The server doesn't know what was counted since: that is held against its new books here.
    const before = new Map(posted.map(({ rowKey, counted }) => [rowKey, counted]));
    const places = details.places();
    for (const card of posted.length ? details.cards.filter(isCounted) : []) {
      const field = countedField(card)!;
      const row = details.rows[places.get(toRaw(card)) ?? -1];
      if (before.get(card.rowKey) !== field.value) writeCount(details, card, field.value, field);
      else if (row) followBooks(new DetailLine(details.list!.headers, row), card);
    }
  }
  /** Takes a new cell from the server, which numbers the lines as they were when it was asked. */
  updateCell(row: unknown, column: string, value: Cell) {
    const { details, posted } = this;
    let place = Number(Array.isArray(row) ? row[0] : row);
    const rowKey = posted ? posted[place]?.rowKey : details.cards[place]?.rowKey;
    // Most often the line still stands there.
    if (details.cards[place]?.rowKey !== rowKey) place = details.position(rowKey ?? '');
    const card = rowKey && details.cards[place];
    if (card)
      writeCells(new DetailLine(details.list!.headers, details.rows[place]!), card, { [column]: value }, {});
  }

  // What begins the count anew

  private async mayClear(question: string): Promise<boolean> {
    if (!this.details.cards.length) return true;
    if (!(await agrees(t(question)))) return false;
    this.round++;
    this.countType = '0';
    this.details.replaceAll([]);
    this.refreshDetailList();
    return true;
  }
  /** Goes on to the choice of another warehouse. */
  async switchWarehouse(choose: () => unknown) {
    const question = '切换盘点仓库将会清空盘点明细信息，确定要切换吗？';
    if (!this.warehouse || (await this.mayClear(question))) await choose();
  }
  /** The type has been changed; the server says what else changes with it once the user agrees. */
  async switchType() {
    if (await this.mayClear('切换盘点类型将会清空盘点明细信息，确定要切换吗？')) {
      Bill.doFieldCallBack(TYPE_CHANGE);
      return;
    }
    const sort = fieldNamed(fieldsOf(this.bill.groups), 'sort1');
    if (!sort) return;
    sort.value = countType() === '1' ? 2 : 1;
    sort.text = optionOf(sort.source, sort.value)?.n ?? sort.text;
  }

  /** Another type has a list of its own. */
  takeNewList(groups: Group[]) {
    const made = this.linesIn(groups, this.details, 'shown')?.listview;
    if (!made) return;
    this.renewList(made);
    this.refreshDetailList();
  }

  // Adding lines

  /** The list of what lies in the warehouse hands each product that is tapped to this page. */
  override sdAdd() {
    if (!this.warehouse) return ui.toast(t('请选择仓库'));
    if (isBusy()) return undefined;
    const page = 'SYSN/view/store/pandian/InventoryChooseProductList.ashx?IsNetMobileAddList=2';
    const query = `&sort1=${addressValue(countType())}&ckcls=${addressValue(this.warehouse)}`;
    const url = applicationRoot() + page + query;
    const values = new Map([...Bill.NetVerGetBillListCBParams(), ...Bill.NetVerGetBillCBParams()]);
    const { countKey } = this;
    return runCommand({ url, envelope: window.getParams(values), button: {} }, [
      nothingCame,
      async ({ answer }) => {
        if (this.countKey !== countKey) return;
        await ui.CQVMLPageHandle(answer, url, { ...windowDocument()?.body.bill });
      },
    ]);
  }
  override scanAdd() {
    this.openCamera();
  }
  /** The page over the camera has a script of its own, and the count as it is now. */
  openCamera() {
    if (!this.warehouse) return ui.toast(t('请选择仓库'));
    this.details.writeCards();
    const document = clone(windowDocument()!);
    document.url = document.url?.replace('StocktakingAdd', 'stocktakingscan');
    return window.LoadBillScanfBox(document, null, 1);
  }
}
