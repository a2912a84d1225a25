// Serves the app with a simulated installation behind it: npm start
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { installPackages, root, run } from './tools.mjs';

await installPackages();

const { code } = await run('ng', ['build']);
if (code !== 0) process.exit(code);

const server = spawn(process.execPath, ['--import', 'tsx', join(root, 'simulator', 'main.ts')], {
  cwd: root,
  stdio: 'inherit',
});
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal));
server.on('exit', (exitCode) => process.exit(exitCode ?? 0));
