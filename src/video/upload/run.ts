import { t } from '#texts/lang';
import { type Answer, VideoError, type VideoService, type Words } from '../clips/service';
import { chunkPlan, lengthOf, type Span, spansOf } from './chunks';
import { zoneOffset } from './file';
import type { Remote, UploadItem } from './item';
import { afterTrouble } from './trouble';

const SECOND = 1000;
const FIRST_PAUSE_S = 2;
const LONGEST_PAUSE_S = 30;

/** Sends one file in pieces, for as long as it takes. A connection that breaks and a busy server are waited out;
 *  then the server says what it still lacks, and nothing else is sent. */
export class UploadRun {
  private readonly abort = new AbortController();
  private pauseS = FIRST_PAUSE_S;
  /** The server lost the upload, and nothing of the new one has arrived there yet. */
  private isRenewed = false;
  private endPause = () => {};

  constructor(
    private readonly item: UploadItem,
    private readonly service: VideoService,
    private readonly changed: () => void,
  ) {}

  /** Answers whether the server has the whole file; it may, even if cancelled. */
  async send(): Promise<boolean> {
    Object.assign(this.item, { error: '', isBusy: false });
    this.isAt('sending');
    while (!this.isCancelled) {
      try {
        await this.attempt();
        return true;
      } catch (error) {
        if (this.isCancelled) break;
        const reason = await this.reasonToStop(error);
        if (reason) {
          this.item.error = reason;
          this.isAt('error');
          return false;
        }
        if (this.item.state === 'waiting' && (await this.waitAndAsk())) return true;
      }
    }
    return this.forget();
  }

  cancel(): void {
    this.abort.abort();
    this.endPause();
  }

  /** The connection is back: no need to wait any longer. */
  hurry(): void {
    this.endPause();
  }

  private get isCancelled(): boolean {
    return this.abort.signal.aborted;
  }

  /** Has the server drop what it holds. True: too late, it had made a video of it. */
  private async forget(): Promise<boolean> {
    const { remote } = this.item;
    if (!remote) return false;
    return this.service.send('DELETE', pathOf(remote.id)).then(
      () => false,
      (error) => error instanceof VideoError && error.status === 409,
    );
  }

  private async attempt(): Promise<void> {
    const remote = this.item.remote ?? (await this.declare());
    if (!remote) return;
    this.isAt('sending');
    for (const piece of chunkPlan(this.item.file.size, remote.missing)) await this.sendPiece(remote, piece);
    this.isAt('finishing');
    const { video_id } = await this.ask('POST', pathOf(remote.id, '/complete'));
    // Then the next try asks what became of it.
    if (!video_id) throw new Error('The service did not name the video.');
  }

  /** Makes the upload known, or finds it again; null for one that is complete already. */
  private async declare(): Promise<Remote | null> {
    const { file, boat } = this.item;
    const body = {
      name: file.name,
      bytes: file.size,
      boat_id: boat,
      cam: 'hand',
      last_modified_ms: file.lastModified || null,
      tz_offset_min: zoneOffset(file),
    };
    const { done, upload_id, missing } = await this.ask('POST', '/videos/uploads', { body });
    if (done) return null;
    this.item.remote = { id: String(upload_id), missing: spansOf(missing) ?? [[0, file.size]] };
    return this.item.remote;
  }

  private async sendPiece(remote: Remote, [from, to]: Span): Promise<void> {
    const bytes = this.item.file.slice(from, to);
    const { signal } = this.abort;
    const { missing } = await this.ask('PUT', pathOf(remote.id), { query: `?offset=${from}`, bytes, signal });
    remote.missing = spansOf(missing) ?? remote.missing;
    this.pauseS = FIRST_PAUSE_S;
    this.isRenewed = false;
    this.item.isBusy = false;
    this.isAt('sending');
  }

  /** Only pieces are broken off when cancelled: what became of any other request has to be known. */
  private async ask(method: string, path: string, words?: Words): Promise<Answer> {
    if (this.isCancelled) throw new Error('Cancelled');
    return this.service.send(method, path, words);
  }

  private isAt(state: UploadItem['state']): void {
    const { item } = this;
    item.state = state;
    item.sent = item.remote ? item.file.size - lengthOf(item.remote.missing) : 0;
    this.changed();
  }

  /** Makes the item ready for another try, after a pause if its state is then `waiting`. Answers why the upload is given
   *  up, or null if it goes on. */
  private async reasonToStop(error: unknown): Promise<string | null> {
    const { item } = this;
    const next = afterTrouble(error, !!item.remote);
    if (next.how === 'stop') return (error as Error).message;
    if (next.how === 'send' && item.remote) item.remote.missing = next.missing;
    if (next.how === 'declare') {
      item.remote = null;
      // Losing it again and again is a trouble to be waited out.
      if (this.isRenewed) item.state = 'waiting';
      this.isRenewed = true;
    }
    if (next.how === 'wait') {
      // A card that was pulled out looks like a lost connection.
      if (!(await isReadable(item.file))) return t('The file cannot be read any more: add it again');
      item.state = 'waiting';
      item.isBusy = next.isBusy;
    }
    return null;
  }

  /** Answers whether the upload turns out to be complete. */
  private async waitAndAsk(): Promise<boolean> {
    const { item } = this;
    await this.pause();
    if (!item.remote || this.isCancelled) return false;
    try {
      const { done, missing } = await this.ask('GET', pathOf(item.remote.id));
      item.remote.missing = spansOf(missing) ?? item.remote.missing;
      return !!done;
    } catch (error) {
      // Any other trouble shows again when the next piece is sent.
      if (afterTrouble(error, true).how === 'declare') item.remote = null;
      return false;
    }
  }

  /** Each pause is twice as long as the one before. */
  private async pause(): Promise<void> {
    const { item } = this;
    let isOver = false;
    for (item.retryIn = this.pauseS; item.retryIn > 0 && !isOver; item.retryIn--) {
      this.changed();
      await new Promise<void>((resolve) => {
        const timer = setTimeout(resolve, SECOND);
        this.endPause = () => {
          isOver = true;
          clearTimeout(timer);
          resolve();
        };
      });
    }
    this.pauseS = Math.min(2 * this.pauseS, LONGEST_PAUSE_S);
    item.retryIn = 0;
    this.changed();
  }
}

async function isReadable(file: File): Promise<boolean> {
  const first = file.slice(0, 1).arrayBuffer();
  return first.then(
    () => true,
    () => false,
  );
}

function pathOf(id: string, what = ''): string {
  return `/videos/uploads/${encodeURIComponent(id)}${what}`;
}
