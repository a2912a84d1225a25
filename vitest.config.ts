import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const src = fileURLToPath(new URL('./src', import.meta.url));

export default defineConfig({
  resolve: { alias: { '@core': `${src}/core`, '@settings': `${src}/settings.ts` } },
  test: {
    include: ['src/**/*.spec.ts', 'simulator/**/*.spec.ts'],
    // Never reached by a sound test, however busy the machine is.
    testTimeout: 60_000,
    // Loading the modules anew for each file takes four times as long as all tests.
    isolate: false,
    silent: 'passed-only',
    setupFiles: ['src/core/testing/setup.ts'],
  },
});
