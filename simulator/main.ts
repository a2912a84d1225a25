import { CLOUD_USER, Simulator } from './index';
import { ENTRY_PATH, startServer } from './server';

const host = process.env['HOST'] ?? '127.0.0.1';
const port = Number(process.env['PORT'] ?? 4200);
const simulator = new Simulator();

const server = await startServer({ root: 'dist', simulator, host, port }).catch(
  (error: NodeJS.ErrnoException) => {
    if (error.code !== 'EADDRINUSE' || process.env['PORT']) throw error;
    return startServer({ root: 'dist', simulator, host });
  },
);

console.log(`
  Address   http://${host}:${server.port}${ENTRY_PATH}
  User      ${CLOUD_USER.code}
  Password  ${CLOUD_USER.password}
`);
