import { spawn } from 'node:child_process';

/** Runs one of the project's TypeScript files in a process of its own; its output comes through. */
export function runScript(script: string, ...args: string[]): Promise<void> {
  return new Promise((resolve, reject) => {
    const child = spawn(process.execPath, ['--import', 'tsx', script, ...args], {
      stdio: ['ignore', 'inherit', 'inherit'],
    });
    child.on('error', reject);
    child.on('exit', (code) =>
      code === 0 ? resolve() : reject(new Error(`${[script, ...args].join(' ')} failed.`)),
    );
  });
}
