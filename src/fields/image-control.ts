/**
 * The picture field. The host takes or chooses a picture, uploads it and answers with the stored one. Some fields only
 * take photos of the place where the user is.
 */
import { onceSaved } from '@/document/saved';
import { isSet } from '@/document/values';
import { addressValue, changePath, serverOrigin, storedHostUrl } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import { callService, stored } from '@/shell/native';
import type { Field, FieldOption, ShownFile, StoredFile } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { field } from './field';
import { FilesControl } from './files-control';
import { formHeader } from './form';
import ImageFile from './ImageFile.vue';
import { findLater } from './present-fields';
import { pathBelowRoot, withSession } from './stored-files';

/** These fields post the ids of their pictures; all others post markup. */
const fieldsOfIds = ['QualityAcceptancePics', 'CheckAcceptancePics'];

/** A stored picture, as the host hands it over. */
interface Picture {
  /** With "imgId", `html` is the server's answer to the upload as JSON text. */
  type?: string;
  html?: string;
  fileId?: string;
  field?: string;
}

type Source = 'selectPhoto' | 'selectCamera';

const isOnSite = ({ dbname = '', title }: Field) =>
  ['RectificationPics', 'Img'].includes(dbname) || title === t('现场照片') || title === t('现场图片');

/** The ERP server without the folder of its older pages. */
const serverRoot = () => changePath(storedHostUrl(), (path) => path.replace('sysa', ''));

const isOfEquipment = () => isSet(formHeader().ismes);

const pictureIn = (markup: string) =>
  new DOMParser().parseFromString(markup, 'text/html').querySelector('img')?.getAttribute('src');

export class ImageControl extends FilesControl {
  readonly onSitePhotography = isOnSite(this.datas);
  /** The sheet with the sources of pictures is open. */
  showBtns = false;

  private get postsIds(): boolean {
    return fieldsOfIds.includes(this.datas.dbname ?? '');
  }

  protected entryOf({ filepath, dbhwnd }: StoredFile): ShownFile {
    const path = pathBelowRoot(filepath);
    const html = `<IMG border=0 src='${path}'>`;
    const base = isOfEquipment() ? (stored('mesb') ?? '') : serverRoot();
    const id = this.postsIds ? dbhwnd : html;
    return { ...(id && { id: String(id) }), type: 'img', html, src: withSession(base + path) };
  }

  get sources(): FieldOption[] {
    return [
      { n: t('拍照'), v: 'selectCamera' satisfies Source },
      { n: t('从相册选择'), v: 'selectPhoto' satisfies Source },
    ];
  }

  uploadImg(source: Source = 'selectPhoto'): void {
    const { onSitePhotography, datas } = this;
    const rule = {
      isWatermarkCamera: onSitePhotography,
      userName: (onSitePhotography && datas.htmlattrs) || '',
      type: this.postsIds ? 1 : 0,
    };
    const find = findLater(this, 'undrawn');
    const request = isOfEquipment() ? 'ismes' : JSON.stringify(rule);
    callService<Picture>('ServiceManager', source, [request], (picture) => find()?.take(picture));
  }

  take(picture: Picture): void {
    const entry = this.entryOfNew(picture);
    if (!entry) return;
    this.add(entry);
    this.showBtns = false;
  }

  private entryOfNew(picture: Picture): ShownFile | undefined {
    const { type, html = '', fileId } = picture;
    if (type === 'imgId') {
      const { serverid, serverpath } = parseJson<{ serverid?: string; serverpath?: string }>(html) ?? {};
      if (!serverid || !serverpath) return undefined;
      const src = withSession(serverRoot() + pathBelowRoot(serverpath));
      return { ...picture, src, id: String((isOfEquipment() && fileId) || serverid) };
    }
    const path = pictureIn(html);
    if (!path) return undefined;
    const address = isOfEquipment() ? `${stored('mesb') ?? ''}/files/${path}` : serverOrigin() + path;
    return { ...picture, src: withSession(address), id: (isOfEquipment() && fileId) || html };
  }

  previewImg(address = ''): void {
    const picture = withSession(address);
    callService('ServiceManager', 'QVImageView', [0, 0, 0, 0, picture, '', 0, [picture]]);
  }

  /** A picture that came with the field stays on the equipment server until the form is saved without it. */
  delFile(picture: ShownFile, position: number): void {
    if (isOfEquipment()) {
      if (picture.isStored) onceSaved(() => deleteOnServer(picture));
      else deleteOnServer(picture).catch(() => {});
    }
    this.list.splice(position, 1);
    this.writeValue();
  }
}

async function deleteOnServer({ field, src = '' }: ShownFile): Promise<void> {
  const id = field || src.split('?')[0]!.split('/').slice(-2).join('-');
  const { model, action } = windowDocument()?.body ?? {};
  const address = `${serverRoot()}extrasys/mesb/file/delete?id=${addressValue(id)}`;
  const answer = await postWithoutAsking<{ code?: number; message?: string }>(
    address,
    window.getParams({}, model, action),
    { unguarded: true },
  );
  if (Number(answer?.code) === 200) ui.toast(answer.message);
}

export default field(ImageControl, ImageFile);
