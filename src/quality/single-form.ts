/** The page with which the inspection of one product begins: what is inspected, by whom, and for which order. */
import { eventName } from '@/document/field-callback';
import { addChoice, type Choice } from '@/editor/field-answers';
import type { FieldEvents } from '@/editor/field-events';
import { fieldEvent, type Question, tellServer } from '@/editor/form-questions';
import type { FootButton } from '@/editor/save-buttons';
import { SmallForm } from '@/editor/small-form';
import { cellContent } from '@/document/cells';
import { fieldsOf } from '@/document/form-fields';
import type { Outcome } from '@/frame/commands';
import { runScript } from '@/frame/reply-steps';
import { t } from '@/shell/language';
import type { Field, GroupLayout, PageDocument } from '@/shell/page-document';
import { headKinds } from './field-kinds';
import { saveInspection } from './inspection-save';
import { openNextPage } from './next-page';
import { hasDefault, plainValues, renewedGroups, takeDefault, withLayout } from './plain-form';

declare global {
  interface FormHooks {
    /** Shows all fields of the form, or the usual ones again. */
    clickmore?(): void;
  }
}

const events = {
  listcallback: 'listCallback',
  inputfocuschange: 'inputFocusChange',
} satisfies FieldEvents<SingleForm>;

export class SingleForm extends SmallForm {
  override reflect = headKinds;
  override formEvents = events;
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

  /** With a kind, the event itself is given. */
  override listCallback(choice: Choice | string, kind?: unknown) {
    if (typeof choice === 'string' || kind !== undefined) return this.ask(fieldEvent(String(choice)));
    const { src } = choice;
    if (!src) return this.ask(fieldEvent(eventName(choice as Field) ?? ''));
    const picked = new Map(Object.keys(choice).map((name) => [name.toLowerCase(), choice[name]]));
    for (const field of fieldsOf(this.bill.groups)) {
      const name = field.dbname?.toLowerCase();
      if (name && picked.has(name)) field.text = cellContent(picked.get(name)).text as Field['text'];
    }
    const question = fieldEvent(eventName(src) ?? '');
    const complete = (posted: Parameters<typeof addChoice>[0]) => {
      question.complete?.(posted);
      addChoice(posted, choice);
    };
    return this.ask({ ...question, complete });
  }
  inputFocusChange(field: Field) {
    const event = eventName(field);
    return event ? this.ask(fieldEvent(event)) : undefined;
  }
  private ask(question: Question): Promise<void> {
    return tellServer(question, (answer) => {
      if (typeof answer === 'object') this.updateBillDatasToDatas(answer);
    });
  }
  override updateBillDatasToDatas({ body }: PageDocument) {
    this.bill.groups = renewedGroups(this.bill.groups ?? [], body?.callback ?? {});
  }
  override updateBillDatasUi(layouts?: GroupLayout[]) {
    this.bill.groups = withLayout(this.bill.groups ?? [], layouts);
  }

  clickmore() {
    this.ismore = !this.ismore;
    return this.requestMoreData(Number(this.ismore));
  }
  requestMoreData(flag: number) {
    const question = fieldEvent('ShowBillMoreFields');
    const complete = (posted: Map<string, unknown>) => void posted.set('ismore', flag);
    return tellServer({ ...question, complete }, (answer) => {
      if (typeof answer === 'object') this.updateBillDatasUi(answer.body?.callback?.layouts);
    });
  }

  // The inspection begins

  startQuality() {
    return saveInspection({
      values: () => (Bill.commitBillVeriffields() ? Bill.NetVerGetBillCBParams() : undefined),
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
