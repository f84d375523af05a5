/*
 * Gets the project ready to run: moves to its root folder, checks the Node version, and runs `npm
 * ci` only when the installed packages differ from the lock file. An old Node or a failed install
 * prints one sentence and ends the process with code 1.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

/** Plain Node: this runs before anything is installed. Goes to the project's folder and gets its packages. */
export function install() {
  process.chdir(fileURLToPath(new URL('../..', import.meta.url)));
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major < 20 || (major === 20 && minor < 19)) {
    stop(
      `Node.js 20.19 or later is needed; this is ${process.version}. Install a newer one and run this again.`,
    );
  }
  if (installed()) return;
  console.log('Installing packages…');
  const npm = spawnSync('npm ci --include=dev --no-audit --no-fund --loglevel=error', {
    shell: true,
    stdio: ['ignore', 'ignore', 'inherit'],
  });
  if (npm.status !== 0) {
    stop('The packages could not be installed. Check the network connection and run this again.');
  }
}

/** Whether the installed packages are the ones that package-lock.json names. */
function installed() {
  const kept = 'node_modules/.package-lock.json';
  if (!existsSync(kept)) return false;
  const wanted = JSON.parse(readFileSync('package-lock.json', 'utf8')).packages;
  const present = JSON.parse(readFileSync(kept, 'utf8')).packages;
  // The empty path is the project itself, and optional packages may rightly be absent on this
  // platform. A package present at 1.2.0 where 1.3.0 is wanted gives false; extra ones go
  // unnoticed.
  return Object.entries(wanted).every(
    ([path, entry]) => path === '' || entry.optional || present[path]?.version === entry.version,
  );
}

export function stop(sentence) {
  console.error(sentence);
  process.exit(1);
}
