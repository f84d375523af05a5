import { make } from '#base/elements';
import { finiteNumber } from '#base/numbers';
import { readStored, removeStored, writeStored } from '#base/storage';
import { AROUND } from './floating';
import {
  cleanShare,
  leavesMap,
  type Rect,
  type SplitMode,
  type SplitRoom,
  shareAt,
  splitMode,
  splitPanes,
} from './split';
import './split.css';

/** The boat's numbers beside the clip, wherever there is room for them. */
export interface StatsPlace {
  /** `isStrip`: a low one across the window. */
  show(rect: Rect, isStrip: boolean): void;
  hide(): void;
}

export interface SplitterOptions {
  stats: StatsPlace;
  panel: HTMLElement;
  picture: HTMLElement;
  aspect(): number;
  /** Whether a sheet stands on the window's lower half: beside a clip, nothing would be left of the map. */
  hasSheetBelow(): boolean;
  /** The map has another place, or the whole window again. */
  divided(): void;
  /** The viewer wants it otherwise: `apply` is to be called. */
  changed(): void;
}

/** The 3D picture, and what lies over it and over the map. */
const CANVASES = ['gl', 'map2d', 'labels'];
const KEYS: Record<SplitMode, string> = { beside: 've3d.vsplit.wide', above: 've3d.vsplit.narrow' };
const STATS_KEYS: Record<SplitMode, string> = { beside: 've3d.vstats.wide', above: 've3d.vstats.narrow' };
const FOLDED = '0';
const PLACES = 1e4;

/** Divides the window between the map and the player, with a bar between them to drag. */
export class Splitter {
  /** Elements that stand over the map follow it by the properties that are set here. */
  private readonly page = document.documentElement.style;
  private readonly divider = make('div', { id: 'vsplit', hidden: true });
  private readonly shares = { beside: readShare('beside'), above: readShare('above') };
  private readonly wantsStats = { beside: readWantsStats('beside'), above: readWantsStats('above') };
  private hasStatsRoom = false;
  private mode: SplitMode | null = null;
  private pointer: number | null = null;
  private places = '';

  constructor(private readonly options: SplitterOptions) {
    const { divider } = this;
    divider.dataset.covers = '';
    document.body.append(divider);
    divider.addEventListener('pointerdown', (event) => {
      event.preventDefault();
      this.pointer = event.pointerId;
      divider.setPointerCapture(event.pointerId);
    });
    divider.addEventListener('pointermove', ({ pointerId, clientX, clientY }) => {
      if (pointerId !== this.pointer || !this.mode) return;
      this.shares[this.mode] = shareAt(this.mode, this.room(), clientX, clientY);
      this.options.changed();
    });
    for (const end of ['pointerup', 'pointercancel'] as const) {
      divider.addEventListener(end, ({ pointerId }) => pointerId === this.pointer && this.drop());
    }
  }

  apply(): void {
    const room = this.room();
    const mode = splitMode(room.width, room.height);
    const roomy = splitPanes(mode, room, this.shares[mode], true);
    const panes = this.wantsStats[mode] ? roomy : splitPanes(mode, room, this.shares[mode]);
    if (this.options.hasSheetBelow() || !leavesMap(panes, room)) {
      this.end();
      this.options.panel.classList.add('away');
      return;
    }
    const { video, divider, stats, map, canvas } = panes;
    const { panel, picture, divided } = this.options;
    panel.classList.remove('away');
    this.mode = mode;
    this.hasStatsRoom = !!roomy.stats;
    if (stats) this.options.stats.show(stats, mode === 'above');
    else this.options.stats.hide();
    document.body.classList.add('vsplit');
    this.divider.className = mode;
    this.divider.hidden = false;
    place(this.divider, divider);
    place(panel, video);
    picture.style.height = `${Math.max(0, video.height - AROUND)}px`;
    for (const element of canvases()) place(element, canvas);
    this.page.setProperty('--vr', `${Math.max(0, room.width - map.left - map.width)}px`);
    if (this.pointer !== null) return;
    const places = JSON.stringify([map, canvas]);
    if (places === this.places) return;
    this.places = places;
    divided();
  }

  /** The viewer folded them away here, and there is room to bring them back. */
  get hasFoldedStats(): boolean {
    return this.mode !== null && this.hasStatsRoom && !this.wantsStats[this.mode];
  }

  /** Answers whether there is room for them at all. */
  toggleStats(): boolean {
    const { mode } = this;
    if (!mode || !this.hasStatsRoom) return false;
    this.wantsStats[mode] = !this.wantsStats[mode];
    if (this.wantsStats[mode]) removeStored(STATS_KEYS[mode]);
    else writeStored(STATS_KEYS[mode], FOLDED);
    return true;
  }

  /** The window is the map's again. */
  end(): void {
    const { panel, divided, stats } = this.options;
    panel.classList.remove('away');
    if (!this.mode) return;
    this.mode = null;
    this.pointer = null;
    this.places = '';
    stats.hide();
    document.body.classList.remove('vsplit');
    this.divider.hidden = true;
    for (const element of [panel, ...canvases()]) place(element, null);
    this.page.removeProperty('--vr');
    divided();
  }

  /** As if nobody had moved or folded anything yet. */
  forget(): void {
    for (const mode of ['beside', 'above'] as const) {
      this.shares[mode] = null;
      this.wantsStats[mode] = true;
      removeStored(KEYS[mode]);
      removeStored(STATS_KEYS[mode]);
    }
    this.places = '';
  }

  private drop(): void {
    this.pointer = null;
    if (!this.mode) return;
    const share = this.shares[this.mode];
    if (share === null) removeStored(KEYS[this.mode]);
    else writeStored(KEYS[this.mode], String(Math.round(share * PLACES) / PLACES));
    this.options.changed();
  }

  private room(): SplitRoom {
    const { width, height } = window.visualViewport ?? { width: innerWidth, height: innerHeight };
    const top = document.getElementById('top')?.getBoundingClientRect().bottom ?? 0;
    return {
      width: Math.round(width),
      height: Math.round(height),
      top: Math.round(top),
      left: Number.parseFloat(this.page.getPropertyValue('--pl')) || 0,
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

function readWantsStats(mode: SplitMode): boolean {
  return readStored(STATS_KEYS[mode]) !== FOLDED;
}
