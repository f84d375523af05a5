/*
 * Prepares a browser and a build, then runs Vitest in a child process with the arguments given
 * here. `install` comes before the first import of tsx, and tsx before any TypeScript file.
 */
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { install, stop } from './site/install.mjs';

install();
const { register } = await import('tsx/esm/api');
register();
await haveChromium();
await import('./build.ts');

// Types and lint are checked by a test of their own, so that one summary tells the whole result.
const tests = spawnSync(
  process.execPath,
  ['node_modules/vitest/vitest.mjs', 'run', ...process.argv.slice(2)],
  {
    stdio: ['ignore', 'inherit', 'inherit'],
  },
);
// A child killed by a signal has the status null, which must count as a failure.
process.exit(tests.status ?? 1);

async function haveChromium() {
  const { findChromium } = await import('./site/chromium.ts');
  if (findChromium()) return;
  if (!process.env.CHROMIUM && onDebian() && process.getuid() === 0) {
    console.log('Installing Chromium…');
    const quiet = { shell: true, stdio: ['ignore', 'ignore', 'inherit'] };
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
    spawnSync('apt-get update -qq', { ...quiet, env });
    spawnSync('apt-get install -qq -y --no-install-recommends chromium', { ...quiet, env });
  }
  // Looked for again, because the results of both apt-get runs are ignored.
  if (!findChromium()) {
    stop('The page tests need Chromium: install it, or set CHROMIUM to the path of its program.');
  }
}

function onDebian() {
  try {
    return /^ID=debian$/m.test(readFileSync('/etc/os-release', 'utf8'));
  } catch {
    // No such file, as on Windows, means no; `getuid`, missing there, is then not called.
    return false;
  }
}
