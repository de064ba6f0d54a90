/** The page with which the inspection of one product begins: what is inspected, by whom, and for which order. */
import { cellContent } from '@/document/cells';
import { fieldsOf } from '@/document/form-fields';
import { askForFields } from '@/document/questions';
import type { Choice } from '@/editor/field-answers';
import { hasDefault, takeDefault } from '@/editor/field-defaults';
import type { FootButton } from '@/editor/save-buttons';
import type { Outcome } from '@/frame/commands';
import { runScript } from '@/frame/reply-steps';
import { t } from '@/shell/language';
import type { Field, PageDocument } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { headKinds } from './field-kinds';
import { saveInspection } from './inspection-save';
import { openNextPage } from './next-page';
import { plainValues } from './plain-form';
import { ToldForm } from './told-form';

declare global {
  interface FormHooks {
    /** Shows all fields of the form, or the usual ones again. */
    clickmore?(): void;
  }
}

export class SingleForm extends ToldForm {
  override reflect = headKinds;
  /** All fields are shown. */
  ismore = false;

  override created() {
    super.created();
    Bill.NetVerGetBillCBParams = () => plainValues(this.bill);
    Bill.doFieldCallBack = (event) => void this.listCallback(event, '0');
    window.clickmore = () => void this.clickmore();
  }
  override pageReady(document: PageDocument) {
    super.pageReady(document);
    fieldsOf(this.bill.groups?.slice(0, 1)).filter(hasDefault).forEach(takeDefault);
  }
  override get footButtons(): FootButton[] {
    return [{ text: t('开始质检'), run: () => void this.startQuality() }];
  }

  // Changes that concern the rest of the form

  protected override takePicked(row: Choice) {
    const picked = new Map(Object.keys(row).map((name) => [name.toLowerCase(), row[name]]));
    for (const field of fieldsOf(this.bill.groups)) {
      const name = field.dbname?.toLowerCase();
      if (name && picked.has(name)) field.text = cellContent(picked.get(name)).text as Field['text'];
    }
  }
  clickmore() {
    this.ismore = !this.ismore;
    return this.requestMoreData(Number(this.ismore));
  }
  requestMoreData(flag: number) {
    return askForFields(flag, (layouts) => this.updateBillDatasUi(layouts));
  }

  // The inspection begins

  startQuality() {
    return saveInspection({
      values: () => (maySave(Bill) ? Bill.NetVerGetBillCBParams() : undefined),
      follow: async ({ script }): Promise<Outcome> => {
        await this.toQuality(script);
        return 'ends';
      },
    });
  }
  /** The server names the page that follows, or says why there is none. */
  toQuality(script: string): unknown {
    return script.includes('ui.toast') ? runScript(script) : openNextPage(script);
  }
}
