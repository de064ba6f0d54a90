import { type CompanyFile, type Files, pathOf, sizeOf } from '../company/files.ts';

/** The two services for uploads: one answers with the number of the file, the other with its path. */
const services: Record<string, (file: CompanyFile) => object> = {
  'sysn/view/comm/uploader.ashx': (file) => ({
    error: false,
    chunkCount: 1,
    chunkIndex: 0,
    foldername: '',
    serverid: String(file.id),
    serverpath: `~/${pathOf(file)}`,
    filename: file.name,
    filesize: sizeOf(file),
  }),
  'sysa/mobilephone/upload.asp': (file) => ({
    filename: file.name,
    filepath: `/${pathOf(file)}`,
    size: sizeOf(file),
  }),
};

export const takesUploads = (path: string) => path.toLowerCase() in services;

/** Stores an uploaded file. What it refuses, the server says as it always has: in a record that isn't quite JSON. */
export function takeUpload(files: Files, path: string, query: URLSearchParams, body: Buffer): string {
  const { type, content } = onlyPart(body);
  // The name is coded twice.
  const name = decodeURIComponent((query.get('filename') ?? '').replace(/\+/g, ' '));
  if (!content.length) return refusal('文件内容为空，请重新选择');
  if (/\.(?:exe|bat|cmd|js|html?)$/i.test(name)) return refusal('不支持上传该格式文件！');
  return JSON.stringify(services[path.toLowerCase()]!(files.add(name, type, content)));
}

const refusal = (message: string) => `{error:true, message:"${message}"}`;

/** Reads a multipart body of one part. Its first line tells the boundary, which the request's header may lack. */
function onlyPart(body: Buffer): { type: string; content: Buffer } {
  const boundary = body.subarray(0, body.indexOf('\r\n'));
  const start = body.indexOf('\r\n\r\n') + 4;
  const head = body.toString('utf8', boundary.length, start);
  const end = body.lastIndexOf(Buffer.concat([Buffer.from('\r\n'), boundary]));
  return {
    type: /^Content-Type:\s*([\w.+-]+\/[\w.+-]+)/im.exec(head)?.[1] ?? 'application/octet-stream',
    content: body.subarray(start, Math.max(start, end)),
  };
}
