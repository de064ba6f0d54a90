/** Adds invoices to the folder. The host uploads their pictures, in which the server reads what they say. */
import { isEmpty } from '@/document/values';
import { isBusy, type ReplyStep, runCommand } from '@/frame/commands';
import { noDocumentCame, opensPage } from '@/frame/reply-steps';
import { pageCommand } from '@/list/page-command';
import { addressValue, applicationRoot } from '@/shell/addresses';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import { callService, store } from '@/shell/native';
import type { FieldOption } from '@/shell/page-document';
import { type Capture, captureKey, captures } from './capture-kinds';
import type { InvoiceFolder } from './invoice-folder';

const notePage = (page: string) =>
  `${applicationRoot()}SYSN/uview/finace/Pages/MobilePhone/NoteFolder/${page}`;

const pages: Record<number, string | undefined> = {
  0: 'FolderAdd.ashx',
  1: 'FolderList.ashx',
  4: 'InvoiceAdd.ashx',
};

/** Opens the page for a new folder, for all folders, or for an invoice that is entered by hand. */
export function openNotePage(folder: InvoiceFolder, entry: number): Promise<void> | void {
  const name = pages[entry];
  if (!name || isBusy()) return undefined;
  const hidesMenu: ReplyStep = () => {
    if (entry === 4) store(captureKey, captures.byHand);
    folder.hideSingleBar();
  };
  return runCommand(pageCommand(folder, notePage(name)), [noDocumentCame, hidesMenu, opensPage]);
}

export function takePicture(folder: InvoiceFolder, capture: Capture): void {
  const permission = {
    title: t('相机权限说明'),
    msg: t('便于您使用该功能拍照，用于识别票据信息录入'),
  };
  // The host uploads the picture.
  const type = 1;
  const [action, request] =
    capture === 0
      ? (['selectCamera', [{ type }, permission]] as const)
      : (['selectPhoto', [{ type, picNum: 1 }]] as const);
  callService<{ html?: string } | null>(
    'ServiceManager',
    action,
    request.map((part) => JSON.stringify(part)),
    (answer) => takeUpload(folder, capture, answer?.html),
  );
}

/** Asks what is on the picture, if it has arrived. */
function takeUpload(folder: InvoiceFolder, capture: Capture, record?: string): void {
  const id = parseJson<{ serverid?: string | number }>(record)?.serverid;
  if (id === undefined || isEmpty(id)) return ui.toast(t('图片上传失败，请重试'));
  Object.assign(folder, { optionImgId: id, fromType: capture, showOptions: true });
}

/** Has the server read the picture as an invoice of a kind, and opens the form with what it has found. */
export function readInvoice(folder: InvoiceFolder, { v }: FieldOption): Promise<void> | void {
  if (isBusy()) return undefined;
  folder.showOptions = false;
  const query = `imageid=${addressValue(folder.optionImgId)}&ticketid=${addressValue(v)}`;
  const asksAgain: ReplyStep = ({ answer, document }) => {
    const hasCome = typeof answer === 'object';
    const isRefused = document.scripttext?.includes('ui.toast(');
    // The picture is there: it can be read as another kind, or once more.
    if (!hasCome || isRefused) folder.showOptions = true;
    if (isRefused) folder.isShowDiaog = true;
    else if (hasCome) {
      store(captureKey, captures.byPicture[folder.fromType === 1 ? 1 : 0]);
      folder.hideSingleBar();
    }
  };
  const command = pageCommand(folder, `${notePage('InvoiceAdd.ashx')}?${query}`);
  return runCommand(command, [asksAgain, noDocumentCame, opensPage]);
}
