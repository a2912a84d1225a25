/*
 * Lints the TypeScript sources and Angular templates and keeps the folders under `src` apart. A
 * general block covers the TypeScript files, then one block for `core` and for each room adds the
 * ban on importing from other rooms. In a flat config the later block replaces the options of a
 * rule it names again, so the room blocks must repeat the Ionic ban and must come after the
 * general one.
 */
import angular from 'angular-eslint';
import tseslint from 'typescript-eslint';
import { createNodeResolver, importX } from 'eslint-plugin-import-x';
import prettier from 'eslint-config-prettier';

/**
 * A folder entered here gets its own block and is banned for the others. `core` is no member, so
 * its own block bans all of these.
 */
const rooms = [
  'signin',
  'monitor',
  'control',
  'autoconfig',
  'fertigation',
  'reports',
  'admin',
  'setup',
  'warehouse',
];

/**
 * Used under `paths`, which compares the whole module name, so imports by subpath still pass.
 */
const ionicRoot = {
  name: '@ionic/angular',
  message: 'Import by subpath: one root import puts every component into the first download.',
};

/** A room may reach into core and itself, never into another room. */
const otherRooms = (own) => ({
  regex: `^(\\.\\./)+(src/)?(${rooms.filter((room) => room !== own).join('|')}|app)/`,
  message: 'Rooms do not import from each other: what two rooms need moves down into core.',
});

export default tseslint.config(
  { ignores: ['dist/**', '.angular/**', 'test-results/**', 'playwright-report/**', '**/*.mjs'] },
  {
    files: ['**/*.ts'],
    extends: [...tseslint.configs.recommended, ...angular.configs.tsRecommended, prettier],
    processor: angular.processInlineTemplates,
    plugins: { 'import-x': importX },
    settings: {
      'import-x/extensions': ['.ts'],
      'import-x/parsers': { '@typescript-eslint/parser': ['.ts'] },
      'import-x/resolver-next': [
        createNodeResolver({
          extensions: ['.ts', '.js', '.mjs'],
          tsconfig: { configFile: `${import.meta.dirname}/tsconfig.json` },
        }),
      ],
    },
    rules: {
      'import-x/no-cycle': ['error', { ignoreExternal: true }],
      '@angular-eslint/component-class-suffix': ['error', { suffixes: ['Page', 'Component'] }],
      '@angular-eslint/component-selector': [
        'error',
        { type: 'element', prefix: 'app', style: 'kebab-case' },
      ],
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_' },
      ],
      'no-restricted-imports': ['error', { paths: [ionicRoot] }],
      eqeqeq: 'error',
    },
  },
  ...['core', ...rooms].map((room) => ({
    files: [`src/${room}/**/*.ts`],
    rules: {
      'no-restricted-imports': ['error', { paths: [ionicRoot], patterns: [otherRooms(room)] }],
    },
  })),
  {
    files: ['**/*.html'],
    extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility],
  },
);
