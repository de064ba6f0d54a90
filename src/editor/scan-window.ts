/**
 * Forms into which codes are scanned. On a phone such a form lies over the lower part of the camera's picture, and each code
 * that the camera reads goes into it; on a terminal, which has a scanner of its own, it fills the screen.
 */
import { AxiosError } from 'axios';
import { completeChange, forgetChange } from '@/document/form-changes';
import { tapsHaveEnded } from '@/frame/commands';
import { ownEnvelope } from '@/frame/server-links';
import { t } from '@/shell/language';
import { leavePage, leaveWith } from '@/shell/leaving';
import { takeLine } from '@/shell/messages';
import { isTerminal } from '@/shell/native';
import type { PageDocument } from '@/shell/page-document';
import { closeOpenersCamera, lieOverCamera } from '@/shell/scanning';
import { currentWindow, windowDocument } from '@/shell/surface';
import { EditorPage } from './editor-page';
import type { FormKind } from './form-kind';
import { hideColumns, type OpenedForm } from './page-start';
import type { FootButton } from './save-buttons';
import { postForDocument, scanTask, unasked } from './scan-posts';
import ScanWindowView from './ScanWindowView.vue';

declare global {
  interface FormHooks {
    /** Called when a form that is scanned into has taken its title and its tools from a document. */
    addSacnTools?(): void;
    /** Leaves a form over the camera's picture. */
    back?(): void;
  }
}

/** Among what a form has to wait for before it is posted: the form that follows it. */
const NEXT = 'next form';

/** The page of any form, made to lie over the camera. */
const overCamera = (Page: typeof EditorPage) =>
  class extends Page {
    override isScanWindow = true;
    isPDA = false;

    override created() {
      this.isPDA = isTerminal();
      super.created();
      const { markCb } = windowDocument() ?? {};
      if (!this.isPDA) {
        lieOverCamera();
        leaveWith(() => window.back?.());
      }
      if (markCb) takeLine<string>(markCb, (code) => window.getResult(code));
    }
  };

export class CameraForm extends overCamera(EditorPage) {}

/** The same, with what the server may have such a form do: show two buttons at its foot, and begin anew. */
const withScans = (Page: typeof EditorPage) =>
  class extends overCamera(Page) {
    /** What to scan, for terminals. */
    topScanDesc = '';
    /** The texts of the buttons that save, and save and go on. */
    doubleButtons: string[] = [];
    isShowBottomDoubleBtns = false;
    /** The page of the form that is to follow a save, until that is there. */
    next: string | undefined = undefined;
    /** It is being fetched. */
    coming: Promise<void> | undefined = undefined;

    override created() {
      this.doubleButtons = [t('保存'), t('保存并继续')];
      super.created();
      app.addMessageEvent<string | null>(
        'restRefreshScanBillPage',
        (address) => void this.restRefreshBillPage(address),
      );
    }
    override pageReady(document: PageDocument) {
      super.pageReady(document);
      window.updateBottomButtonsVisible?.();
    }
    /** Goes on with a document that the server makes anew. What is posted from then on belongs to that one. */
    async restRefreshBillPage(address?: string | null) {
      this.next = window.getvirurl(address || windowDocument()?.url);
      const shown = this.showNext();
      this.holdSaved();
      // The user has been told of a failure by then.
      await shown.catch(() => {});
    }
    /**
     * The form that is shown is saved already, and isn't posted again. Who tries to reads that the next one is yet to come,
     * and has it fetched once more if that has failed.
     */
    holdSaved() {
      let isSaving = false;
      void completeChange(NEXT, async () => {
        if (isSaving) {
          ui.toast(t('数据正在加载中，亲稍后~'));
          void this.showNext().catch(() => {});
        }
        isSaving = true;
        throw new AxiosError('The next form is yet to come');
      });
    }
    /**
     * Waits until the form is there that a save may have asked for: what is scanned after the tap belongs to that one.
     * Fails when it can't be fetched, also with one more try for what is scanned later.
     */
    async formIsShown(): Promise<void> {
      await tapsHaveEnded();
      // The answer may have come just now.
      app.MessagePoll.TryRecSystemMessage();
      if (this.next) await this.showNext();
    }
    /** Fetches the next form, once for all who wait for it. */
    showNext(): Promise<void> {
      return (this.coming ??= scanTask(() => this.fetchNext()).finally(() => (this.coming = undefined)));
    }
    async fetchNext() {
      const page = this.next!;
      const answer = await postForDocument(page, ownEnvelope(), unasked);
      if (!answer.body?.bill) {
        ui.toast(t('访问不太顺畅，请稍后再试'));
        throw new Error('The answer is no form');
      }
      this.next = undefined;
      forgetChange(NEXT);
      Object.assign(answer, { url: page, markCb: windowDocument()?.markCb });
      Object.assign(currentWindow()!, { qvml: answer, url: page });
      const { groups = [] } = answer.body.bill;
      hideColumns(groups);
      this.pageReady(answer);
      window.dealListview?.(this, groups);
    }

    override get footButtons(): FootButton[] | undefined {
      const { isBottomDoubleBtns, doubleButtons } = this;
      if (!isBottomDoubleBtns || !doubleButtons.length) return super.footButtons;
      const [save, next] = doubleButtons;
      if (!save || !next || !this.isShowBottomDoubleBtns) return [];
      return [
        { text: next, run: () => this.cfmBtnEventNext(), isSecondary: true },
        { text: save, run: () => this.cfmBtnEvent() },
      ];
    }
  };

export class ScanWindow extends withScans(EditorPage) {}

export function scannedInto({ page, components }: FormKind): OpenedForm {
  const Page = page === EditorPage ? ScanWindow : withScans(page as typeof EditorPage);
  return { page: new Page(), view: ScanWindowView, components };
}

/** Ends the scan, and leaves the form. */
export function back(): void {
  void leavePage(() => {
    closeOpenersCamera();
    app.sendMessage('closeMsg');
    if (info.IsIOS()) ui.close();
    else currentWindow()?.close();
  });
}
