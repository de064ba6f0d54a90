/** The form on which goods that come in or go out are confirmed. Some are picked by hand, others scanned: two lists. */
import { markRaw } from 'vue';
import { type DetailList, registerList } from '@/document/detail-list';
import type { DetailCard } from '@/document/detail-rows';
import { eventName } from '@/document/field-callback';
import { forgetChange, isIncomplete } from '@/document/form-changes';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { isSet } from '@/document/values';
import { type CardStyles, generalCards, linesNamed } from '@/editor/card-lists';
import DetailLines from '@/editor/DetailList.vue';
import { EditorPage } from '@/editor/editor-page';
import { addressRule } from '@/editor/field-rules';
import { editorKinds, fieldKind } from '@/editor/field-kinds';
import { type FieldRule, type FormPlace, isNamed, isShownAs } from '@/editor/form-place';
import { hideColumns, takeBill } from '@/editor/page-start';
import { tickedQuantity } from '@/editor/bottom-totals';
import { isBusy } from '@/frame/commands';
import { isFormReady, postPageTool } from '@/frame/page-tool';
import { phrase, t } from '@/shell/language';
import type { CallbackRecord, Field, Group, PageDocument } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { ConfirmationCards } from './confirmation-cards';
import ListTools from './ListTools.vue';

/** The buttons above the lines. None of these is added by hand here, so one is left: the one that scans. */
const isButtons = ({ field }: FormPlace) =>
  field.dbname === 'ScanfButtonBG' || editorKinds[fieldKind(field)] === 'detail-buttons';

const fieldRules: FieldRule[] = markRaw([
  addressRule,
  { applies: isShownAs('kuoutlist', 'kuinlist', 'Scanflist'), view: DetailLines },
  { applies: isNamed('handlemenuButton'), view: ListTools },
  { applies: (place) => isButtons(place) && isSet(place.field.visible ?? true), view: ListTools },
  { applies: isButtons },
]);

/** What is typed goes into the row, and so does what follows from it. */
const typed = { inputtextchange: 'sumvUpdate', inputtextend: 'sumvUpdate' };
const picked = {
  ...generalCards,
  buttons: ['edit'],
  events: { ...typed, changefeildcallback: 'changeFeildCallback', applyusercallback: 'mxFildCallbackFun' },
};
const cardStyles = {
  kuoutlist: picked,
  kuinlist: picked,
  Scanflist: {
    ...generalCards,
    list: (page) => (page as StockConfirmation).scanned,
    events: typed,
  },
} as CardStyles;

export class StockConfirmation extends EditorPage {
  override fieldRules = fieldRules;
  override cardStyles = cardStyles;
  override CardBuilder = ConfirmationCards;
  override isEditModel = true;
  override choicesFillForm = true;
  override keepsNewChoices = true;
  declare topbar: EditorPage['topbar'] & { tipTitle?: string };

  readonly scanned = registerList(this, {
    cards: 'detailScanList',
    field: 'lvwScanData',
    ticks: 'selectScanDi',
  });
  /** The tab: 0 for goods picked by hand, 1 for scanned ones. */
  groupIndex = 0;
  /** The list from which lines were to be confirmed last: its rows say which. */
  private tried: DetailList | undefined = undefined;
  lastCellsVerifyInfo = '';
  sort1: Field['value'] = -1;

  get currentList(): DetailList {
    return this.groupIndex ? this.scanned : this.details;
  }
  /** Some documents have one list for both. */
  override get scannedList(): DetailList {
    return this.linesIn(this.bill.groups, this.scanned) ? this.scanned : this.details;
  }
  get allSelectNum(): number {
    return tickedQuantity(this.currentList);
  }

  override start(document: PageDocument) {
    const groups = document.body.bill?.groups ?? [];
    const packed = fieldNamed(fieldsOf(groups), 'packCanIn');
    if (packed && String(packed.value) !== '1') {
      ui.error(t('请先完成入库打包'));
      setTimeout(() => currentWindow()?.close(), 1000);
    }
    hideColumns(groups);
    this.created();
    // What the private script makes of the lists is what the form posts.
    this.bill = document.body.bill ?? {};
    window.dealListview?.(this, this.bill.groups ?? []);
    this.pageReady(document);
    window.loadScript?.();
  }
  override pageReady(document: PageDocument) {
    this.qvml = document;
    takeBill(this, document.body.bill ?? {});
    const { topbarTitle } = this.topbar;
    const isArrival = [topbarTitle, this.bill.ui?.title].some((title) => title?.includes(t('入库确认')));
    this.topbar.tipTitle = t(isArrival ? '入库' : '出库');
    this.isSuportSideslip = topbarTitle !== t('入库确认');
    for (const { cmdbuttons } of this.bill.groups ?? []) {
      if (cmdbuttons?.length) cmdbuttons.push({ title: t('编辑') });
    }
  }
  override linesIn(groups: Group[] = [], list: DetailList): Field | undefined {
    return linesNamed(this, groups, list);
  }
  /** The first cell of each row tells whether it is confirmed. */
  override takeTicks(list: DetailList, before: DetailCard[]) {
    list.readTicks(0, before);
  }
  override getDeleteParams(place: number, list = this.currentList) {
    return { ...super.getDeleteParams(place, list), buttontext: t('删除') };
  }
  /** For private scripts that ask for the lines themselves. */
  dealPageData(answer: CallbackRecord) {
    window.dealPageData(answer);
  }
  /** An answer may speak of a part of the form only; the rest stays. */
  override checkIsUpdateGruops() {}
  override sumvUpdate(field?: Field, position?: number) {
    if (field) window.handleFieldFormul?.(field, position);
  }

  /** The server shows and hides what belongs to the tab. */
  async listTabChange(index: number) {
    if (index === this.groupIndex) return;
    this.groupIndex = index;
    if (!this.currentList.cards.length) window.dealListview?.(this, this.bill.groups ?? []);
    const field = fieldNamed(fieldsOf(this.bill.groups), 'CkPageType');
    if (!field) return;
    await this.listCallback({ src: Object.assign(field, { value: String(index) }) });
    const event = eventName(field);
    // A command that waits for the tab asks for it again.
    if (!event || index !== this.groupIndex || !isIncomplete(event) || isBusy()) return;
    forgetChange(event);
    // The server hasn't heard of the tab: what is confirmed is the list that the user still sees.
    const [isPicked, isScanned] = [this.details, this.scanned].map((list) => isSet(list.field.visible));
    if (isPicked === isScanned) return;
    this.groupIndex = isScanned ? 1 : 0;
    field.value = String(this.groupIndex);
  }

  async commit() {
    const [tool] = this.topbar.tools;
    if (!tool || !(await isFormReady())) return;
    if (!this.currentList.ticks.length) return ui.toast(phrase(this.topbar.tipTitle, t('信息不能为空')));
    this.isNeedEditList = true;
    // What was refused under the other tab would be confirmed with these.
    if (this.tried !== this.currentList) this.tried?.writeTicks(0, () => '');
    this.tried = this.currentList;
    this.tried.writeTicks(0, (isTicked) => (isTicked ? '1' : ''));
    const reply = postPageTool(this, tool, ({ script }) => {
      if (script.includes('SVR_ShowCellsVerifyInfo')) this.lastCellsVerifyInfo = script;
    });
    this.isNeedEditList = false;
    await reply;
  }
}
