import { mkdir, open, readFile, rename } from 'node:fs/promises';
import { join } from 'node:path';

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
    return new Store(file, { ...empty, ...JSON.parse(written) });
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
