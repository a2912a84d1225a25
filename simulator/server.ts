import { readFile } from 'node:fs/promises';
import { type IncomingMessage, type ServerResponse, createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join, resolve, sep } from 'node:path';
import { gzipSync } from 'node:zlib';
import { HOUSE_PORT } from '../src/settings';
import { handleHttp } from './http';
import { CLOUD_USER, type Simulator } from './index';

export const ENTRY_PATH = '/pelquincenter/';

const TYPES: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=UTF-8',
  '.js': 'text/javascript; charset=UTF-8',
  '.css': 'text/css; charset=UTF-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.gif': 'image/gif',
  '.jpg': 'image/jpeg',
  '.woff2': 'font/woff2',
};

const COMPRESSIBLE = new Set(['.html', '.js', '.css', '.json', '.svg']);
const HASHED = /-[\w-]{8}\.\w+$/;

interface ServedFile {
  headers: Record<string, string>;
  body: Buffer;
}

/**
 * The app asks the cloud to drop cached names at a separate port, which another program may use on this machine.
 * This script sends such requests to the app's own port instead.
 */
const ONE_PORT = `<script>
  {
    const send = fetch;
    const cloud = 'http://' + location.hostname + ':${HOUSE_PORT}/';
    fetch = (address, options) => send(address.replace(cloud, '/'), options);
  }
</script>`;

/** Adapts the app's entry page to the simulator: the sample user gets all privileges. */
function forSimulator(html: Buffer): Buffer {
  const setting = 'name="privileged-users" content="';
  const page = html.toString().replace(setting, setting + CLOUD_USER.code);
  return Buffer.from(page.replace('</head>', `${ONE_PORT}</head>`));
}

/** Compressed files of the app, kept because compressing them takes longer than many tests. */
const zipped = new Map<string, Buffer>();

/** Resolves to the file of the built app at this path; undefined when there is none. */
async function appFile(root: string, path: string): Promise<ServedFile | undefined> {
  const name = decodeURIComponent(path.slice(ENTRY_PATH.length)) || 'index.html';
  const file = resolve(join(root, name));
  if (!file.startsWith(resolve(root) + sep)) return undefined;
  const found = await readFile(file).catch(() => undefined);
  if (!found) return undefined;
  const body = name === 'index.html' ? forSimulator(found) : found;
  const extension = extname(file);
  const headers: Record<string, string> = {
    'content-type': TYPES[extension] ?? 'application/octet-stream',
    'cache-control': HASHED.test(file) ? 'max-age=31536000, immutable' : 'no-store',
  };
  if (!COMPRESSIBLE.has(extension)) return { headers, body };
  const key = `${file} ${body.length}`;
  const small = zipped.get(key) ?? gzipSync(body);
  zipped.set(key, small);
  return { headers: { ...headers, 'content-encoding': 'gzip' }, body: small };
}

async function readBody(request: IncomingMessage): Promise<string> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks).toString();
}

/**
 * Serves the built app under its entry path and the simulator behind it; port 0 takes a free one. A browser
 * that uses this server as its proxy also reaches the devices of the local network.
 */
export async function startServer(options: {
  root: string;
  simulator: Simulator;
  port?: number;
  host?: string;
}): Promise<{ port: number; close(): Promise<void> }> {
  const { root, simulator, port = 0, host = '127.0.0.1' } = options;

  async function serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    // A browser that uses this server as its proxy requests whole addresses instead of paths.
    const address = new URL(request.url ?? '/', `http://${request.headers.host ?? host}`);
    const { pathname, search } = address;
    if (pathname === '/' || pathname === ENTRY_PATH.slice(0, -1)) {
      response.writeHead(302, { location: ENTRY_PATH + search, 'cache-control': 'no-store' }).end();
      return;
    }
    if (pathname.startsWith(ENTRY_PATH)) {
      const file = await appFile(root, pathname);
      if (file) response.writeHead(200, file.headers).end(file.body);
      else response.writeHead(404).end();
      return;
    }
    const answer = await handleHttp(simulator, {
      method: request.method ?? 'GET',
      url: address.href,
      headers: request.headers,
      body: await readBody(request),
    });
    if (answer) response.writeHead(answer.status, answer.headers).end(answer.body);
    else response.writeHead(404).end();
  }

  const server = createServer((request, response) => {
    serve(request, response).catch((error: unknown) => {
      console.error(error);
      if (!response.headersSent) response.writeHead(500);
      response.end();
    });
  });
  await new Promise<void>((done, failed) => {
    server.once('error', failed);
    server.listen(port, host, done);
  });
  return {
    port: (server.address() as AddressInfo).port,
    close: () =>
      new Promise((done) => {
        server.close(() => done());
        server.closeAllConnections();
      }),
  };
}
