import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const src = fileURLToPath(new URL('./src', import.meta.url));

export default defineConfig({
  resolve: { alias: { '@core': `${src}/core`, '@settings': `${src}/settings.ts` } },
  test: {
    include: ['src/**/*.spec.ts', 'simulator/**/*.spec.ts'],
    silent: 'passed-only',
    setupFiles: ['src/core/testing/setup.ts'],
  },
});
