import { tell } from './screens.ts';
import { root } from './settings.ts';
import { stored } from './store.ts';
import { t } from './words.ts';

/** What the server answers to an uploaded file. */
export interface Uploaded {
  serverid: string;
  /** Below the application root, beginning "~/". */
  serverpath: string;
  filename: string;
  filesize: string;
}

/** Lets the user choose a file, or take a photo where there is a camera; rejects when there is no choice. */
export function chooseFile(accept = '', capture = ''): Promise<File> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept, capture });
  return new Promise((resolve, reject) => {
    input.addEventListener('change', () => resolve(input.files![0]));
    input.addEventListener('cancel', () => reject(new Error('cancel')));
    input.click();
  });
}

export async function upload(file: File): Promise<Uploaded> {
  const form = new FormData();
  form.append('file', file);
  const query = new URLSearchParams({
    __msgid: 'uploader',
    ...(file.type.startsWith('image/') && { dir: 'temp' }),
    isutf8: '1',
    __urlencode: '1',
    isfile: '1',
    size: String(file.size),
    fileSize: String(file.size),
    filename: encodeURIComponent(file.name),
    userid: stored('session') ?? '',
    resulttype: 'json',
  });
  const text = await send(`${root}SYSN/view/comm/uploader.ashx?${query}`, form);
  tell('');
  const uploaded = tryParse(text);
  if (uploaded?.serverid) return uploaded;
  // The names in a refusal may lack their quotes.
  tell(/message"?:"([^"]+)"/.exec(text)?.[1] ?? t('文件上传失败'));
  throw new Error('upload');
}

/** Posts a form and shows how far it is; gives an empty text when there is no answer. */
function send(address: string, form: FormData): Promise<string> {
  return new Promise((resolve) => {
    const request = new XMLHttpRequest();
    request.open('POST', address);
    request.upload.addEventListener('progress', ({ loaded, total }) => {
      tell(`${t('正在上传')} ${Math.floor((loaded / total) * 100)}%`);
    });
    request.addEventListener('loadend', () => resolve(request.responseText));
    request.send(form);
  });
}

function tryParse(text: string): Uploaded | undefined {
  try {
    return JSON.parse(text) as Uploaded;
  } catch {
    return undefined;
  }
}

/** The path of an uploaded file from the server's root on, fit for markup in either kind of quotes. */
export const pathOf = ({ serverpath }: Uploaded) =>
  new URL(serverpath.replace(/^~\//, ''), root).pathname.replace(/'/g, '%27');
