import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';

const packagesOf = (file) => {
  try {
    return JSON.parse(readFileSync(file, 'utf8')).packages;
  } catch {
    return {};
  }
};

/** npm keeps a list of what it has installed; optional packages may be missing on some systems. */
function isInstalled() {
  const installed = packagesOf('node_modules/.package-lock.json');
  return Object.entries(packagesOf('package-lock.json')).every(
    ([path, { version, optional }]) => path === '' || optional || installed[path]?.version === version,
  );
}

/** Applies what is missing of `patches/`. A patch can change without the version of its library. */
function isPatched() {
  const { status } = spawnSync(process.execPath, ['node_modules/patch-package/index.js', '--error-on-fail']);
  return status === 0;
}

/** npm runs a script without its packages: whoever needs them calls this first. */
export function installPackages() {
  if (isInstalled() && isPatched()) return;
  console.log('Installing packages …');
  const { status } = spawnSync('npm', ['ci', '--no-audit', '--no-fund'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (status !== 0 || !isPatched()) {
    console.error('The packages could not be installed.');
    process.exit(1);
  }
}
