import { make } from '#base/elements';
import type { FreeRoom } from '#base/freeroom';
import type { Api } from '#session/api';
import { t } from '#texts/lang';
import { VideoService } from '../clips/service';
import type { Clip, PlayableClip } from '../types';
import { UploadQueue } from '../upload/queue';
import { bodyFor } from './body';
import type { Desk } from './desk';
import { Edits } from './edits';
import { placeIn } from './place';
import { Questions } from './questions';
import { Rows } from './rows';
import './editor.css';

interface VideoPanelOptions extends Pick<Desk, 'clips' | 'page' | 'clock'> {
  api: Api;
  room: FreeRoom;
  /** Its place in the order of those that look for room on the page. */
  order: number;
  /** Opens a clip in the player, from its start. */
  play(clip: PlayableClip): void;
  opened(): void;
  closed(): void;
}

/** The list of the session's clips: editors manage them here, others pick one to watch. */
export class VideoPanel {
  private readonly root = make('section', { id: 'vman', className: 'glass', hidden: true });
  private readonly title = make('h2');
  private readonly close = make('button', { type: 'button', textContent: '✕' });
  private readonly body = make('div', { className: 'body' });
  private readonly picker = make('input', { type: 'file', accept: 'video/*', multiple: true, hidden: true });
  private readonly rows = new Rows(this.body);
  private readonly desk: Desk;
  /** What had the focus when the list was opened. */
  private cameFrom: HTMLElement | null = null;

  constructor(private readonly options: VideoPanelOptions) {
    const { api, clips, page, clock, room, order } = options;
    const service = new VideoService(api, () => page.token());
    const changed = () => this.render();
    const arrived = () => void clips.load();
    this.desk = {
      clips,
      page,
      clock,
      changed,
      watch: (clip) => this.watch(clip),
      questions: new Questions(),
      edits: new Edits({ service, clips, page, changed }),
      uploads: new UploadQueue({ service, page, changed, arrived }),
    };
    this.root.dataset.covers = '';
    this.root.tabIndex = -1;
    this.root.append(make('header', {}, this.title, this.close), this.body, this.picker);
    document.body.append(this.root);
    this.writeHead();
    this.close.onclick = () => this.toggle(false);
    this.picker.onchange = () => {
      this.addFiles(this.picker.files ?? []);
      // Or choosing the same file again would be no change.
      this.picker.value = '';
    };
    this.root.addEventListener('dragover', (event) => this.offerDrop(event));
    this.root.addEventListener('dragleave', (event) => {
      if (!this.root.contains(event.relatedTarget as Node | null)) this.root.classList.remove('drop');
    });
    this.root.addEventListener('drop', (event) => this.drop(event));
    room.follow({
      order,
      isPassing: true,
      elements: () => (this.isOpen ? [this.root] : []),
      place: () => this.place(),
    });
    clips.onRead(changed);
  }

  get isOpen(): boolean {
    return !this.root.hidden;
  }

  /** Opens or closes it; without an argument, whichever it isn't. */
  toggle(open = !this.isOpen): void {
    if (open === this.isOpen) return;
    const focused = document.activeElement as HTMLElement | null;
    const hadFocus = this.root.contains(focused);
    this.root.hidden = !open;
    if (open) this.options.opened();
    else this.options.closed();
    this.render();
    if (open) {
      this.cameFrom = focused;
      this.root.focus({ preventScroll: true });
    } else if (hadFocus) {
      this.cameFrom?.focus();
    }
  }

  /** A clip has been opened: the list closes for a viewer who may only watch, and for an editor where it lies over the
   *  player. */
  makeWay(): void {
    if (!this.options.clips.canAdd) {
      this.toggle(false);
      return;
    }
    const player = boxOf('vpanel');
    const { left, right, top, bottom } = this.root.getBoundingClientRect();
    if (!player || left >= player.right || right <= player.left) return;
    if (top < player.bottom && bottom > player.top) this.toggle(false);
  }

  addFiles(files: Iterable<File>): void {
    this.desk.uploads.add(files);
    if (!this.isOpen) this.toggle(true);
    // The button to add them stands below all clips, the files above.
    this.body.scrollTop = 0;
  }

  /** Can't be undone: whoever calls this has asked the editor. */
  async removeSound(clip: Clip): Promise<void> {
    await this.desk.edits.removeSound(clip);
  }

  relang(): void {
    this.writeHead();
    this.rows.forget();
    this.render();
  }

  /** Beside the player and between the page's bars. */
  private place(): void {
    const { width, height } = window.visualViewport ?? { width: innerWidth, height: innerHeight };
    const player = boxOf('vpanel');
    const place = placeIn({
      width: Math.round(width),
      height: Math.round(height),
      top: boxOf('top')?.bottom ?? 0,
      bottom: boxOf('bottom')?.top ?? height,
      player: player?.width ? player : null,
    });
    const px = (value: number | null) => (value === null ? 'auto' : `${value}px`);
    Object.assign(this.root.style, {
      left: px(place.left),
      width: px(place.width),
      maxHeight: px(place.maxHeight),
      top: px(place.top),
      bottom: px(place.bottom),
    });
  }

  private watch({ id, status, url }: Clip): void {
    const { api, clips, play } = this.options;
    if (status === 'needs_time') {
      // The replay's clock doesn't know it yet.
      if (url) window.open(api.abs(url), '_blank', 'noopener');
      return;
    }
    const clip = clips.get(id);
    if (clip) play(clip);
  }

  private writeHead(): void {
    const name = t('Videos');
    this.title.textContent = name;
    this.root.setAttribute('aria-label', name);
    this.close.title = t('Close');
    this.close.setAttribute('aria-label', this.close.title);
  }

  private render(): void {
    if (!this.isOpen) return;
    const rows = bodyFor(this.desk, () => this.picker.click());
    this.rows.show(rows, this.desk.questions.unfolded);
    this.options.room.measure();
  }

  private offerDrop(event: DragEvent): void {
    if (!this.desk.clips.canAdd || !event.dataTransfer?.types.includes('Files')) return;
    event.preventDefault();
    this.root.classList.add('drop');
  }

  private drop(event: DragEvent): void {
    this.root.classList.remove('drop');
    if (!this.desk.clips.canAdd || !event.dataTransfer?.files.length) return;
    event.preventDefault();
    this.addFiles(event.dataTransfer.files);
  }
}

function boxOf(id: string): DOMRect | null {
  const element = document.getElementById(id);
  return element && !element.hidden ? element.getBoundingClientRect() : null;
}
