/** Materials are checked by scanning them: how many are still to check, which ones were, and what else is asked for. */
import { type Component, markRaw } from 'vue';
import { eventName } from '@/document/field-callback';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import type { Choice } from '@/editor/field-answers';
import { editorKinds } from '@/editor/field-kinds';
import { fieldEvent, tellServer } from '@/document/questions';
import { takeBill } from '@/editor/page-start';
import { isBusy, runCommand } from '@/frame/commands';
import type { Dialog } from '@/frame/message-dialog';
import { nothingCame, opensPage, runScript } from '@/frame/reply-steps';
import { consentValues, endConsent, giveConsent } from '@/frame/second-confirmation';
import { changePath, storedHostUrl } from '@/shell/addresses';
import { t } from '@/shell/language';
import { holdPage, leavePage, leaveWith } from '@/shell/leaving';
import { takeLine } from '@/shell/messages';
import { isTerminal } from '@/shell/native';
import { mountPage } from '@/shell/page';
import type {
  BillRecord,
  Caption,
  Cell,
  Field,
  Group,
  PageDocument,
  ToolButton,
} from '@/shell/page-document';
import { type Consent, consentValue, isQuestion } from '@/shell/questions';
import { closeOpenersCamera, lieOverCamera } from '@/shell/scanning';
import { currentWindow, windowDocument } from '@/shell/surface';

/** Answers to questions of the server, as they are posted. */
type Consents = [name: string, value: string][];

/** What is shown of a checked product, by the captions of the columns. */
const shownColumns = ['产品图片', '产品名称', '产品编号', '产品型号'];

export class MaterialCheck implements PageRoot {
  pageType = '';
  qvml = {} as PageDocument;
  bill: BillRecord = {};
  topbar: { topbarTitle: string; tools: ToolButton[] } = { topbarTitle: '', tools: [] };
  reflect = editorKinds;
  $refs = markRaw<{ dialog?: Dialog }>({});
  /** The summary: its title, and the link to the details of the check. */
  checkGroupFie: Field = { title: '', formathtml: '', remark: '' };
  /** What is counted, and how many there are: first those still to check. */
  checkTitleArr: { title?: string }[] = [{ title: t('待核验') }, { title: t('已核验') }];
  checkNumArr: (string | number)[] = [0, 0];
  /** Where the picture, name, number and model of a product stand in a row; missing columns have no place. */
  indexArr: (number | undefined)[] = [];
  /** The question that waits for an answer came after a scan. */
  isScanSwitch = false;
  /** Questions that have come while the user was asked another one, each with what it is about. */
  private questions: [question: string, asked: Choice | string][] = [];
  /** Ends the question that the user is being asked. */
  private endQuestion: (() => void) | undefined = undefined;
  /** The codes that the user has refused before the last question; the server still has to hear of it. */
  private refusals: Consent[] = [];
  /** Terminals scan with a key of their own, and have the whole screen for the page. */
  isPDA = isTerminal();

  pageReady(document: PageDocument) {
    this.qvml = document;
    this.pageType = document.header.version === 'net' ? 'listview' : 'source';
    const { bill = {} } = document.body;
    this.takeSummary(bill.groups);
    takeBill(this, bill);
    this.topbar.tools = [];
    for (const field of fieldsOf(bill.groups)) if (field.listview) this.dealProductMx(field);
  }

  takeSummary(groups: Group[] = []) {
    const summary = fieldNamed(fieldsOf(groups), 'checkGroup');
    if (!summary) return;
    summary.visible = false;
    this.checkGroupFie = summary;
    if (summary.children) this.checkTitleArr = summary.children;
    const [open = '', done = ''] = String(summary.value ?? '').split('|');
    this.checkNumArr = [open || 0, done || 0];
  }

  /** The rows of a list; notes where its columns stand. */
  dealProductMx(field: Field): Cell[][] {
    this.indexArr = this.columnsIn(field);
    return field.listview?.rows ?? [];
  }
  columnsIn({ listview }: Field): (number | undefined)[] {
    const captions = listview?.vheaders?.[0] ?? [];
    return shownColumns.map((name) => this.getIndex(captions, t(name)));
  }
  getIndex(captions: Caption[], name: string): number | undefined {
    return captions.find(({ text }) => text === name)?.colindex;
  }
  getImgUrl(path?: string): string {
    if (!path) return '../assets/img/product-noimg.png';
    return changePath(storedHostUrl() + path, (address) => address.replace('/sysa/sysa/', '/sysa/'));
  }

  jumpDetail(): Promise<void> | void {
    const { remark } = this.checkGroupFie;
    if (!remark || isBusy()) return undefined;
    const command = { url: window.getvirurl(remark), envelope: window.getParams(null, 'bill', 'init') };
    return runCommand({ ...command, button: {} }, [nothingCame, opensPage]);
  }

  // Choices in fields, and the questions that follow

  listCallback(choice: Choice): Promise<void> | void {
    const event = eventName(choice) ?? (choice.src && eventName(choice.src));
    if (!event) return undefined;
    const question = fieldEvent(event);
    let answers: Consents = [];
    const complete: typeof question.complete = (posted) => {
      question.complete?.(posted);
      answers = this.answersFor(choice);
      for (const [name, value] of answers) posted.set(name, value);
    };
    return tellServer({ ...question, complete }, (answer) => this.takeAnswer(answer, choice, answers));
  }
  /** What follows from a scanned code, or from a choice. The server may ask about it before it does anything. */
  takeAnswer(answer: PageDocument | string, asked: Choice | string, posted: Consents) {
    this.forgetAnswers(posted);
    if (typeof answer === 'string') {
      if (isQuestion(answer)) this.questions.push([answer, asked]);
      this.askNext();
      return;
    }
    const { callback } = answer.body ?? {};
    const { scripttext: script } = callback ?? {};
    runScript(script);
    if (script && !script.includes('window.needRefreshBill()')) return;
    if (callback?.newbill?.groups) window.dealPageData(callback);
  }

  // Questions, one at a time: the next one comes when the one before is answered, and what it was about has ended

  private askNext() {
    const next = this.endQuestion ? undefined : this.questions.shift();
    if (!next) return;
    // Who has tapped on back is asked, too: the code would be lost.
    void holdPage(new Promise<void>((end) => (this.endQuestion = end)));
    const { btmToolsBtnEventConfirmData: refusal } = window;
    if (refusal?.value === '0') this.refusals.push(refusal);
    window.btmToolsBtnEventConfirmData = null;
    const [question, asked] = next;
    this.isScanSwitch = typeof asked === 'string';
    window.confirmDialog(question, asked);
  }
  private goOn() {
    const end = this.endQuestion;
    this.endQuestion = undefined;
    this.askNext();
    end?.();
  }
  async sureDelete(): Promise<void> {
    const asked = giveConsent() as Choice | string | undefined;
    if (!asked) return;
    if (this.isScanSwitch) {
      this.isScanSwitch = false;
      await (window.getResult(asked as string) as void | Promise<void>);
    } else await this.listCallback(asked as Choice);
    this.goOn();
  }
  /** A refused choice is posted as such. The refusal of a code goes with whatever is posted next. */
  async cancelDelete(): Promise<void> {
    const { sysbreakscriptitem_: id, originData: asked } = window;
    if (!window.listCallbackConfirmCancel || !id || !asked) return;
    window.btmToolsBtnEventConfirmData = { id, value: '0' };
    if (!this.isScanSwitch) await this.listCallback(asked as Choice);
    this.goOn();
  }
  /** The user's answers that go with a post. Consent counts only for what the question was about. */
  answersFor(asked: unknown): Consents {
    const isConsent = window.btmToolsBtnEventConfirmData?.value === '1';
    const last = isConsent && window.originData !== asked ? [] : consentValues();
    return [...this.refusals.map(consentValue), ...last];
  }
  private forgetAnswers(posted: Consents) {
    const isPosted = (answer: Consent) => posted.some(([name]) => name === consentValue(answer)[0]);
    this.refusals = this.refusals.filter((answer) => !isPosted(answer));
    const { btmToolsBtnEventConfirmData: last } = window;
    if (last && isPosted(last)) endConsent();
  }

  back() {
    void leavePage(() => {
      closeOpenersCamera();
      currentWindow()?.close();
    });
  }
  backConfirm() {}
  loadInternationalWord(word: string) {
    return window.loadInternationalWord(word);
  }
  loadChineseWord(word: string) {
    return window.loadChineseWord(word);
  }
}

/** Shows the page, once the shell has loaded its private script: over the camera, or on a terminal's whole screen. */
export function installMaterialCheck(view: Component, components: Record<string, Component>): void {
  window.onPageLoad = () => {
    window.__currwin = currentWindow();
    const document = windowDocument();
    if (!document) return;
    if (document.markCb) takeLine<string>(document.markCb, (code) => window.getResult(code));
    if (!isTerminal()) lieOverCamera();
    window.loadScript?.();
    const page = mountPage(new MaterialCheck(), view, components);
    if (!page.isPDA) leaveWith(() => page.back());
    // Fields that raise their event themselves change the check like all others.
    Bill.doFieldCallBack = (procname, choice) =>
      void page.listCallback({ ...(choice as Choice), callback: { procname } });
    page.pageReady(document);
  };
}
