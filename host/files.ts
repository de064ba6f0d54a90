/*
 * Serves files of one folder over HTTP from memory. A request is mapped to a file, `read` takes it
 * from the disk or from `kept`, and the answer is a 304, a compressed body or a plain one. The map
 * is shared by all requests to the same folder, and entries are replaced when a file's
 * modification time changes, but not dropped.
 */
import { createHash } from 'node:crypto';
import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import path from 'node:path';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';

const types: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.woff2': 'font/woff2',
};

/**
 * Tested against the type, not the file name; images such as PNG and JPEG are compressed already.
 */
const compressible = /^text|json|svg/;

/** The build names these files after their content. */
const hashed = /(^\/host|\/(pages|rooms))\/[^/]+-[\w-]{8}\.\w+$/;

interface Served {
  modified: number;
  tag: string;
  content: Buffer;
  zipped?: Buffer;
}

export interface Folder {
  /** Answers with the file at a public path, or gives false when there is none. */
  serve(publicPath: string, request: IncomingMessage, response: ServerResponse): Promise<boolean>;
}

/** The files of a folder, each read and compressed once as long as it doesn't change. */
export function folder(root: string, prepare = (content: Buffer, _type: string) => content): Folder {
  const kept = new Map<string, Served>();

  async function read(file: string, type: string): Promise<Served | undefined> {
    const found = await stat(file).catch(() => undefined);
    if (!found?.isFile()) return undefined;
    const known = kept.get(file);
    // The file is looked up on each request, but read, prepared and compressed again only when its
    // time differs.
    if (known?.modified === found.mtimeMs) return known;
    const content = prepare(await readFile(file), type);
    const served: Served = {
      modified: found.mtimeMs,
      tag: `"${createHash('sha1').update(content).digest('base64url')}"`,
      content,
      zipped: compressible.test(type) ? await promisify(gzip)(content) : undefined,
    };
    kept.set(file, served);
    return served;
  }

  return {
    async serve(publicPath, request, response) {
      const file = path.join(root, publicPath);
      // `path.join` resolves `..`, so a path that climbs out no longer starts with the root.
      // `root` must therefore be normalized and have no separator at its end.
      if (!file.startsWith(root + path.sep)) return false;
      const type = types[path.extname(file).toLowerCase()] ?? 'application/octet-stream';
      const served = await read(file, type);
      if (!served) return false;

      response.setHeader('ETag', served.tag);
      response.setHeader(
        'Cache-Control',
        hashed.test(publicPath) ? 'public, max-age=31536000, immutable' : 'no-cache',
      );
      if (request.headers['if-none-match'] === served.tag) {
        response.writeHead(304).end();
        return true;
      }
      const zipped = /\bgzip\b/.test(request.headers['accept-encoding'] ?? '') && served.zipped;
      // Sent with the plain body too, so that caches keep the two forms apart.
      if (served.zipped) response.setHeader('Vary', 'Accept-Encoding');
      if (zipped) response.setHeader('Content-Encoding', 'gzip');
      response.writeHead(200, { 'Content-Type': type, 'Content-Length': (zipped || served.content).length });
      // A HEAD request gets the length of the body without the body.
      response.end(request.method === 'HEAD' ? undefined : zipped || served.content);
      return true;
    },
  };
}
