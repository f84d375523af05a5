import { doubtText, settle } from '#session/write';
import { t } from '#texts/lang';
import { type Clips, isWorkedOn } from '../clips/clips';
import { type Answer, clipPath, VideoError, type VideoService, type Words } from '../clips/service';
import { timeInZone } from '../clips/times';
import type { Clip, VideoPage } from '../types';

/** A deleted clip that can still be brought back with one tap. */
export interface Deleted {
  id: string;
  label: string;
}

interface Write {
  id: string;
  method: string;
  path: string;
  words?: Words;
  /** What to tell when it is done. */
  done: string;
  failedMs?: number;
}

const FAILED_MS = 4000;
const RESTORE_FAILED_MS = 5000;
const DOUBT_MS = 10_000;
/** After that the answer counts as lost. */
const TIMEOUT_MS = 20_000;

interface EditsOptions {
  service: VideoService;
  clips: Clips;
  page: Pick<VideoPage, 'toast'>;
  changed(): void;
}

/** What an editor does with clips. Nothing shows before the service has it: each change ends with a read of the list. */
export class Edits {
  readonly deleted: Deleted[] = [];

  constructor(private readonly options: EditsOptions) {}

  change({ id }: Clip, body: object, done: string): Promise<unknown> {
    return this.write({ id, method: 'PATCH', path: clipPath(id), words: { body }, done });
  }

  hide({ id }: Clip): Promise<unknown> {
    return this.write({ id, method: 'POST', path: clipPath(id, '/hide'), done: t('Hidden') });
  }

  show({ id }: Clip): Promise<unknown> {
    return this.write({ id, method: 'POST', path: clipPath(id, '/unhide'), done: t('Shown again') });
  }

  removeSound({ id }: Clip): Promise<unknown> {
    const done = t('Removing the sound — a few seconds');
    return this.write({ id, method: 'POST', path: clipPath(id, '/audio/remove'), done });
  }

  async delete(clip: Clip): Promise<void> {
    const { id } = clip;
    const label = labelOf(clip);
    const answer = await this.send({ id, method: 'DELETE', path: clipPath(id), done: t('Deleted') });
    const seconds = Number(answer?.undo_s);
    if (answer?.soft && seconds > 0) {
      const entry = { id, label };
      this.deleted.push(entry);
      setTimeout(() => this.forget(entry), seconds * 1000);
    }
    await this.options.clips.load();
    this.options.changed();
  }

  async restore(entry: Deleted): Promise<void> {
    await this.send({
      id: entry.id,
      method: 'POST',
      path: clipPath(entry.id, '/restore'),
      done: t('Video restored'),
      failedMs: RESTORE_FAILED_MS,
    });
    this.forget(entry);
    await this.options.clips.load();
  }

  private async write(write: Write): Promise<void> {
    await this.send(write);
    await this.options.clips.load();
  }

  /** Null for a write that failed; the viewer has been told. */
  private async send({ id, method, path, words, done, failedMs = FAILED_MS }: Write): Promise<Answer | null> {
    const { service, clips, page } = this.options;
    const before = editedOf(clips.rows, id);
    try {
      const answer = await settle<Answer>({
        send: () => service.send(method, path, { ...words, timeoutMs: TIMEOUT_MS }),
        look: async () => (editedOf(await clips.look(), id) === before ? null : {}),
        inDoubt: () => void page.toast(doubtText(), DOUBT_MS),
      });
      page.toast(done);
      return answer;
    } catch (error) {
      const isRefused = error instanceof VideoError;
      page.toast(isRefused ? error.message : t('No connection — nothing was changed.'), failedMs);
      return null;
    }
  }

  private forget(entry: Deleted): void {
    const place = this.deleted.indexOf(entry);
    if (place < 0) return;
    this.deleted.splice(place, 1);
    this.options.changed();
  }
}

/** All of a clip that edits change, to compare. */
function editedOf(rows: readonly Clip[], id: string): string {
  const clip = rows.find((row) => row.id === id);
  return (
    JSON.stringify(
      clip && [clip.t0_ms, clip.boat, clip.hidden, clip.has_audio && !clip.audio_removing, clip.can_undo],
    ) ?? ''
  );
}

/** How an editor knows a clip: by its start, else by its file. */
export function labelOf(clip: Clip): string {
  const start = clip.t0_ms === null || isWorkedOn(clip) ? '' : timeInZone(clip.t0_ms);
  return start || clip.name || t('video');
}
