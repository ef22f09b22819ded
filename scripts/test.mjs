import { mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { delimiter, join, resolve } from 'node:path';
import { gzipSync } from 'node:zlib';

import { findChromium } from './chromium.mjs';
import { installPackages } from './install.mjs';
import { start } from './processes.mjs';

installPackages();
const chromium = findChromium();
if (!chromium) {
  console.error('The browser journeys need Chromium: install it, or name another browser in CHROMIUM_PATH.');
  process.exit(1);
}

const RESULTS = 'dist/results';
const BYTECODE = 'dist/android/index.hbc';
const HERMESC = `node_modules/hermes-compiler/hermesc/${process.platform === 'darwin' ? 'osx' : 'linux64'}-bin/hermesc`;
rmSync('dist', { recursive: true, force: true });
mkdirSync(RESULTS, { recursive: true });

const environment = {
  ...process.env,
  PATH: resolve('node_modules/.bin') + delimiter + process.env.PATH,
  CI: '1',
  LOCAL_SERVICE: 'http://localhost:8080',
  CHROMIUM_PATH: chromium,
};
const counts = { passed: 0, failed: 0 };

/** Runs one of the scripts that package.json names. */
const runScript = (step, script, ...options) => run(step, 'npm', 'run', '--silent', script, '--', ...options);

/** Runs one command and resolves when it has succeeded. The first step that fails ends the whole run. */
function run(step, command, ...args) {
  return new Promise((succeed) => {
    const started = Date.now();
    const child = start(command, args, { env: environment });
    let output = '';
    for (const stream of [child.stdout, child.stderr]) stream.on('data', (data) => (output += data));
    child.on('exit', (code) => {
      const seconds = ((Date.now() - started) / 1000).toFixed(0);
      if (code === 0) {
        console.log(`✓ ${step} (${seconds} s)`);
        succeed(output);
        return;
      }
      console.error(`${output}\n✗ ${step} failed after ${seconds} s`);
      countTests();
      finish(1);
    });
  });
}

function countTests() {
  const read = (name) => {
    try {
      return JSON.parse(readFileSync(join(RESULTS, name), 'utf8'));
    } catch {
      return undefined; // This step has not come to its end.
    }
  };
  const unit = read('unit.json');
  const journeys = read('journeys.json')?.stats;
  counts.passed = (unit?.numPassedTests ?? 0) + (journeys?.expected ?? 0) + (journeys?.flaky ?? 0);
  counts.failed = (unit?.numFailedTests ?? 0) + (unit?.numRuntimeErrorTestSuites ?? 0) + (journeys?.unexpected ?? 0);
}

function finish(code) {
  // A step can fail without a failed test, the linter for example.
  const failed = code === 0 ? counts.failed : Math.max(1, counts.failed);
  console.log(`\n${counts.passed} passed, ${failed} failed`);
  process.exit(code);
}

function gzippedSize(...files) {
  const bytes = files.reduce((sum, file) => sum + gzipSync(readFileSync(file)).length, 0);
  return `${(bytes / 1e6).toFixed(2)} MB gzipped`;
}

function browserEntry() {
  const folder = 'dist/web/_expo/static/js/web';
  return readdirSync(folder)
    .filter((name) => /^(entry|index).*\.js$/.test(name))
    .map((name) => join(folder, name));
}

function androidFiles() {
  const { bundle, assets } = JSON.parse(readFileSync('dist/android/metadata.json', 'utf8')).fileMetadata.android;
  return {
    bundle: join('dist/android', bundle),
    assets: [...new Set(assets.map(({ path }) => join('dist/android', path)))],
  };
}

const exportApp = (step, platform, ...options) =>
  run(step, 'expo', 'export', '--platform', platform, '--output-dir', `dist/${platform}`, ...options);

async function build() {
  await exportApp('browser build', 'web');
  // The phone's journeys run the very file that is then compiled for its engine.
  await Promise.all([
    runScript('types', 'types'),
    exportApp('Android bundle', 'android', '--no-bytecode', '--no-minify'),
  ]);
}

// Two rounds, so that no journey waits for a processor that the other steps keep busy. The compiler needs only one.
await Promise.all([
  runScript('format and linter', 'lint'),
  runScript('unit tests', 'unit', '--json', '--outputFile', join(RESULTS, 'unit.json')),
  build(),
]);
const android = androidFiles();
await Promise.all([
  run('journeys in the browser and on the phone', 'playwright', 'test', '--config', 'e2e'),
  run('Hermes bytecode', HERMESC, '-emit-binary', '-O', '-w', '-out', BYTECODE, android.bundle),
]);

console.log(`\nbrowser entry: ${gzippedSize(...browserEntry())}`);
console.log(`Hermes bundle: ${gzippedSize(BYTECODE)}`);
console.log(`Hermes bundle with its assets: ${gzippedSize(BYTECODE, ...android.assets)}`);
countTests();
finish(0);
