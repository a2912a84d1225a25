// Builds the app into dist/ as it is served: npm run build
import { run } from './tools.mjs';

process.exit((await run('ng', ['build'])).code);
