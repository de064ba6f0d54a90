/**
 * The packing station: the goods of one package at a time, scanned or chosen from the bill that they belong to. A saved
 * package leaves room for the next one.
 */
import { fieldsOf } from '@/document/form-fields';
import { optionsOf } from '@/fields/options';
import { generalCards } from '@/editor/card-lists';
import { EditorPage, type PageRefs } from '@/editor/editor-page';
import { editorKinds } from '@/editor/field-kinds';
import { indexFields } from '@/editor/page-start';
import { openPicker, requestPicker } from '@/fields/picker';
import type { BottomButton } from '@/frame/bottom-bar';
import type { ListDialog } from '@/frame/list-dialog';
import { agrees } from '@/shell/dialogs';
import { t } from '@/shell/language';
import type { Field, PageDocument } from '@/shell/page-document';
import { PackageCards } from './package-cards';
import { savePackage } from './package-saving';
import { isProductPack, isStation } from './settings';
import UdiCodes from './UdiCodes.vue';

/** Another bill is to be chosen: where, and for which field. */
export interface BillChoice {
  url: string;
  dbname: string;
  cbName: string;
  defaultVal: unknown;
}

const cardStyles = { lvw: { ...generalCards, buttons: ['delete'], lines: { UDIBM: UdiCodes } } } as const;
const JOB_CHANGE = 'ChooseWorkType';
const { ScanfButtonBG: _, ...kindsOfFull } = editorKinds;

export class PackingStation extends EditorPage {
  override cardStyles: EditorPage['cardStyles'] = cardStyles;
  override CardBuilder = PackageCards;
  override choicesFillForm = true;
  override takesOnlyUpdated = true;
  /** The script's own way is for serial numbers that the server has looked at. */
  override scriptTakesCells = false;
  declare $refs: PageRefs & { showMore?: ListDialog<string> };
  /** The page closes once the package that was saved last has its label. */
  needClose = false;

  /** Nothing more fits in: the buttons that add something are gone. */
  set hidesAddButtons(isFull: boolean) {
    this.reflect = isFull ? kindsOfFull : editorKinds;
  }

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    window.allFieldsIndex = indexFields(this.bill.groups ?? [], true);
    // The buttons stand at the foot.
    this.topbar.tools = [];
    this.hasCfmBtn = false;
    this.bottomTools.btns = (this.bill.cmdbuttons ?? []).slice(0, 2);
    window.addSacnTools?.();
  }
  /** An answer may hide groups, but takes none away. */
  override checkIsUpdateGruops() {}
  override scanAdd() {
    window.getIntoScanfPage(undefined as never);
  }
  /** The server knows the button by its name in the user's language. */
  override getDeleteParams(place: number) {
    return { ...super.getDeleteParams(place), buttontext: t('删除') };
  }
  override sumvUpdate(field?: Field, position?: number, row?: number) {
    if (window.packChangeCallbackEvent) window.packChangeCallbackEvent(field, position);
    else super.sumvUpdate(field, position, row);
    // Without a field, it is the lines that have changed.
    if (!field) window.refreshDetailButtons?.();
  }
  isProductPack() {
    return isProductPack();
  }
  showMoreUDI(content: string) {
    this.$refs.showMore?.creatDialog({ content });
  }

  // What begins the package anew

  private async mayClear(question: string): Promise<boolean> {
    return !this.details.cards.length || agrees(t(question));
  }
  takeEvent(event: string): boolean {
    if (event !== JOB_CHANGE) return true;
    const isAsked = this.details.cards.length > 0;
    void this.switchJob();
    return !isAsked;
  }
  /** The job has been changed. While something is packed, the server is told only when the user agrees. */
  switchJob(): Promise<void> | void {
    return this.details.cards.length ? this.askAboutJob() : this.sureSwitch();
  }
  private async askAboutJob() {
    if (!(await this.mayClear('切换作业类型将清空打包区数据，是否确定？'))) return this.cancelSwitch();
    this.sureSwitch();
    return Bill.doFieldCallBack(JOB_CHANGE);
  }
  cancelSwitch() {
    for (const field of fieldsOf(this.bill.groups)) {
      if (field.dbname !== 'IsProductPack') continue;
      field.value = String(field.value) === '1' ? '0' : '1';
      field.text = optionsOf(field).find(({ v }) => String(v) === field.value)?.n ?? field.text;
    }
  }
  /** Goes on to the choice of another bill. */
  async switchBill({ url, dbname, cbName, defaultVal }: BillChoice) {
    const kind = isStation('出库打包台') ? '出库单' : '入库单';
    if (!(await this.mayClear(`切换${kind}将清空打包区数据，是否继续？`))) return;
    this.sureSwitch();
    const picker = await requestPicker(url, cbName, defaultVal);
    if (picker) await openPicker(picker, dbname);
  }
  /** Takes everything out, for another bill. */
  sureSwitch() {
    const isIn = isStation('入库打包台');
    for (const field of fieldsOf(this.bill.groups)) {
      const { dbname = '' } = field;
      if (['BillTitle', 'packUnit', 'PackMaterialType'].includes(dbname)) field.value = field.text = '';
      if (dbname === 'packUnit' && isIn) field.source = {};
      if (dbname === 'PackMaterialUnitName') field.visible = false;
    }
    this.sureSwitchNoComplete();
  }
  /** Takes the lines out, for the next package of the same bill. */
  sureSwitchNoComplete() {
    this.details.replaceAll([]);
    this.details.cards = [];
    this.checkSerials('1');
    window.refreshDetailButtons?.();
  }

  // Saving

  runButton(button: BottomButton) {
    return savePackage(this, button);
  }
  private checkSerials(value: '0' | '1') {
    for (const field of fieldsOf(this.bill.groups)) {
      if (field.dbname === 'IsCheckXlh') field.value = field.text = value;
    }
  }
  async askAboutSerials(button: BottomButton) {
    const question = '打包序列号不在入库申请序列号内，继续操作将清空当前入库申请明细的序列号，是否确认？';
    if (!(await agrees(t(question)))) return;
    this.checkSerials('0');
    await this.runButton(button);
  }
}
