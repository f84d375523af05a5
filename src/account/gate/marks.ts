import { readStored, writeStored } from '#base/storage';

const KEY = 'brisvane.authdev';
const MARKS_MAX = 5;
const LONGEST = 80;
const MARK = /^d1\.([0-9a-f]{20})\.\d{9,11}\.[\w-]{22}$/;

/** What tells the service that this device was signed in before: one mark for each account, the newest first. */
export function readMarks(): string[] {
  try {
    const stored: unknown = JSON.parse(readStored(KEY) ?? '[]');
    if (!Array.isArray(stored)) return [];
    return stored.filter((mark) => typeof mark === 'string' && mark.length <= LONGEST).slice(0, MARKS_MAX);
  } catch {
    return [];
  }
}

export function keepMark(mark: unknown): void {
  const account = accountOf(mark);
  if (!account) return;
  const others = readMarks().filter((one) => accountOf(one) !== account);
  writeStored(KEY, JSON.stringify([mark, ...others].slice(0, MARKS_MAX)));
}

function accountOf(mark: unknown): string | undefined {
  return typeof mark === 'string' ? MARK.exec(mark)?.[1] : undefined;
}
