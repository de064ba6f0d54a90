import ChoiceSheet from '../components/ChoiceSheet.vue';
import FilePreview from '../components/FilePreview.vue';
import InputSheet from '../components/InputSheet.vue';
import PictureViewer from '../components/PictureViewer.vue';
import { logOut } from '../life.ts';
import type { Page } from '../page.ts';
import { businessCard, calls, contacts, messages, places } from '../phone-book.ts';
import { ask, log, tell } from '../screens.ts';
import { chooseFile, pathOf, upload } from '../uploads.ts';
import { withWatermark } from '../watermark.ts';
import { openClientPage } from '../web-views.ts';
import { t } from '../words.ts';
import { explainPermission } from './barcode.ts';
import { colourStatusBar } from './navigator.ts';
import { plugIn } from './service.ts';

export const serviceManager = plugIn('ServiceManager', {
  logOut: (_page, message: string | null) => logOut(message ?? ''),
  writeLogInfo: (_page, text: string) => log(text),
  refreshUI: () => log('刷新原生界面'),
  loadingAnim(page, shown: number) {
    page.busy = Boolean(shown);
  },
  changeStatusBar: colourStatusBar,

  QVImageView(_page, ...[, , , , first, , index, pictures]: PictureRequest) {
    const list = pictures?.length ? pictures : [first];
    ask(PictureViewer, { pictures: list, start: Math.min(index, list.length - 1) }).catch(() => {});
  },
  previewFile(_page, address: string, title: string) {
    ask(FilePreview, { address, title }).catch(() => {});
  },
  /** Ends what goes on behind the app, of which there is nothing here. */
  Close() {},
  openWebVC: (_page, address: string) => void window.open(address, '_blank', 'noopener'),
  openNewWebVC: (_page, path: string) => openClientPage(path),
  share: (_page, request: string) => share(JSON.parse(request)),
  routing(_page, request: string) {
    const { address } = JSON.parse(request) as { address: string };
    tell(`手机现在会打开导航：${address}`);
  },
  templatePrint: () => tell('手机现在会打印这份单据'),

  GetDataByCard(_page, permission: string) {
    explainPermission(permission);
    const card = {
      title: businessCard.name[0],
      detail: businessCard.organization[0],
      value: JSON.stringify(businessCard),
    };
    return ask(ChoiceSheet, { title: t('拍摄名片'), options: [card] });
  },
  selectPic: () => ask(InputSheet, { title: '从相册识别条码', placeholder: '图片中的条码' }),
  getSpeechTxt: dictate,
  customerAddress: (_page, title: string) =>
    ask(ChoiceSheet, {
      title: title || '选择地址',
      options: places.map((place) => ({ title: place.address, value: JSON.stringify(place) })),
    }),
  GotoChoseContacts: () =>
    ask(ChoiceSheet, {
      title: '选择联系人',
      options: contacts.map((contact) => ({
        title: contact.userName,
        detail: contact.phoneNumber,
        value: JSON.stringify(contact),
      })),
    }),
  saveContactPerson(_page, userName: string, phoneNumber: string) {
    contacts.push({ userName, phoneNumber });
  },
  addPhoneNumber(_page, name: string, number: string) {
    const found = contacts.find(({ userName }) => userName === name);
    if (!found) throw new Error('not found');
    contacts.push({ userName: name, phoneNumber: number });
  },
  callLog: (_page, { phoneNumber }: { phoneNumber: string }) => ({ dataList: calls(phoneNumber) }),
  smsLog: (_page, { phoneNumber }: { phoneNumber: string }) => ({ dataList: messages(phoneNumber) }),

  selectPhoto: (_page, rule: string) => takePicture(rule),
  selectCamera(_page, rule: string, permission?: string) {
    explainPermission(permission);
    return takePicture(rule, 'environment');
  },

  takePhoto: async () => URL.createObjectURL(await chooseFile('image/*', 'environment')),

  showEditorBar(page, id: number) {
    page.editor = { id, format: {} };
  },
  hideEditorBar(page, id: number) {
    // The tap that has taken the focus ends first: what it is on must not move away.
    setTimeout(() => page.editor?.id === id && (page.editor = null), 300);
  },
  getFormat(page, format: Record<string, unknown>) {
    if (page.editor) page.editor = { ...page.editor, format };
  },
  dealEditorEvent: insertIntoEditor,

  customBack: (_page, { name }: { name: string }) => tell(`已选择“${name}”，手机现在会回到外勤页面`),
  personBack: () => tell('手机现在会带着所选内容回到原来的页面'),
});

type PictureRequest = [
  top: number,
  left: number,
  width: number,
  height: number,
  first: string,
  markup: string,
  index: number,
  pictures?: string[],
];

function dictate(): Promise<string> {
  return ask(InputSheet, { title: '语音输入', placeholder: '请输入要说的话', type: 'textarea' });
}

async function share({ url, shareTitle }: { url: string; shareTitle?: string }): Promise<void> {
  if (typeof navigator.share === 'function') return navigator.share({ url, title: shareTitle });
  await navigator.clipboard.writeText(url);
  tell('链接已复制，可以粘贴给对方');
}

interface CameraRule {
  isWatermarkCamera?: boolean;
  userName?: string;
  type?: number;
}

/** The answer is the upload record when the page wants the picture's id, and its markup otherwise. */
async function takePicture(request: string, capture?: string) {
  const rule = request.startsWith('{') ? (JSON.parse(request) as CameraRule) : {};
  const chosen = await chooseFile('image/*', capture);
  const picture = await upload(
    rule.isWatermarkCamera ? await withWatermark(chosen, rule.userName ?? '') : chosen,
  );
  return rule.type === 1
    ? { type: 'imgId', html: JSON.stringify(picture) }
    : { type: 'img', html: `<IMG border=0 src='${pathOf(picture)}'>`, fileId: picture.serverid };
}

async function insertIntoEditor(page: Page, id: number, kind: string): Promise<void> {
  page.call('insertHTML', await insertion(kind), id, true);
}

/** Paths in an insertion lack their first slash: the page puts the server's address before them. */
async function insertion(kind: string) {
  if (kind === 'voice') return { type: 'text', html: asMarkup(await dictate()) };
  const picture = kind !== 'files';
  const file = await upload(
    await chooseFile(picture ? 'image/*' : '', kind === 'camara' ? 'environment' : ''),
  );
  const path = pathOf(file).slice(1);
  return picture
    ? { type: 'img', html: `<img src="${path}">` }
    : { type: 'file', html: `<a href="${path}">${asMarkup(file.filename)}</a>` };
}

function asMarkup(text: string): string {
  return Object.assign(document.createElement('p'), { textContent: text }).innerHTML;
}
