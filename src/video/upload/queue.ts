import { t } from '#texts/lang';
import type { VideoService } from '../clips/service';
import type { VideoPage } from '../types';
import { defaultBoat, fileProblem, pickNew } from './file';
import { isActive, isUnderWay, type UploadItem } from './item';
import { UploadRun } from './run';

/** Files that are sent side by side. */
const PARALLEL = 2;

interface UploadQueueOptions {
  service: VideoService;
  page: Pick<VideoPage, 'roster' | 'toast'>;
  /** Something of the queue is to be shown anew. */
  changed(): void;
  /** The server has another file: its clips are to be read again. */
  arrived(): void;
}

/** The files that an editor adds, for as long as the page stands. */
export class UploadQueue {
  readonly items: UploadItem[] = [];
  /** Where the files are filmed from, unless one has its own choice. */
  boat: string | null = null;

  private readonly runs = new Map<UploadItem, { run: UploadRun; ended: Promise<boolean> }>();
  private added = 0;

  constructor(private readonly options: UploadQueueOptions) {
    window.addEventListener('beforeunload', this.holdPage);
    window.addEventListener('online', this.hurry);
  }

  add(files: Iterable<File>): void {
    const all = [...files];
    const fresh = pickNew(all, this.items);
    for (const file of fresh) {
      this.boat ??= defaultBoat(this.options.page.roster());
      this.items.push({
        key: `upload-${++this.added}`,
        file,
        boat: this.boat,
        ownBoat: false,
        state: fileProblem(file) ? 'error' : 'ready',
        sent: 0,
        error: '',
        remote: null,
        isBusy: false,
        retryIn: 0,
      });
    }
    this.tellSkipped(all.length - fresh.length);
    this.options.changed();
  }

  /** For all files that have no choice of their own and aren't on their way. */
  chooseBoat(boat: string | null): void {
    this.boat = boat;
    for (const item of this.items) if (item.state === 'ready' && !item.ownBoat) item.boat = boat;
    this.options.changed();
  }

  chooseBoatOf(item: UploadItem, boat: string | null): void {
    Object.assign(item, { boat, ownBoat: true });
    this.options.changed();
  }

  /** Has files sent, as soon as it is their turn. */
  send(items: readonly UploadItem[]): void {
    for (const item of items) {
      const isWaiting = item.state === 'ready' || item.state === 'error';
      if (isWaiting && item.boat && !fileProblem(item.file)) item.state = 'queued';
    }
    this.pump();
    this.options.changed();
  }

  /** Takes a file off the list; the server forgets what it has of one under way. */
  remove(item: UploadItem): void {
    void this.drop(item);
    this.pump();
  }

  async cancelAll(): Promise<void> {
    await Promise.all(this.items.filter(isUnderWay).map((item) => this.drop(item)));
    this.options.page.toast(t('Uploads cancelled'));
  }

  private async drop(item: UploadItem): Promise<void> {
    const place = this.items.indexOf(item);
    if (place >= 0) this.items.splice(place, 1);
    this.options.changed();
    const underWay = this.runs.get(item);
    underWay?.run.cancel();
    await underWay?.ended;
  }

  private tellSkipped(n: number): void {
    const { toast } = this.options.page;
    if (n === 1) toast(t('1 file is already in the list'));
    else if (n > 1) toast(t('{n} files are already in the list', { n }));
  }

  private pump(): void {
    const free = PARALLEL - this.items.filter(isActive).length;
    const next = this.items.filter(({ state }) => state === 'queued').slice(0, Math.max(0, free));
    for (const item of next) void this.run(item);
  }

  private async run(item: UploadItem): Promise<void> {
    const run = new UploadRun(item, this.options.service, this.options.changed);
    const ended = run.send();
    this.runs.set(item, { run, ended });
    const hasArrived = await ended;
    this.runs.delete(item);
    if (hasArrived) {
      const place = this.items.indexOf(item);
      if (place >= 0) this.items.splice(place, 1);
      this.options.page.toast(t('{name}: uploaded — processing', { name: item.file.name }));
      this.options.arrived();
    }
    this.options.changed();
    this.pump();
  }

  private readonly hurry = () => {
    for (const { run } of this.runs.values()) run.hurry();
  };

  private readonly holdPage = (event: BeforeUnloadEvent) => {
    if (!this.items.some(isUnderWay)) return;
    event.preventDefault();
    // Older phones ask only if there is a text, though none shows it.
    event.returnValue = 'uploading';
  };
}
