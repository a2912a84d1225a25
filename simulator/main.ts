import { CLOUD_USER, Simulator } from './index';
import { ENTRY_PATH, startServer } from './server';

const DEFAULT_PORT = 4200;

/** A port requested with PORT must be free. If the default port is taken, any free one is used instead. */
async function main(): Promise<void> {
  const host = process.env['HOST'] || '127.0.0.1';
  const wanted = process.env['PORT'];
  const options = { root: 'dist', simulator: new Simulator(), host };
  const server = await startServer({ ...options, port: Number(wanted || DEFAULT_PORT) }).catch(
    (error: NodeJS.ErrnoException) => {
      if (error.code !== 'EADDRINUSE' || wanted) throw error;
      return startServer(options);
    },
  );
  console.log(`
  Address   http://${host}:${server.port}${ENTRY_PATH}
  User      ${CLOUD_USER.code}
  Password  ${CLOUD_USER.password}
`);
}

main().catch((error: unknown) => {
  console.error(error);
  process.exit(1);
});
