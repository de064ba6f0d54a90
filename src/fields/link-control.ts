/** The link field: its value is picked on a page that the server names. */
import { cellContent, isEncoded } from '@/document/cells';
import { linkTitles } from '@/document/form-fields';
import { isEmpty, isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { ChosenControl } from './chosen-control';
import { billAddress, fillFromBill, linkAddress, type LinkRecord } from './link-address';
import { takeAnswer } from './link-answers';
import { openingProblem } from './opening-checks';
import { answerName, openPicker, type Picker, requestPicker } from './picker';
import type { PickerAnswer } from './picker-answers';
import { awaitMessage, presentFields } from './present-fields';

declare global {
  interface PageRoot {
    isBxFirst?: boolean;
    /** The card whose link field was opened last. */
    jumpindex?: number;
  }

  /** Functions of private scripts that link fields call when they are defined. */
  interface FormHooks {
    /** Whether a field may open; says itself why not. */
    linkboxFieldsNotNull?(field: Field): boolean;
    /** These may give another address for a picker. */
    replaceZhijianData?(url: string, position?: number): string | void;
    getUtensilsUrl?(url: string): string | void;
    getJumpXLHurl?(url: string): string | void;
    getPlanUrl?(url: string): string | void;
  }
}

export const plainTitle = ({ title }: Field) => title?.replace(/&nbsp;/g, '');

export class LinkControl extends ChosenControl<LinkRecord> {
  readonlyDisplays = ['readonly', 'disedit'];
  /** The window message with the picker's answer. */
  cbName = '';

  created(): void {
    const { datas } = this;
    datas.title = plainTitle(datas);
    datas.isBxFirst = Boolean(window.newApp?.isBxFirst);
    super.created();
  }

  takeDefaults(): void {
    const { datas } = this;
    const { value, defvalue, links } = datas;
    const first = isEmpty(value) ? defvalue : value;
    if (links && !isEmpty(first)) this.takeTitles();
    else if (!links && isEmpty(datas.text)) datas.text = isSet(first) ? first : '';
    if (this.hasOwnDefault) {
      this.takeEncodedDefault();
      if (!isEmpty(datas.defvalue)) datas.value = datas.defvalue;
    }
    datas.text ??= '';
    datas.value ??= '';
    if (!isSet(datas.value) && !datas.links?.length) datas.text = '';
  }

  /** The titles of the links are the text. */
  protected takeTitles(): void {
    this.datas.text = linkTitles(this.datas) || this.datas.text;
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

  get suffix(): string {
    return '';
  }

  get shownText(): Field['text'] {
    const { text, value } = this.datas;
    return text || (this.readonly && isSet(value) ? value : '');
  }

  /** Whether the text is drawn as a link. */
  get leadsOn(): boolean {
    return Boolean(this.datas.links?.[0]?.url);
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
    if (window.linkboxFieldsNotNull?.(datas) === false) return;
    const problem = openingProblem(datas, position);
    if (problem) ui.toast(t(problem));
    else this.start();
  }

  /** Nothing on the form speaks against opening; the field itself may. */
  protected start(): void {
    if (!this.opens) return;
    const { datas, position } = this;
    if (window.newApp) window.newApp.jumpindex = position;
    this.cbName = answerName(datas.id || datas.dbname);
    awaitMessage(this, this.cbName, (field, answer: PickerAnswer) => takeAnswer(field, answer));
    this.ask();
  }

  /** Asks for the picker, whose answer the field awaits by now. */
  protected ask(): void {
    const url = this.address();
    if (url) void this.request(url);
  }

  /** What the picker shows as chosen. */
  get defaultVal(): Field['value'] {
    return this.datas.value || this.datas.defvalue;
  }

  /** The address of the picker, after the page's scripts have had their say. */
  protected address(): string {
    const { position, url: own } = this;
    let url = window.replaceZhijianData?.(own, position) ?? own;
    if (window.getUtensilsUrl && url.includes('@[WorkCenterID]')) {
      url = fillFromBill(window.getUtensilsUrl(url) ?? url, position);
    }
    // A field that is only shown leads to the page of its link.
    if (url === own && !this.readonly) url = this.dealUrl() ?? url;
    if (url.includes('XLHAutocomPage.ashx')) url = window.getJumpXLHurl?.(url) ?? url;
    if (own.includes('{@paybackstagetype}')) url = window.getPlanUrl?.(own) ?? url;
    return url;
  }

  protected async request(url: string): Promise<void> {
    const picker = await requestPicker(url, this.cbName, this.defaultVal);
    if (picker) this.show(picker);
  }

  protected show(picker: Picker): void {
    const { dbname, autocomplete, text } = this.datas;
    if (isSet(autocomplete?.ismulti)) Object.assign(picker.document, { ismulti: true, defaultText: text });
    void openPicker(picker, dbname);
  }

  // Checks

  problem(): string {
    return this.readonly || !isSet(this.datas.visible) ? '' : super.problem();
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
