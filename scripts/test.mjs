// Runs every check of the project on any machine: npm test
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { installPackages, run } from './tools.mjs';

const BROWSERS = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome'];
/** In order of preference: the smaller package is not in every distribution. */
const PACKAGES = ['chromium-headless-shell', 'chromium'];

/**
 * True as soon as one of the names exists in one of the folders of PATH; it does not try to run
 * it.
 */
function onPath(names) {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return names.some((name) => folders.some((folder) => existsSync(join(folder, name))));
}

async function installChromium() {
  // A path given by the user is taken as it is, without looking whether the file exists.
  if (process.env.CHROMIUM_PATH || onPath(BROWSERS)) return true;
  // Installing needs root and apt-get. Windows has no getuid, so the optional call gives undefined
  // there and the step is skipped.
  if (process.getuid?.() === 0 && onPath(['apt-get'])) {
    const env = { DEBIAN_FRONTEND: 'noninteractive' };
    console.log('Installing Chromium ...');
    await run('apt-get', ['update', '-qq'], { env });
    for (const name of PACKAGES) {
      await run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', name], { env });
      // The exit code of the installation is not looked at; what counts is whether a browser can
      // now be found. If the first package is unavailable, the loop tries the next.
      if (onPath(BROWSERS)) return true;
    }
  }
  console.error(
    'No Chromium found: install the package "chromium", or set CHROMIUM_PATH to a Chromium or Chrome.',
  );
  return false;
}

function readJson(file) {
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined;
}

/** Counts a test file that could not be loaded as one failure, although it reports no tests. */
function countUnitTests(file) {
  const report = readJson(file);
  if (!report) return undefined;
  const broken = report.testResults.filter(
    (result) => result.status === 'failed' && result.assertionResults.length === 0,
  );
  // With 40 passed, 1 failed and 1 file that did not load, this gives 40 and 2.
  return { passed: report.numPassedTests, failed: report.numFailedTests + broken.length };
}

/**
 * A flaky test passed on a retry and counts as passed; errors outside any test count as failures.
 * Without a report the result is undefined, so the caller falls back to zero tests.
 */
function countBrowserTests(file) {
  const report = readJson(file);
  if (!report) return undefined;
  const { expected, unexpected, flaky } = report.stats;
  return { passed: expected + flaky, failed: unexpected + report.errors.length };
}

await installPackages();

/**
 * A new folder for each run, so a tool that dies before writing its report cannot be judged by an
 * older one.
 */
const reports = mkdtempSync(join(tmpdir(), 'tests-'));
const unitReport = join(reports, 'unit.json');
const browserReport = join(reports, 'browser.json');
const total = { passed: 0, failed: 0 };

/** Adds a tool's tests to the total; a tool that fails without a failed test counts as one failure. */
function report(name, { code, output }, tests = { passed: 0, failed: 0 }) {
  console.log(`\n--- ${name}${code === 0 ? '' : ' FAILED'}\n${output.trimEnd()}`);
  total.passed += tests.passed;
  // Exit code 1 with three failed tests adds 3, with none it adds 1; failed tests count even when
  // the exit code is 0.
  total.failed += code !== 0 && tests.failed === 0 ? 1 : tests.failed;
}

/**
 * An undefined variable is left out of the child's environment, which removes an inherited
 * FORCE_COLOR.
 */
const quiet = { capture: true, env: { NO_COLOR: '1', FORCE_COLOR: undefined } };
const unitArguments = [
  'run',
  '--reporter=default',
  '--reporter=json',
  `--outputFile.json=${unitReport}`,
];

/**
 * These start together and are awaited later in a fixed order, so the output of one tool never
 * mixes with another's. The promises resolve even when a command cannot start, so none rejects
 * while it waits.
 */
const build = run('ng', ['build'], quiet);
const units = run('vitest', unitArguments, quiet);
const checks = [
  ['types', run('tsc', ['-p', 'tsconfig.node.json', '--noEmit'], quiet)],
  ['lint', run('eslint', ['.'], quiet)],
  ['format', run('prettier', ['--check', '--log-level', 'warn', '.'], quiet)],
];
for (const [name, check] of checks) report(name, await check);
report('build', await build);
report('unit tests', await units, countUnitTests(unitReport));

// The browser tests need the built app. When the build or the browser is missing they are reported
// with code 1, so skipping them cannot look like success.
if ((await build).code === 0 && (await installChromium())) {
  const env = { ...quiet.env, PLAYWRIGHT_JSON_OUTPUT_NAME: browserReport };
  const result = await run('playwright', ['test', '--reporter=list,json'], { capture: true, env });
  report('browser tests', result, countBrowserTests(browserReport));
} else {
  report('browser tests', { code: 1, output: 'not run' });
}

rmSync(reports, { recursive: true, force: true });
console.log(`\n${total.passed} passed, ${total.failed} failed`);
process.exit(total.failed === 0 ? 0 : 1);
