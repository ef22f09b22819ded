import { existsSync, readFileSync } from 'node:fs';
import { delimiter, join, resolve } from 'node:path';
import { parseEnv } from 'node:util';

import { installPackages } from './install.mjs';
import { freePort, start } from './processes.mjs';

function fail(reason) {
  console.error(reason);
  process.exit(1);
}

const PATH = process.env.PATH ?? '';
const ANDROID_HOME = process.env.ANDROID_HOME;
const adb = [...PATH.split(delimiter), ...(ANDROID_HOME ? [join(ANDROID_HOME, 'platform-tools')] : [])]
  .map((folder) => join(folder, 'adb'))
  .find(existsSync);
if (!adb) fail('The Android tools are missing: install the Android SDK and name its folder in ANDROID_HOME.');

installPackages();

/** Whether the app's environment names a service. Expo reads these files too; the environment counts before them. */
function hasRealService() {
  const mode = /release/i.test(process.argv.slice(2).join(' ')) ? 'production' : 'development';
  const files = ['.env', `.env.${mode}`, '.env.local', `.env.${mode}.local`];
  const found = files.filter(existsSync).map((file) => parseEnv(readFileSync(file, 'utf8')));
  const { APP_ENV, LOCAL_SERVICE, API_URL, API_URL_TEST } = Object.assign({}, ...found, process.env);
  const address = APP_ENV === 'production' ? API_URL : API_URL_TEST;
  return Boolean(address?.trim()) && !LOCAL_SERVICE?.trim();
}

/** Starts the local service and makes it the phone's own localhost. */
function serveToPhone(port) {
  const quiet = { stdio: ['ignore', 'ignore', 'inherit'] };
  start('node_modules/.bin/tsx', ['local-service/main.ts', '--port', port], quiet).on('exit', (code) =>
    fail(`The local service has ended (${code}).`),
  );
  // It waits beside the build, which starts an emulator when no phone is there.
  start(adb, ['wait-for-device', 'reverse', `tcp:${port}`, `tcp:${port}`], quiet).on('exit', (code) => {
    if (code !== 0) fail('The port could not be passed to the phone. With several, name one in ANDROID_SERIAL.');
  });
  console.log('\n  Sign in with any e-mail address and any six digits but 000000. Ctrl-C ends everything.\n');
}

const environment = { ...process.env, PATH: PATH + delimiter + resolve('node_modules/.bin') };
const options = [];
if (!hasRealService()) {
  const port = await freePort(Number(process.env.PORT ?? 8080));
  serveToPhone(port);
  environment.LOCAL_SERVICE = `http://localhost:${port}`;
  options.push('--port', await freePort(port + 1));
}

start('expo', ['run:android', ...options, ...process.argv.slice(2)], { env: environment, stdio: 'inherit' }).on(
  'exit',
  (code) => process.exit(code ?? 1),
);
