import { copyFile, mkdir } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import send from 'send';
import { isSealed, seal } from '../account/seal';
import { openToAllOrigins, Refusal, sendRefusal } from '../http';
import type { Clip, State } from '../state';
import type { Store } from '../store';

const MINUTE = 60_000;
/** An address works for one to two of these, and stays the same in between, so that a browser fetches a file once. */
const ADDRESS_MS = 60 * MINUTE;

/** The files of clips, at addresses that run out. */
export class Films {
  private readonly uploaded: string;

  constructor(
    private readonly store: Store<State>,
    private readonly recorded: string,
    storeDir: string,
  ) {
    this.uploaded = join(storeDir, 'videos');
  }

  /** Below /v1, with the moment that it runs out. */
  addressOf({ isRecorded }: Pick<Clip, 'isRecorded'>, file: string, now: number) {
    const until = Math.ceil(now / ADDRESS_MS + 1) * ADDRESS_MS;
    const path = `/videos/${isRecorded ? 'recorded' : 'uploaded'}/${file}`;
    return { url: `/v1${seal(`${path}?until=${until}&by=`, this.store.kept.secret)}`, until };
  }

  send(req: IncomingMessage, res: ServerResponse, address: string, now: number): void {
    const [, path, folder, file, until] =
      /^(\/videos\/(recorded|uploaded)\/([\w.-]+))\?until=(\d+)&by=/.exec(address) ?? [];
    if (!path || !isSealed(address, this.store.kept.secret)) {
      throw new Refusal(403, 'This address is not signed.');
    }
    if (Number(until) <= now) throw new Refusal(403, 'This address has run out.');
    const root = folder === 'recorded' ? this.recorded : this.uploaded;
    const stream = send(req, file!, { root, maxAge: ADDRESS_MS });
    stream.on('headers', () => {
      for (const [name, value] of Object.entries(openToAllOrigins)) res.setHeader(name, value);
    });
    stream.on('error', ({ status }: { status: number }) => {
      if (res.headersSent) res.destroy();
      else sendRefusal(res, new Refusal(status === 416 ? 416 : 404, 'There is no such part of a video.'));
    });
    stream.pipe(res);
  }

  /** Where an uploaded file lies, or will. */
  async placeFor(file: string): Promise<string> {
    await mkdir(this.uploaded, { recursive: true });
    return join(this.uploaded, file);
  }

  /** A copy of a clip's file under another name. */
  async copy({ isRecorded, file }: Clip, name: string): Promise<string> {
    const target = await this.placeFor(name);
    await copyFile(join(isRecorded ? this.recorded : this.uploaded, file), target);
    return target;
  }
}
