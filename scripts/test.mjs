import { createReadStream, mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { createGzip } from 'node:zlib';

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
rmSync('dist', { recursive: true, force: true });
mkdirSync(RESULTS, { recursive: true });

const environment = { ...process.env, CI: '1', LOCAL_SERVICE: 'http://localhost:8080', CHROMIUM_PATH: chromium };
const counts = { passed: 0, failed: 0 };

/** Runs one command and resolves when it has succeeded. The first step that fails ends the whole run. */
function run(step, command, ...args) {
  return new Promise((resolve) => {
    const started = Date.now();
    const child = start(`node_modules/.bin/${command}`, args, { env: environment });
    let output = '';
    for (const stream of [child.stdout, child.stderr]) stream.on('data', (data) => (output += data));
    child.on('exit', (code) => {
      const seconds = ((Date.now() - started) / 1000).toFixed(0);
      if (code === 0) {
        console.log(`✓ ${step} (${seconds} s)`);
        resolve(output);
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

async function gzippedSize(folder, ending) {
  const sizes = readdirSync(folder)
    .filter((name) => name.endsWith(ending) && /^(entry|index)/.test(name))
    .map(async (name) => {
      let size = 0;
      for await (const chunk of createReadStream(join(folder, name)).pipe(createGzip())) size += chunk.length;
      return size;
    });
  return `${((await Promise.all(sizes)).reduce((sum, size) => sum + size, 0) / 1e6).toFixed(2)} MB gzipped`;
}

const exportApp = (step, platform) =>
  run(step, 'expo', 'export', '--platform', platform, '--output-dir', `dist/${platform}`);

async function checkTypes() {
  await run('route types', 'expo', 'customize', 'tsconfig.json');
  await run('types', 'tsc', '--noEmit');
}

async function lint() {
  await run('format', 'prettier', '--check', '--log-level', 'warn', '.');
  await run('linter', 'eslint', '--max-warnings', '0', '.');
}

// Two rounds, so that the browser does not wait for a processor that the other steps keep busy.
await Promise.all([
  lint(),
  run('unit tests', 'jest', '--json', '--outputFile', join(RESULTS, 'unit.json')),
  // The build also writes the types of what the style sheet adds to components.
  exportApp('browser build', 'web').then(checkTypes),
]);
await Promise.all([
  run('browser journeys', 'playwright', 'test', '--config', 'e2e'),
  exportApp('Android bundle', 'android'),
]);

console.log(`\nbrowser entry: ${await gzippedSize('dist/web/_expo/static/js/web', '.js')}`);
console.log(`Hermes bundle: ${await gzippedSize('dist/android/_expo/static/js/android', '.hbc')}`);
countTests();
finish(0);
