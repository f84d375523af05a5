import { mkdir, open, readFile, rename } from 'node:fs/promises';
import { join } from 'node:path';
import { isRecord } from '#base/checks';

/** A small store: one document in memory, written whole after every change. A write that is cut short
 *  leaves the former file, and a change is only seen once it is on the disk. */
export class Store<State extends object> {
  private state: State;
  private readonly file: string;
  private last: Promise<unknown> = Promise.resolve();

  private constructor(file: string, state: State) {
    this.file = file;
    this.state = state;
  }

  static async open<State extends object>(folder: string, empty: State): Promise<Store<State>> {
    await mkdir(folder, { recursive: true });
    const file = join(folder, 'state.json');
    const written = await readFile(file, 'utf8').catch((error: NodeJS.ErrnoException) => {
      if (error.code === 'ENOENT') return '{}';
      throw error;
    });
    return new Store(file, { ...empty, ...parse(file, written, empty) });
  }

  /** What is kept now; to be read only. */
  get kept(): Readonly<State> {
    return this.state;
  }

  /** Makes a change and gives its result once it is written; one that throws changes nothing. */
  change<Result>(edit: (state: State) => Result): Promise<Result> {
    const done = this.last.then(async () => {
      const next = structuredClone(this.state);
      const result = edit(next);
      await this.write(next);
      this.state = next;
      return result;
    });
    this.last = done.catch(() => {});
    return done;
  }

  private async write(state: State): Promise<void> {
    const fresh = `${this.file}.new`;
    const handle = await open(fresh, 'w', 0o600);
    try {
      await handle.writeFile(JSON.stringify(state));
      await handle.sync();
    } finally {
      await handle.close();
    }
    await rename(fresh, this.file);
  }
}

/** What a file says. A damaged one is refused before anything is written over it: most of it can still be saved by hand. */
function parse<State extends object>(file: string, written: string, empty: State): Partial<State> {
  try {
    const state: unknown = JSON.parse(written);
    if (!isRecord(state)) throw new Error('it holds no record');
    for (const [name, value] of Object.entries(empty)) {
      if (name in state && kindOf(state[name]) !== kindOf(value)) throw new Error(`"${name}" is wrong`);
    }
    return state as Partial<State>;
  } catch (error) {
    throw new Error(
      `The store's file ${file} is damaged and was left as it is (${(error as Error).message}). Mend it, or move it away to start with an empty store.`,
    );
  }
}

function kindOf(value: unknown): string {
  return isRecord(value) ? 'record' : Array.isArray(value) ? 'list' : value === null ? 'null' : typeof value;
}
