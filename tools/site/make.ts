import { resolve } from 'node:path';

/** Runs one data maker by itself: `make.ts <tool> <its function> <what to write>`. */
const [tool, does, target] = process.argv.slice(2);
const maker = (await import(`../${tool}.ts`)) as Record<string, (target: string) => Promise<void>>;
await maker[does!]!(resolve(target!));
