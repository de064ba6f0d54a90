/**
 * Sends a file to the server. The services for uploads are as old as the server: they read their parameters from the
 * address, where the file's name is coded twice, and know nothing of the shell's headers.
 */
import { storedHostUrl, changePath } from '@/shell/addresses';
import { tryLiteral } from '@/shell/literals';
import { log, withoutSecrets } from '@/shell/log';
import { parseJson } from '@/shell/json';
import { stored } from '@/shell/native';
import type { DocumentHeader } from '@/shell/page-document';
import { currentWindow, windowDocument } from '@/shell/surface';
import type { FileControl, Uploaded } from './file-control';
import type { Upload } from './uploads';

interface Outcome {
  /** What the server has stored. */
  uploaded?: Uploaded;
  /** What it says against the file. */
  message?: string;
  /** The file hasn't arrived, or nobody knows: another try may help. */
  hasFailed?: boolean;
}

export async function sendFile(field: FileControl, upload: Upload): Promise<Outcome> {
  window.__currwin = currentWindow();
  const { file } = upload;
  const address = addressFor(field, file);
  const shown = withoutSecrets(address);
  app.loadingAnim(1);
  log(`上传接口：${shown}`, `-文件名：${file.name}；文件大小：${file.size}`, '-参数：同请求url拼接参数');
  const { text, isGood } = await post(address, upload, !field.isUserFileId);
  app.loadingAnim(0);
  log(`响应接口：${shown}`, `响应结果：${withoutSecrets(text)}`);
  return read(text, isGood, field.isUserFileId);
}

function post(address: string, upload: Upload, isPlain: boolean): Promise<{ text: string; isGood: boolean }> {
  const body = new FormData();
  body.append('file', upload.file);
  return new Promise((resolve) => {
    const request = new XMLHttpRequest();
    request.open('POST', address);
    // The older service takes no other header: it finds the boundary itself.
    if (isPlain) request.setRequestHeader('Content-Type', 'multipart/form-data');
    request.upload.addEventListener('progress', ({ loaded, total }) => {
      upload.sent = total ? loaded / total : 0;
    });
    request.addEventListener('loadend', () => {
      resolve({ text: request.responseText, isGood: request.status < 400 });
    });
    upload.stop = () => request.abort();
    request.send(body);
  });
}

interface Answer {
  filename?: string;
  /** From the service for ids. */
  serverid?: string | number;
  serverpath?: string;
  filesize?: string;
  /** From the service for paths. */
  filepath?: string;
  size?: string | number;
  message?: string;
  header?: DocumentHeader;
}

function read(text: string, isGood: boolean, isOfId: boolean): Outcome {
  const answer = parseJson<Answer>(text);
  if (!answer) {
    const message = messageIn(text);
    return { message, hasFailed: !isGood || !message };
  }
  const { filename, filepath, serverpath, serverid, filesize, size, message, header } = answer;
  const path = isOfId ? serverpath : filepath;
  const id = isOfId ? serverid : filepath;
  if (filename && path && id)
    return { uploaded: { id: String(id), filename, filepath: path, size: isOfId ? filesize : size } };
  if (Number(header?.status) === 2) app.loginOut(header?.message ?? '');
  return { message: message ?? header?.message, hasFailed: !message };
}

/** What the server says in words: a text, a page, or a record whose names it hasn't quoted. */
function messageIn(text: string): string {
  const isRecord = /[{}]/.test(text) && text.includes('message:') && !text.includes('"message"');
  const message = isRecord ? (tryLiteral<{ message?: string }>(text)?.message ?? '') : text;
  const { body } = new DOMParser().parseFromString(message.replace(/></g, '> <'), 'text/html');
  body.querySelectorAll('script, style').forEach((element) => element.remove());
  return body.textContent.trim();
}

/** The address carries the session of the page, or of a log-in since. */
function sessionOf({ session }: DocumentHeader): string {
  const now = stored('session');
  return (now === window.__session && session) || (now ?? '');
}

function addressFor({ isUserFileId, datas }: FileControl, file: File): string {
  const host = storedHostUrl();
  const base = isUserFileId ? changePath(host, (path) => path.replace('/sysa', '')) : host;
  if (datas.url) return `${base}/${datas.url}&resulttype=json`;
  const header = windowDocument()?.header ?? {};
  // Some names keep these as they are, and would end there or lose them.
  const name = fileNameCoding(file.name).replace(/[&#+]/g, (sign) =>
    encodeURIComponent(encodeURIComponent(sign)),
  );
  const size = file.size;
  if (isUserFileId) {
    const folder = file.type.includes('image') ? '&dir=temp' : '';
    return (
      `${base}/SYSN/view/comm/uploader.ashx?__msgid=uploader${folder}&isutf8=1&__urlencode=1&isfile=1` +
      `&size=${size}&fileSize=${size}&filename=${name}&userid=${sessionOf(header)}&resulttype=json`
    );
  }
  const session = sessionOf(header.version === 'net' ? header : {});
  return (
    `${base}/mobilephone/upload.asp?__urlencode=1&isDocument=1&ispic=1&isutf8=1&fileSize=${size}` +
    `&filename=${name}&host=${encodeURI(host)}&billfilefield=1&userid=${session}&dbname=&resulttype=json`
  );
}

/** The file's name as the server decodes it: coded twice, by one set of rules on iOS and by another elsewhere. */
export function fileNameCoding(name: string): string {
  const code = info.IsIOS() || name.includes('%') ? uriCoding : formCoding;
  const read = code === formCoding && !/[\u4e00-\u9fa5]/.test(name) ? readAsUtf8(name) : name;
  return code(code(read));
}

// Half a character, as in a name that was cut off, is none that can be coded.
const uriCoding = (text: string) => encodeURI(new TextDecoder().decode(new TextEncoder().encode(text)));
const formCoding = (text: string) => new URLSearchParams({ '': text }).toString().slice(1);

/** Some phones give the bytes of a name as characters of their own. Any other name stays as it is. */
function readAsUtf8(name: string): string {
  const bytes = Uint8Array.from(name, (sign) => sign.charCodeAt(0));
  try {
    return /^[\0-\xff]*$/.test(name) ? new TextDecoder('utf-8', { fatal: true }).decode(bytes) : name;
  } catch {
    return name;
  }
}
