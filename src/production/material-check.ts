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
import { leavePage, leaveWith } from '@/shell/leaving';
import { isTerminal } from '@/shell/native';
import { mountPage } from '@/shell/page';
import type { BillRecord, Cell, Field, Group, PageDocument, ToolButton } from '@/shell/page-document';
import { isQuestion } from '@/shell/questions';
import { closeOpenersCamera } from '@/shell/scanning';
import { currentWindow, windowDocument } from '@/shell/surface';

interface Caption {
  text?: string;
  colindex?: number;
}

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
    const captions = (listview?.vheaders?.[0] ?? []) as Caption[];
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
    const event = (choice.src && eventName(choice.src)) ?? eventName(choice);
    if (!event) return undefined;
    const question = fieldEvent(event);
    const complete: typeof question.complete = (posted) => {
      question.complete?.(posted);
      for (const [name, value] of answerFor(choice)) posted.set(name, value);
    };
    return tellServer({ ...question, complete }, (answer) => this.takeAnswer(answer, choice));
  }
  /** What follows from a scanned code, or from a choice. The server may ask about it before it does anything. */
  takeAnswer(answer: PageDocument | string, asked: Choice | string) {
    if (answerFor(asked).length) endConsent();
    if (typeof answer === 'string') {
      if (!isQuestion(answer)) return;
      this.isScanSwitch = typeof asked === 'string';
      window.confirmDialog(answer, asked);
      return;
    }
    const { callback } = answer.body ?? {};
    const { scripttext: script } = callback ?? {};
    runScript(script);
    if (script && !script.includes('window.needRefreshBill()')) return;
    if (callback?.newbill?.groups) window.dealPageData(callback);
  }
  sureDelete() {
    const asked = giveConsent() as Choice | string | undefined;
    if (!asked) return undefined;
    if (!this.isScanSwitch) return this.listCallback(asked as Choice);
    this.isScanSwitch = false;
    return window.getResult(asked as string);
  }
  /** A refused choice is posted as such. The refusal of a code goes with whatever is posted next. */
  cancelDelete() {
    const { sysbreakscriptitem_: id, originData: asked } = window;
    if (!window.listCallbackConfirmCancel || !id || !asked) return undefined;
    window.btmToolsBtnEventConfirmData = { id, value: '0' };
    return this.isScanSwitch ? undefined : this.listCallback(asked as Choice);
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

/** The user's answer to a question, as it goes with a post. Consent counts only for what the question was about. */
export function answerFor(asked: unknown): [string, string][] {
  const isConsent = window.btmToolsBtnEventConfirmData?.value === '1';
  return isConsent && window.originData !== asked ? [] : consentValues();
}

/** Shows the page, once the shell has loaded its private script: over the camera, or on a terminal's whole screen. */
export function installMaterialCheck(view: Component, components: Record<string, Component>): void {
  window.onPageLoad = () => {
    window.__currwin = currentWindow();
    const document = windowDocument();
    if (!document) return;
    if (document.markCb) app.addMessageEvent<string>(document.markCb, (code) => window.getResult(code));
    if (!isTerminal()) window.document.body.classList.add('over-camera');
    window.loadScript?.();
    const page = mountPage(new MaterialCheck(), view, components);
    if (!page.isPDA) leaveWith(() => page.back());
    page.pageReady(document);
  };
}
