/**
 * Scanning into the detail list of a form. The server keeps the scanned lines: after each code the form fetches
 * them from there (`scan-lines.ts`). Terminals post their codes from the form itself (`code-delivery.ts`); on phones a
 * scan page lies over the camera (`form-camera.ts`).
 */
import { type BillValues, formValues } from '@/document/bill-values';
import { completeChange, isIncomplete, LATER, leaveIncomplete, orDoWithout } from '@/document/form-changes';
import { refreshValues, valuesToStore, withMark } from '@/document/lines-refresh';
import type { SerialBill } from '@/fields/serial-numbers';
import { onceDeleted } from '@/frame/commands';
import { runAndStay, runScript } from '@/frame/reply-steps';
import { t } from '@/shell/language';
import { pause } from '@/shell/pause';
import { receiveScans } from '@/shell/scanner';
import { windowDocument } from '@/shell/surface';
import { CodeDelivery } from './code-delivery';
import { form } from './editor-script';
import { type CameraOpening, FormCamera } from './form-camera';
import { type Fetching, postRefresh, ScanLines } from './scan-lines';
import { askAboutCode, scanTask } from './scan-posts';

/** How the forms of one kind scan. */
export interface ScanForm extends CameraOpening {
  /** The kind, as the product list knows it. */
  fromtype: string;
  /** What goes with each code. */
  codeValues?(): Record<string, string>;
  /** Codes go without a company of their own. */
  keepsCompany?: boolean;
  /** The server ends each scan, which the form outlives. */
  staysOpen?: boolean;
  /** The form asks for its lines without saying why. */
  asksPlainly?: boolean;
  /** The form learns something, too, when it has told the server its lines. */
  runsAnswer?: boolean;
  /** The form marks that its lines have changed: when another page has changed them, or also after each code. */
  marksChange?: 'byOthers' | 'always';
  /** How long another page that has changed the lines takes to end, in milliseconds. */
  ending?: number;
  /** When another page has changed the lines, other fields of the form may come anew with them. */
  renewsForm?: boolean;
}

/** The lines that the form couldn't fetch, among what it has to have before it is saved. */
const MISSED = 'missed lines';

const markedValues = () => withMark(formValues());

/** Whether something that the scan posts gets through. The user has been told of a failure by then. */
const succeeds = (task: () => Promise<void>) =>
  scanTask(task).then(
    () => true,
    () => false,
  );

export class FormScan {
  private readonly lines = new ScanLines(() => this.delivery.codes.forgetTaken());
  private readonly delivery = new CodeDelivery((code) => this.post(code), this.lines);
  private readonly camera: FormCamera;
  /** The code that was sent last. */
  private code = '';
  /** What the server's script says of the lines, while something is posted that may change them. */
  private posting: { hasChanged: boolean } | undefined;
  /** The lines are to be fetched as soon as the server has answered. */
  private isDue = false;

  constructor(private readonly form: ScanForm) {
    this.camera = new FormCamera(form, this.lines, () => this.prepare());
  }

  /** Sets the page up, before it takes its document. */
  start(page: PageRoot): void {
    this.follow(page);
    receiveScans((code) => window.getResult(code));
  }

  /** Fetches the lines whenever another page has changed them. */
  follow(page: PageRoot): void {
    const { fromtype, message } = this.form;
    page.fromtype = fromtype;
    page.editCbName = message;
    this.lines.follow(page);
    app.addMessageEvent(message, () => this.refresh());
    this.camera.answerQuestions();
  }

  // Codes

  /** Takes a code that the terminal has read. */
  async takeCode(code: string): Promise<void> {
    if (code) await this.send(code);
  }

  /** Sends a code, whatever it holds. */
  async send(code: string): Promise<void> {
    // The page for serial numbers runs the script of the form, too.
    if ((windowDocument()?.body.bill as SerialBill | undefined)?.serialData) {
      return app.sendMessage('addSerial', code);
    }
    await this.delivery.send(code);
  }

  private post(code: string): Promise<void> {
    const { codePage, codeValues, keepsCompany, staysOpen } = this.form;
    this.code = code;
    const { company = '0', invoiceType = '0', ...more } = codeValues?.() ?? {};
    const values = { ...more, ...(!keepsCompany && { company, invoiceType }) };
    const run = staysOpen ? runAndStay : runScript;
    return this.bring(async () => {
      const { body } = await askAboutCode(window.getvirurl(codePage), code, values);
      run(body?.callback?.scripttext);
    });
  }

  /** Posts what the user has chosen of the lines that the last code may mean. */
  choose(ask: () => Promise<unknown>): Promise<void> {
    const post = async () => {
      await this.delivery.settle();
      await this.bring(ask);
    };
    const sent = scanTask(post).catch((failure) => {
      if (failure instanceof Error && window.newApp) {
        this.lines.misses ||= 1;
        this.lookLater();
      }
      throw failure;
    });
    this.delivery.codes.holdForm();
    return sent;
  }

  /** Posts something, and shows the lines if that has changed them: the next code goes out with what it has brought. */
  private async bring(ask: () => Promise<unknown>): Promise<void> {
    if (window.newApp) this.lines.note();
    if (await this.changesLines(ask)) await this.fetchChanged();
    else this.lines.forget();
  }

  private async changesLines(ask: () => Promise<unknown>): Promise<boolean> {
    const posting = (this.posting = { hasChanged: false });
    try {
      await ask();
    } catch (failure) {
      if (failure instanceof Error) this.lines.doubt();
      else this.lines.forget();
      throw failure;
    } finally {
      this.posting = undefined;
    }
    return posting.hasChanged;
  }

  // Lines

  /** The server's script says that the lines have changed. */
  showLines(): void {
    if (this.posting) this.posting.hasChanged = true;
    else void this.fetchChanged();
  }

  /** Whoever has to do without the lines that a code has brought is told, and can ask for them again. */
  private fetchChanged(): Promise<void> {
    const { code } = this;
    const valuesNow = this.form.marksChange === 'always' ? markedValues : formValues;
    const { codes } = this.delivery;
    const lost = () => {
      codes.miss(code, () => void scanTask(() => this.fetchLines(valuesNow, { lost })), { isTaken: true });
      codes.holdForm();
    };
    return this.fetchLines(valuesNow, { lost });
  }

  /** Looks once for all that the scan page has told of while the server was busy. */
  refresh(asksPlainly = this.form.asksPlainly): void {
    if (this.isDue) return;
    this.isDue = true;
    void scanTask(async () => {
      const { ending, marksChange, renewsForm } = this.form;
      if (ending) await pause(ending);
      this.isDue = false;
      const valuesNow = asksPlainly ? formValues : marksChange ? valuesToStore : refreshValues;
      return this.fetchLines(valuesNow, { renewsForm, edited: form().opened.key });
    });
    this.delivery.codes.holdForm();
  }

  private async fetchLines(valuesNow = formValues, fetching: Fetching = {}): Promise<void> {
    // The page over the camera runs the script of a form that hands it its own document.
    if (!window.newApp) return;
    try {
      await this.look(valuesNow, fetching);
    } catch (failure) {
      console.warn(failure);
      const mayCome = this.lines.misses === 1 && failure instanceof Error;
      if (fetching.lost && !mayCome) fetching.lost();
      else this.lookLater(valuesNow, fetching);
    }
  }

  private async look(valuesNow: () => BillValues, fetching: Fetching): Promise<void> {
    if (this.delivery.hasLost) await this.delivery.findLost();
    else await this.lines.fetch(valuesNow, fetching);
  }

  /**
   * The form isn't saved before it has its lines. It looks for them once more by itself, when the user has read of the
   * failure: whoever misses lines scans them again.
   */
  private lookLater(valuesNow = formValues, fetching: Fetching = {}): void {
    const look = async () => {
      // A code that was scanned since may have brought them.
      if (!this.lines.misses) return;
      try {
        await this.look(valuesNow, fetching);
      } catch (failure) {
        if (!fetching.lost) throw failure;
        fetching.lost();
      }
    };
    const ask = orDoWithout(
      () => scanTask(look),
      t('明细没有添加成功，是否重试？'),
      () => this.lines.doWithout(),
    );
    leaveIncomplete(MISSED, ask);
    const lookAgain = () => void (isIncomplete(MISSED) && completeChange(MISSED, ask));
    if (this.lines.misses === 1) setTimeout(lookAgain, LATER);
  }

  /** Tells the server the lines as they stand here, before a page opens that works on them; whether it took them. */
  storeLines(): Promise<boolean> {
    const { page, runsAnswer } = this.form;
    const store = async () => {
      await this.delivery.settle();
      const { body } = await postRefresh(page, valuesToStore());
      if (runsAnswer) runScript(body?.callback?.scripttext);
    };
    return succeeds(store);
  }

  /** Before the camera starts; whether it may. */
  private prepare(): Promise<boolean> {
    return this.form.page === undefined ? succeeds(() => this.delivery.settle()) : this.storeLines();
  }

  /** The same for a tap, unless another one is still at work. */
  async storeFirst(): Promise<boolean> {
    return Boolean(await onceDeleted(() => this.storeLines()));
  }

  openCamera(): Promise<void> {
    return this.camera.open();
  }
}
