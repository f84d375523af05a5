import { execFile } from 'node:child_process';
import { test } from 'vitest';

/** Runs one of the project's tools; what it finds is the failure's text. */
function passes(...command: string[]): Promise<void> {
  return new Promise((resolve, reject) => {
    execFile(process.execPath, command, { maxBuffer: 1e8 }, (error, stdout, stderr) => {
      if (error) reject(new Error(stdout + stderr || error.message));
      else resolve();
    });
  });
}

test.concurrent('the types hold', () => passes('node_modules/typescript/bin/tsc', '--noEmit'));

test.concurrent('the linter and the formatter have nothing to say', () =>
  passes('node_modules/@biomejs/biome/bin/biome', 'check', '--diagnostic-level=error', '.'));
