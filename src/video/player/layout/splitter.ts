import { make } from '#base/elements';
import { finiteNumber } from '#base/numbers';
import { readStored, removeStored, writeStored } from '#base/storage';
import { AROUND } from './floating';
import {
  type Covered,
  cleanShare,
  coveredEdges,
  type Rect,
  type SplitMode,
  type SplitRoom,
  shareAt,
  splitMode,
  splitPanes,
} from './split';
import './split.css';

export interface SplitterOptions {
  panel: HTMLElement;
  picture: HTMLElement;
  aspect(): number;
  /** The map has another place; null: the whole window again. `refit`: its boats may stand outside now. */
  paned(covered: Covered | null, refit: boolean): void;
}

/** The 3D picture, and what lies over it and over the map. */
const CANVASES = ['gl', 'map2d', 'labels'];
const KEYS: Record<SplitMode, string> = { beside: 've3d.vsplit.wide', above: 've3d.vsplit.narrow' };
const BARS_GAP = 4;
/** A narrower pane has no room for all of the timeline. The page's style knows the window's width alone. */
const WHOLE_TIMELINE = 480;
const PLACES = 1e4;

/** Divides the window between the map and the player, with a bar between them to drag. */
export class Splitter {
  /** Elements that stand over the map follow it by the properties that are set here. */
  private readonly page = document.documentElement.style;
  private readonly divider = make('div', { id: 'vsplit', hidden: true });
  private readonly shares = { beside: readShare('beside'), above: readShare('above') };
  private mode: SplitMode | null = null;
  private pointer: number | null = null;
  private panes = '';

  constructor(private readonly options: SplitterOptions) {
    const { divider } = this;
    document.body.append(divider);
    divider.addEventListener('pointerdown', (event) => {
      event.preventDefault();
      this.pointer = event.pointerId;
      divider.setPointerCapture(event.pointerId);
    });
    divider.addEventListener('pointermove', ({ pointerId, clientX, clientY }) => {
      if (pointerId !== this.pointer || !this.mode) return;
      this.shares[this.mode] = shareAt(this.mode, this.room(), clientX, clientY);
      this.apply();
    });
    for (const end of ['pointerup', 'pointercancel'] as const) {
      divider.addEventListener(end, ({ pointerId }) => pointerId === this.pointer && this.drop());
    }
  }

  apply(): void {
    const room = this.room();
    const mode = splitMode(room.width, room.height);
    const { video, divider, map, canvas, clear } = splitPanes(mode, room, this.shares[mode]);
    const { panel, picture, paned } = this.options;
    this.mode = mode;
    document.body.classList.add('vsplit');
    document.body.classList.toggle('vtight', mode === 'beside' && map.width < WHOLE_TIMELINE);
    this.divider.className = mode;
    this.divider.hidden = false;
    place(this.divider, divider);
    place(panel, video);
    picture.style.height = `${Math.max(0, video.height - AROUND)}px`;
    for (const element of canvases()) place(element, canvas);
    this.page.setProperty('--vr', `${Math.max(0, room.width - map.left - map.width)}px`);
    this.page.setProperty('--vt', `${Math.max(0, map.top - room.top)}px`);
    this.page.setProperty('--pt', `${map.top}px`);

    const bars = document.getElementById('bottom')?.getBoundingClientRect();
    const { left = 0, top = 0, width = 0, height = 0 } = bars ?? {};
    const barsBox = bars ? { left, top: top - BARS_GAP, width, height } : null;
    const panes = JSON.stringify([canvas, clear]);
    const isDragged = this.pointer !== null;
    paned(coveredEdges(canvas, clear, room.top, barsBox), !isDragged && panes !== this.panes);
    if (!isDragged) this.panes = panes;
  }

  /** The window is the map's again. */
  end(): void {
    if (!this.mode) return;
    const { panel, paned } = this.options;
    this.mode = null;
    this.pointer = null;
    this.panes = '';
    document.body.classList.remove('vsplit', 'vtight');
    this.divider.hidden = true;
    for (const element of [panel, ...canvases()]) place(element, null);
    for (const property of ['--vr', '--vt', '--pt']) this.page.removeProperty(property);
    paned(null, true);
  }

  /** As if nobody had moved the divider yet. */
  forget(): void {
    for (const mode of ['beside', 'above'] as const) {
      this.shares[mode] = null;
      removeStored(KEYS[mode]);
    }
    this.panes = '';
  }

  dispose(): void {
    this.end();
    this.divider.remove();
  }

  private drop(): void {
    this.pointer = null;
    if (!this.mode) return;
    const share = this.shares[this.mode];
    if (share === null) removeStored(KEYS[this.mode]);
    else writeStored(KEYS[this.mode], String(Math.round(share * PLACES) / PLACES));
    this.apply();
  }

  private room(): SplitRoom {
    const { width, height } = window.visualViewport ?? { width: innerWidth, height: innerHeight };
    const top = document.getElementById('top')?.getBoundingClientRect().bottom ?? 0;
    return {
      width: Math.round(width),
      height: Math.round(height),
      top: Math.round(top),
      aspect: this.options.aspect(),
    };
  }
}

function canvases(): HTMLElement[] {
  return CANVASES.flatMap((id) => document.getElementById(id) ?? []);
}

function place({ style }: HTMLElement, rect: Rect | null): void {
  for (const side of ['left', 'top', 'width', 'height'] as const) {
    style[side] = rect ? `${rect[side]}px` : '';
  }
}

function readShare(mode: SplitMode): number | null {
  return cleanShare(finiteNumber(readStored(KEYS[mode])) ?? 0);
}
