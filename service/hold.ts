import { constants, openSync } from 'node:fs';
import { mkdir, readFile, realpath, rm, writeFile } from 'node:fs/promises';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { digest } from './account/seal';

interface Hold {
  /** Tells others who want the store where this process can be visited. */
  openAt(address: string): Promise<void>;
}

/**
 * Takes a store for this process until it ends, or says who has it: two that write one store would erase each
 * other's changes. The system keeps the hold and lets go of it however the process dies. A file with a process id
 * would stay behind, and name some other process after a restart.
 */
export async function holdStore(folder: string): Promise<Hold> {
  await mkdir(folder, { recursive: true });
  const addressFile = join(folder, 'address');
  if (!(await take(await realpath(folder)))) {
    const address = await readFile(addressFile, 'utf8').catch(() => '');
    throw new Error(
      address
        ? `Ventrello is open already at ${address}`
        : `Ventrello is being started already, with the store ${folder}.`,
    );
  }
  // The last holder's.
  await rm(addressFile, { force: true });
  return { openAt: (address) => writeFile(addressFile, address) };
}

async function take(folder: string): Promise<boolean> {
  const name = `ventrello-${digest(folder)}`;
  switch (process.platform) {
    case 'linux':
      // The zero makes it a name without a file, which would outlive the process.
      return listen(`\0${name}`);
    case 'win32':
      return listen(`\\\\.\\pipe\\${name}`);
    default:
      return lock(join(folder, 'lock'));
  }
}

/** Only one process can listen at a name. */
function listen(name: string): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const server = createServer((socket) => socket.destroy());
    server.once('error', (error: NodeJS.ErrnoException) => {
      if (error.code === 'EADDRINUSE') resolve(false);
      else reject(error);
    });
    server.listen(name, () => resolve(true)).unref();
  });
}

/** macOS and the BSDs lock a file while they open it; Node has no name for that flag. */
const O_EXLOCK = 0x20;

function lock(file: string): boolean {
  try {
    // Never closed: that would let go of it.
    openSync(file, constants.O_RDWR | constants.O_CREAT | constants.O_NONBLOCK | O_EXLOCK, 0o600);
    return true;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EAGAIN') return false;
    throw error;
  }
}
