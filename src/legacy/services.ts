/** Services of the host and the phone, as older pages call them. */
import { callService } from '@/shell/native';
import { infoMembers } from '@/shell/start';
import { isDevelopmentApp, readsNoFiles } from './environment';
import { product } from './product';
import { addMembers, app, elementById, info, page, ui } from './surface';

type Take = (answer: unknown) => void;

declare module './surface' {
  interface OlderInfo {
    /** Takes the photo of a business card, and hands on its path on the phone. */
    photograph(fun: (path: string) => void): void;
    tophone(phone: string): void;
    sendsms(phone: string): void;
    sendemail(email: string): void;
    /** Saves a number to a new contact (1), or has the user choose the contact that gets it (2). */
    setcontacts(name: string, phone: string, saveType: number | string, ismobile?: unknown): void;
    /** Adds a number to a contact of the phone, or of its SIM card (1). */
    setperson(id: string, newphone: string, ismobile?: unknown, SIM?: number | string): void;
    /** Take over messages and calls of a number from the phone's log. */
    getSmsLog(phone: string, remark?: string): void;
    getCallLog(phone: string, remark?: string): void;
    /** The keys for the web services of the map, which come with the installation. */
    MapQQKeys: string[];
  }
  interface OlderApp {
    GetSpeechTxt(id: string, fun?: () => void): void;
    getBase64Image(img: HTMLImageElement): string;
    GetMapQQServiceKey(): string | undefined;
  }
  interface OlderPage {
    /** 1 while the photo of a business card is being taken. */
    isPhotoRecCard?: 0 | 1;
    GetDataByCard(fun?: Take): false | void;
    templatePrint(pageData: unknown): false | void;
    GetSMPrinterSerialNo(fun?: Take): false | void;
    qvScanview(top: unknown, left: unknown, width: unknown, height: unknown, fun: Take): false | void;
    QVImageView(
      top: number,
      left: number,
      width: number,
      height: number,
      imgSrc: string,
      img: HTMLImageElement,
      index: number,
      imgsrcs: string[],
    ): false | void;
    saveContactPerson(name: string, phone: string, func: Take, fail?: Take): false | void;
    savefile(
      filename: string,
      content: unknown,
      stype: unknown,
      okfun?: () => void,
      failproc?: () => void,
    ): false | void;
    deletefile(filename: string): void;
    /** Removes a folder of the phone with all that is in it. */
    clearCache(path: string): void;
    GetBiometricType(fun: Take): false | void;
    __remindOpenSave(): void;
  }
}

const ask = (action: string, args: unknown[] = [], use?: Take, fail?: Take) =>
  callService('ServiceManager', action, args, use, fail);

/** Where pages are tried out, the host is left alone. */
function askHost(...request: Parameters<typeof ask>): false | void {
  return isDevelopmentApp() ? false : ask(...request);
}

/** The wait box closes with the answer. */
function askWaiting(action: string, args: unknown[] = [], use?: Take): false | void {
  const end = (answer: unknown) => {
    ui.closeWaiting();
    use?.(answer);
  };
  if (isDevelopmentApp()) ui.closeWaiting();
  return askHost(action, args, end, (code) => end(`err:${String(code)}`));
}

const UNREADABLE = '该名片无法识别,请确认名片的清晰度和文字大小或者尝试换个角度进行拍照!';

function photograph(use: (path: string) => void): void {
  page.isPhotoRecCard = 1;
  const waiting = setTimeout(() => ui.showWaiting('正在拍照名片，请稍后...'), 1000);
  const end = (notice?: string) => {
    clearTimeout(waiting);
    clearTimeout(tooLate);
    page.isPhotoRecCard = 0;
    ui.closeWaiting();
    if (notice) ui.toast(notice);
  };
  const tooLate = setTimeout(() => end(UNREADABLE), 15000);
  ask(
    'takePhoto',
    ['1600*1200'],
    (path) => {
      end();
      // Until whoever reads the card closes it.
      ui.showWaiting('正在识别名片，请稍后...');
      use(String(path));
    },
    () => end('已放弃拍照或拍照失败，请重试...'),
  );
}

/** What speech recognition puts between the words of one sentence. */
const doubled: [found: string, kept: string][] = [
  [',。', '。'],
  [',,', ','],
  [',，', '，'],
  [',?', '?'],
  [',？', '？'],
  [',！', '！'],
  ['。', ''],
];

function GetSpeechTxt(id: string, done?: () => void): void {
  if (!window.host) return window.alert('该功能只能在手机应用中使用');
  let said = '';
  return ask('getSpeechTxt', [], (answer) => {
    said += doubled.reduce((text, [found, kept]) => text.split(found).join(kept), String(answer));
    const element = elementById(id);
    if (element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement) element.value = said;
    else if (element) element.textContent = said;
    done?.();
  });
}

function getBase64Image(img: HTMLImageElement): string {
  const canvas = document.createElement('canvas');
  canvas.width = img.naturalWidth;
  canvas.height = img.naturalHeight;
  canvas.getContext('2d')!.drawImage(img, 0, 0);
  const type = img.src.split('.').pop()!.toLowerCase();
  return canvas.toDataURL(`image/${type}`).split('base64,')[1]!;
}

/** The host's pages stand over this one and cover it whole. */
function openHostPage(name: string, extras: object): void {
  const styles = { height: '100%', mask: true, scrollIndicator: 'none' } as never;
  window.host?.webview.create(`../home/${name}.html`, name, styles, extras).show('none', 0);
}

function setcontacts(name: string, phone: string, saveType: number | string, ismobile?: unknown): void {
  if (Number(saveType) !== 1) return openHostPage('mobiletxl', { newnumber: phone, ismobile });
  const isEarly = info.IsIOS && appleSystem() < 14;
  if (isEarly) ui.toast('添加成功');
  page.saveContactPerson(
    name,
    phone,
    () => !isEarly && ui.toast('添加成功'),
    () => ui.toast('添加失败'),
  );
  return undefined;
}

const NOT_FOUND = 'not found';

function closeAfterSaving(): void {
  ui.toast('保存成功!');
  setTimeout(() => ui.close(), 300);
}

function setperson(id: string, number: string, isMobile?: unknown, sim?: number | string): void {
  ask(
    'addPhoneNumber',
    [id, number, isMobile ? '手机' : '电话', Number(sim) === 1],
    closeAfterSaving,
    (reason) => ui.toast(reason === NOT_FOUND ? '未找到该联系人' : '添加失败'),
  );
}

export const appleSystem = () => Number.parseInt((window.host?.os.version ?? '').slice(0, 2), 10);

const openLog = (name: string) => (PhoneNumber: string, Remark?: string) => {
  if (!info.IsIOS) openHostPage(name, { PhoneNumber, Remark });
};

export function installServices(): void {
  addMembers(info, {
    photograph,
    tophone: infoMembers.tophone,
    sendsms: infoMembers.sendsms,
    sendemail(email) {
      location.href = `mailto:${email}`;
    },
    setcontacts,
    setperson,
    getSmsLog: openLog('smslog'),
    getCallLog: openLog('calllog'),
    MapQQKeys: product.mapKeys,
  });
  addMembers(app, {
    GetSpeechTxt,
    getBase64Image,
    GetMapQQServiceKey: () => info.MapQQKeys[Math.floor(Math.random() * info.MapQQKeys.length)],
  });
  Object.assign(page, {
    GetDataByCard: (use) => askWaiting('GetDataByCard', [], use),
    templatePrint: (job) => askWaiting('templatePrint', [job]),
    GetSMPrinterSerialNo: (use) => askWaiting('GetSMPrinterSerialNo', [], use),
    qvScanview: (top, left, width, height, use) => askHost('qvScanview', [top, left, width, height], use),
    QVImageView(top, left, width, height, source, img, index, sources) {
      const data = readsNoFiles() ? '' : getBase64Image(img);
      return askHost('QVImageView', [top, left, width, height, source, data, index, sources]);
    },
    saveContactPerson: (name, phone, use, fail = console.log) =>
      askHost('saveContactPerson', [name, phone], use, fail),
    savefile(name, content, type, done, fail) {
      if (isDevelopmentApp()) done?.();
      return askHost(
        'WriteFile',
        [name, content, type],
        () => done?.(),
        () => fail?.(),
      );
    },
    deletefile: (name) => ask('DelFile', [name]),
    clearCache: (path) => ask('DelFolder', [path], undefined, () => console.log('文件路径读取失败')),
    GetBiometricType: (use) => askHost('GetBiometricType', [], use),
    __remindOpenSave() {
      const key = 'info.config.toolmsgOpen';
      if (!info.IsIOS) page.savefile('info_config_toolmsgOpen.txt', info.items(key), 0);
    },
  } satisfies Partial<typeof page>);
}
