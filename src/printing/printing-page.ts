/** The page on which a bill is printed on a printer of the company, or handed on as a file. */
import { holdTaps, isBusy } from '@/frame/commands';
import { t } from '@/shell/language';
import { latest } from '@/shell/latest';
import { currentWindow, type WindowExtras } from '@/shell/surface';
import {
  askPreview,
  askPrinters,
  type PrintedFile,
  type Printer,
  type Reply,
  type Seal,
  serverAddress,
  type Template,
} from './print-service';
import { sealGroups, sealParameters } from './seal-settings';

/** What the user can choose, and what is chosen; a text in place of the options says why there are none. */
export interface Choice<Options> {
  value: string;
  text: string;
  options?: Options;
}

/** What the host hands to another app. */
interface SharedFile {
  url: string;
  filesize: string | number;
  shareType: 'link';
  /** The file's path as the server gave it. */
  pdfurl?: string;
  shareTitle?: string;
}

type PrintingExtras = WindowExtras & { title?: string; shareTitle?: string };

/** Requests that can be made again when they fail. */
type Loading = 'getTypes' | 'getSealTypes' | 'getPdfurl';

/** The server has made no file, and the user knows why. */
class NoFile extends Error {}

const NOTHING_TO_SHARE = '暂无分享文件，请前往PC端设置打印模板';

/** Has an answer read; what can't be read is shown. */
const reading =
  <Answer>(read: (answer: Answer) => void) =>
  (answer: Answer): void => {
    try {
      read(answer);
    } catch (error) {
      window.alert(`${t('错误信息：')}${String(error)}`);
      throw error;
    }
  };

/** Of several previews only the last one asked for counts: what is seen is what is printed. */
const askFile = latest();

export class PrintingPage {
  /** The kind of the bill, its id, and what else its address says. */
  sort = '';
  ord = '';
  DataType = '';
  ModeType = '';
  shareTitle = '';
  topbar = { topbarTitle: t('远程打印'), tools: [] };
  printObj: Choice<Template[]> = { value: '', text: '', options: [] };
  sealObj: Choice<Seal[] | string> = { value: '', text: '' };
  redioGroupArr = sealGroups(['1']);
  /** Of the seal, as it was last confirmed. */
  password = '';
  /** What is wrong with the password. */
  msg = '';
  showSetInfo = false;
  layerData: { options: Printer[]; isRadio?: boolean } = { options: [] };
  showSpLayer = false;
  shareObject: Partial<SharedFile> = {};
  /** The address of the picture of the file. */
  preview = '';
  /** The template of the file. Another one may have been chosen since, of which there is no file. */
  shownTemplate?: string;
  /** The server has once sealed a file, so it knows the password. */
  hasSealed = false;
  /** What is typed into the password's field. */
  typedPassword = '';
  loading: Loading[] = [];
  failed: Loading[] = [];

  get hasTemplates(): boolean {
    return Boolean(this.printObj.options?.length);
  }

  /** What is shown may not be what is wanted. */
  get isWaiting(): boolean {
    return this.loading.some((name) => name !== 'getSealTypes');
  }

  /** What is seen is what was chosen, and can go out. */
  get isCurrent(): boolean {
    return this.shownTemplate === this.printObj.value;
  }

  pageReady(): void {
    const { title = '', shareTitle = '', url } = currentWindow() as PrintingExtras;
    this.topbar.topbarTitle = title;
    this.shareTitle = shareTitle;
    const [, query] = /\?+(.*)/s.exec(window.getvirurl(url)) ?? [];
    const parameters = new URLSearchParams(query);
    const parameter = (name: string) => parameters.get(name) ?? '';
    this.sort = parameter('sort') || parameter('Sort');
    this.ord = parameter('ord');
    this.DataType = parameter('DataType');
    this.ModeType = parameter('ModeType');
    void this.getTypes();
    void this.getSealTypes();
  }

  /** Does what the user can have done again. */
  private async load(name: Loading, work: () => Promise<void>): Promise<void> {
    this.failed = this.failed.filter((one) => one !== name);
    this.loading.push(name);
    try {
      await work();
    } catch {
      // The user has been told.
      if (!this.failed.includes(name)) this.failed.push(name);
    }
    this.loading.splice(this.loading.indexOf(name), 1);
  }

  /** Asks again for what has failed; after a wrong password, the user gives another one first. */
  retry(): void {
    const needsPassword = this.msg && this.redioGroupArr[0].value.length;
    if (needsPassword) this.showSetInfo = true;
    else this.failed.forEach((name) => void this[name]());
  }

  getTypes(): Promise<void> {
    return this.load('getTypes', async () => {
      const reply = await askPreview<Template[]>({ sort: this.sort, __msgid: 'gettemplatelist' });
      reading(({ data }: Reply<Template[]>) => {
        if (!Array.isArray(data) || !data.length) {
          ui.toast(t(NOTHING_TO_SHARE));
          return;
        }
        const [{ Id, Title }] = data as [Template];
        this.printObj = { value: String(Id), text: Title, options: data };
        void this.getPdfurl();
      })(reply);
    });
  }

  getSealTypes(): Promise<void> {
    return this.load('getSealTypes', async () => {
      const { data } = await askPreview<Seal[] | string>({ sort: this.sort, __msgid: 'getsignlist' });
      this.sealObj.options = data ?? undefined;
    });
  }

  async getPdfurl(): Promise<void> {
    const { sort, ord, DataType, ModeType, printObj, sealObj, redioGroupArr, password } = this;
    const template = printObj.value;
    const seal = sealParameters(sealObj.value, redioGroupArr, password);
    this.msg = '';
    const reply = askPreview<PrintedFile | string>({
      sort,
      ord,
      templateid: template,
      __msgid: 'getpdfurl',
      getimg: '1',
      ...seal,
      ...(DataType && { DataType, ModeType }),
    });
    const show = (file: PrintedFile | string) => {
      this.showFile(file);
      this.shownTemplate = template;
      this.hasSealed ||= 'password' in seal;
    };
    let refusal: string | undefined;
    await this.load('getPdfurl', async () => {
      try {
        await askFile(reply.then(fileOf), reading(show));
      } catch (failure) {
        if (failure instanceof NoFile) refusal = failure.message;
        throw failure;
      }
    });
    if (refusal !== undefined) this.explain(refusal);
  }

  private showFile(file: PrintedFile | string): void {
    const {
      pdfurl,
      url,
      jpegurl,
      filesize = '',
    }: PrintedFile = typeof file === 'string' ? { jpegurl: file } : file;
    const path = pdfurl || url;
    this.shareObject = path ? { url: serverAddress(path), filesize, shareType: 'link', pdfurl: path } : {};
    this.preview = jpegurl ? serverAddress(jpegurl) : '';
    this.showSetInfo = false;
  }

  private explain(message: string): void {
    if (message !== 'Wrong Password') {
      ui.toast(message || t('没有找到您的模板文件，请上传模板文件后重试！'));
      return;
    }
    this.msg = t('密码不正确');
    if (!this.hasSealed) this.password = '';
    if (this.showSetInfo) return;
    // The place for it is out of sight: the user has cancelled meanwhile, or chosen another template.
    ui.toast(this.msg);
    this.closeCondition();
  }

  selectSeal(): void {
    this.msg = '';
    this.showSetInfo = true;
  }

  /** A seal whose password was never given isn't used; otherwise all stays as it was chosen. */
  closeCondition(): void {
    this.showSetInfo = false;
    if (this.hasSealed || this.password) return;
    Object.assign(this.sealObj, { value: '', text: '' });
    this.msg = '';
    if (this.isCurrent) this.failed = this.failed.filter((name) => name !== 'getPdfurl');
  }

  async sealConfirm(): Promise<void> {
    if (!this.redioGroupArr[0].value.length) return ui.toast(t('请选择印章方式'));
    this.password = this.typedPassword;
    if (!this.password) return ui.toast(t('请输入印章使用密码'));
    return this.getPdfurl();
  }

  /** The button at the foot: prints, or shares on a page that was opened for that. */
  async topBarClick(): Promise<void> {
    if (!this.shareObject.pdfurl) return ui.toast(t(NOTHING_TO_SHARE));
    if (!this.isCurrent) return undefined;
    if (this.topbar.topbarTitle === t('分享')) return this.shareToApp();
    return this.getprinterlist();
  }

  getprinterlist(): Promise<void> {
    return this.command({ t: 'getprinterlist' }, {}, ({ list, message }) => {
      if (!list) ui.toast(message || t('连接远程打印服务端失败!'));
      else if (!list.length) ui.toast(t('远程打印机未配置，请您先安装客户端配置打印机'));
      else {
        this.layerData = { options: list, isRadio: true };
        this.showSpLayer = true;
      }
    });
  }

  confirmSp({ selectId: [printer] }: { selectId: Printer['printerid'][] }): Promise<void> {
    const job = { printerid: String(printer), pdfurl: this.shareObject.pdfurl ?? '' };
    return this.command({ t: 'print', ...job }, job, ({ message }) => {
      if (message) ui.toast(message);
      if (message === t('发送成功')) this.showSpLayer = false;
    });
  }

  /** Asks the printers' service, which takes nothing else meanwhile: a slow one prints only once. */
  private async command(
    query: Record<string, string>,
    values: Record<string, string>,
    read: (reply: Reply) => void,
  ): Promise<void> {
    if (isBusy()) return;
    try {
      await holdTaps(async () => reading(read)(await askPrinters(query, values)));
    } catch {
      // The user has been told.
    }
  }

  shareToApp(): void {
    const { pdfurl } = this.shareObject;
    if (!pdfurl) return ui.toast(t(NOTHING_TO_SHARE));
    if (!this.isCurrent) return;
    this.shareObject.shareTitle = this.shareTitle ? this.fileName(pdfurl) : pdfurl;
    app.Share(JSON.stringify(this.shareObject));
  }

  /** What the bill is called, the day, and the kind of the file. */
  private fileName(path: string): string {
    const name = this.shareTitle.replace(t('详情'), t('单'));
    const today = new Date();
    const day = [today.getFullYear(), today.getMonth() + 1, today.getDate()];
    const [kind = ''] = /\.[^.]*$/.exec(path) ?? [];
    return name + day.map((part) => String(part).padStart(2, '0')).join('') + kind;
  }
}

function fileOf({ data, message }: Reply<PrintedFile | string>): PrintedFile | string {
  if (data) return data;
  throw new NoFile(message ?? '');
}
