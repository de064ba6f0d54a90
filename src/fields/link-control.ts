/** The link field: its value is picked on a page that the server names. */
import { cellContent, isEncoded } from '@/document/cells';
import { fieldCallback } from '@/document/field-callback';
import { isDirectStocktaking } from '@/document/known-forms';
import { isEmpty, isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { ChosenControl, type ScannedItem } from './chosen-control';
import { formField, formTitle } from './form';
import { billAddress, fillFromBill, linkAddress, type LinkRecord } from './link-address';
import { takeAnswer } from './link-answers';
import { openingProblem } from './opening-checks';
import { answerName, openPicker, requestPicker } from './picker';
import type { PickerAnswer } from './picker-answers';
import { awaitMessage, presentFields } from './present-fields';

declare global {
  interface PageRoot {
    isBxFirst?: boolean;
    /** The card whose link field was opened last. */
    jumpindex?: number;
    /** What the field of the work order held when it was opened. */
    oldWfpaid?: { val?: Field['value']; text?: Field['text']; position?: number };
  }

  /** Functions of private scripts that link fields call when they are defined. */
  interface FormHooks {
    /** Whether a field may open; says itself why not. */
    linkboxFieldsNotNull?(field: Field): boolean;
    /** These change the address of a picker. */
    replaceZhijianData?(url: string, position?: number): string;
    getUtensilsUrl?(url: string): string;
    getJumpXLHurl?(url: string): string;
    dealWareHouse?(field: Field, position?: number): string;
    getPlanUrl?(url: string): string;
    /** Looked for: stock is assigned to the lines of a stock-out. */
    kuoutmxedit?: unknown;
  }
}

/** The text of a field that leads to a page of its own. */
const MATERIALS = '查看上料明细';

const titlesOf = ({ links = [] }: Field) => links.map(({ title }) => title ?? '').join(',');

export class LinkControl extends ChosenControl<LinkRecord> {
  readonlyDisplays = ['readonly', 'disedit'];
  /** The window message with the picker's answer. */
  cbName = '';

  created(): void {
    const { datas } = this;
    datas.title = datas.title?.replace(/&nbsp;/g, '');
    datas.isBxFirst = Boolean(window.newApp?.isBxFirst);
    super.created();
    if (datas.dbname === 'zdNum1' && datas.value) datas.text = t('已指定') + datas.value;
    if (datas.dbname === 'MaterialUseListLink') datas.text = t(MATERIALS);
  }

  takeDefaults(): void {
    const { datas } = this;
    const { value, defvalue, links } = datas;
    const first = isEmpty(value) ? defvalue : value;
    if (links && !isEmpty(first)) {
      if (datas.dbname !== 'plan_hk') datas.text = titlesOf(datas) || datas.text;
    } else if (!links && isEmpty(datas.text)) {
      datas.text = isSet(first) ? first : '';
    }
    this.takeEncodedDefault();
    // The default is what the server holds now; but that of a cell is its column's, and the row has its own value.
    const isOwn = datas.index === undefined || isEmpty(value);
    if (isOwn && !isEmpty(datas.defvalue)) datas.value = datas.defvalue;
    datas.text ??= '';
    datas.value ??= '';
    if (this.readonly && datas.title === t('上级阶段')) datas.text = titlesOf(datas) || datas.text;
    if (!isSet(datas.value) && !datas.links?.length) datas.text = '';
  }

  private takeEncodedDefault(): void {
    const { datas } = this;
    if (!isEncoded(datas.defvalue)) return;
    const { value, text, source, links } = cellContent(datas.defvalue);
    if (isEmpty(value)) return;
    if (!source) datas.links = links;
    datas.text = text as Field['text'];
    datas.value = datas.defvalue = value as Field['value'];
  }

  hintNames(): string[] {
    return this.rowHintNames(this.place.position);
  }

  // How it is shown

  /** The department of a claim for expenses is asked for on a later step. */
  get required(): boolean {
    return super.required && !(this.datas.dbname === 'Department' && this.datas.isBxFirst);
  }

  get hidden(): boolean {
    return super.hidden || (this.datas.dbname === 'MaterialUseListLink' && Number(this.position) > 0);
  }

  get suffix(): string {
    return '';
  }

  get remark(): string {
    return this.datas.dbname === 'BtnAppointTools' ? (this.datas.remark ?? '') : super.remark;
  }

  get shownText(): Field['text'] {
    const { text, value } = this.datas;
    return text || (this.readonly && isSet(value) ? value : '');
  }

  get placeholder(): string {
    return this.datas.dbname === 'plan_hk' && !this.readonly ? t('请设置') : super.placeholder;
  }

  /** Whether the text is drawn as a link. */
  get leadsOn(): boolean {
    return Boolean(this.datas.links?.[0]?.url) || this.datas.dbname === 'MaterialUseListLink';
  }

  /** Whether a tap does something. */
  get opens(): boolean {
    const { edit, links } = this.datas;
    return edit !== false && (!this.readonly || Boolean(links?.[0]?.url));
  }

  // Opening the picker

  get url(): string {
    return linkAddress(this.datas, this.place.pdatas);
  }

  /** The address with the values of the bill and of the card. */
  dealUrl(): string | undefined {
    return billAddress(this.datas, this.position);
  }

  openlink(): void {
    const { datas, position } = this;
    const { dbname = '', title = '' } = datas;
    const page = window.newApp;
    if (window.linkboxFieldsNotNull?.(datas) === false) return;
    const problem = openingProblem(datas, position);
    if (problem) return ui.toast(t(problem));
    if (page?.oldWfpaid && dbname === 'WFPAID') {
      page.oldWfpaid = { val: datas.value || '', text: datas.text || '', position };
    }
    if (!this.opens) return;
    if (dbname === 'plan_hk' && parseInt(String(page?.bottomTools?.info.price), 10) <= 0) {
      return ui.toast(t('没有需要分配的金额，无法增加新的期次！'));
    }
    if (page) page.jumpindex = position;

    this.cbName = answerName(datas.id || dbname);
    awaitMessage(this, this.cbName, (field, answer: PickerAnswer) => takeAnswer(field, answer));
    const isPacking = dbname === 'BillTitle' && [t('入库单'), t('出库单')].includes(title);
    if (isPacking && page?.detailList?.length) {
      // The page asks first, since the choice clears what was packed.
      window.onSwitch?.('3', { url: this.url, dbname, cbName: this.cbName, defaultVal: this.defaultVal });
      return;
    }
    const url = this.address();
    if (dbname === 'zdNum1' && window.kuoutmxedit && /[?&]ck=0(?:&|$)/.test(url)) {
      return ui.toast(t('请先选择仓库'));
    }
    if (url) void this.open(url);
  }

  /** What the picker shows as chosen. */
  get defaultVal(): Field['value'] {
    return this.datas.value || this.datas.defvalue;
  }

  /** The address of the picker, after the page's scripts have had their say. */
  private address(): string {
    const { datas, position, url: own } = this;
    let url = own;
    if (window.replaceZhijianData) url = window.replaceZhijianData(url, position);
    if (window.getUtensilsUrl && url.includes('@[WorkCenterID]')) {
      url = fillFromBill(window.getUtensilsUrl(url), position);
    }
    // A field that is only shown leads to the page of its link.
    if (url === own && !this.readonly) url = this.dealUrl() ?? url;
    if (window.getJumpXLHurl && url.includes('XLHAutocomPage.ashx')) url = window.getJumpXLHurl(url);
    if (window.dealWareHouse && datas.dbname === 'WareHousePositionID') {
      url = window.dealWareHouse(datas, position);
    }
    if (window.getPlanUrl && own.includes('{@paybackstagetype}')) url = window.getPlanUrl(own);
    return url;
  }

  private async open(url: string): Promise<void> {
    const { dbname, autocomplete } = this.datas;
    const picker = await requestPicker(url, this.cbName, this.defaultVal);
    if (!picker) return;
    if (dbname === 'PdwarehouseId' && isDirectStocktaking(formTitle())) {
      // The page asks first, since another warehouse clears what was counted.
      app.sendMessage('ckSwitckMsg', [picker.document, picker.url]);
      return;
    }
    if (isSet(autocomplete?.ismulti)) picker.document.ismulti = true;
    void openPicker(picker, dbname);
  }

  // What was scanned

  private get isForPurchase(): boolean {
    return this.titleHolds(['关联采购', '关联质检任务']);
  }

  nextScan(): string {
    return this.isForPurchase ? `caigou_scanBillMessage_${Date.now()}` : super.nextScan();
  }

  takeScan(item: ScannedItem): void {
    super.takeScan(item);
    const { datas } = this;
    if (this.isForPurchase && fieldCallback(datas)) this.emit('listcallback', datas);
  }

  // Checks

  problem(): string {
    return this.readonly || !isSet(this.datas.visible) ? '' : super.problem();
  }

  missingMessage(): string {
    const department = this.datas.dbname === 'Department' && formField('IsMultiDepartment_Html')?.title;
    return super.missingMessage(department || this.label);
  }
}

/** The address card of a form stands for its link field, which is hidden; its tap raises one of these events. */
const addressFields = {
  adresssClick: ['addressID', 'DeliveryAddressID'],
  shipAddressClick: ['ShipAddressID'],
};

export function openAddresses(event: keyof typeof addressFields): void {
  for (const field of presentFields(...addressFields[event])) (field as LinkControl).openlink();
}
