/** Materials are checked by scanning them: how many are still to check, which ones were, and what else is asked for. */
import { type Component, markRaw } from 'vue';
import { eventName } from '@/document/field-callback';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import type { Choice } from '@/editor/field-answers';
import { editorKinds } from '@/editor/field-kinds';
import { fieldEvent, tellServer } from '@/editor/form-questions';
import { takeBill } from '@/editor/page-start';
import { isBusy, runCommand } from '@/frame/commands';
import type { Dialog } from '@/frame/message-dialog';
import { nothingCame, opensPage, runScript } from '@/frame/reply-steps';
import { questionDialog } from '@/frame/second-confirmation';
import { changePath, storedHostUrl } from '@/shell/addresses';
import { t } from '@/shell/language';
import { isTerminal } from '@/shell/native';
import { mountPage } from '@/shell/page';
import type { BillRecord, Cell, Field, PageDocument, ToolButton } from '@/shell/page-document';
import { consentValue, isQuestion, readQuestion } from '@/shell/questions';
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
    const summary = fieldNamed(fieldsOf(bill.groups), 'checkGroup');
    if (summary) {
      summary.visible = summary.nshow = false;
      this.checkGroupFie = summary;
      if (summary.children) this.checkTitleArr = summary.children;
      const [open = '', done = ''] = String(summary.value ?? '').split('|');
      this.checkNumArr = [open || 0, done || 0];
    }
    takeBill(this, bill);
    this.topbar.tools = [];
    for (const field of fieldsOf(bill.groups)) if (field.listview) this.dealProductMx(field);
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
    const { listCallbackConfirmData: consent } = window;
    const complete: typeof question.complete = (posted) => {
      question.complete?.(posted);
      if (consent) posted.set(...consentValue(consent));
    };
    window.listCallbackConfirmData = null;
    return tellServer({ ...question, complete }, (answer) => {
      if (typeof answer !== 'string') {
        const { callback } = answer.body ?? {};
        runScript(callback?.scripttext);
        if (callback?.newbill) window.dealPageData?.(callback);
      } else if (isQuestion(answer)) {
        const { sign, text } = readQuestion(answer);
        window.sysbreakscriptitem_ = sign;
        window.originData = choice;
        this.isScanSwitch = false;
        this.$refs.dialog?.creatDialog(questionDialog(text));
      }
    });
  }
  sureDelete() {
    return this.answer('1');
  }
  cancelDelete() {
    return window.listCallbackConfirmCancel ? this.answer('0') : undefined;
  }
  private answer(value: '1' | '0'): unknown {
    const { sysbreakscriptitem_: id, originData: held } = window;
    if (!id || !held) return undefined;
    window.listCallbackConfirmData = { id, value };
    if (!this.isScanSwitch) return this.listCallback(held as Choice);
    if (value === '0') return undefined;
    this.isScanSwitch = false;
    return window.getResult(held as string);
  }

  back() {
    closeOpenersCamera();
    currentWindow()?.close();
  }
  backConfirm() {}
  loadInternationalWord(word: string) {
    return window.loadInternationalWord(word);
  }
  loadChineseWord(word: string) {
    return window.loadChineseWord(word);
  }
}

/** Puts the page over the camera, once the shell has loaded its private script. */
export function installMaterialCheck(view: Component, components: Record<string, Component>): void {
  window.onPageLoad = () => {
    window.__currwin = currentWindow();
    const document = windowDocument();
    if (!document) return;
    app.addMessageEvent<string>(document.markCb ?? '', (code) => window.getResult(code));
    window.document.body.classList.add('over-camera');
    const page = mountPage(new MaterialCheck(), view, components);
    window.loadScript?.();
    page.pageReady(document);
  };
}
