import { make } from '#base/elements';
import { escapeHtml } from '#base/html';
import type { BoardRow, RaceBoard } from '../board';
import type { Shot } from '../director/types';
import { kn } from '../race/speeds';
import { layoutTags, type ScreenRect, type TagItem, type TagPlace } from '../race/taglayout';
import type { FrameInfo } from '../types';
import { isRendered } from './clear';
import { Labels } from './labels';
import { isRanked } from './leaderboard';
import type { Overlay } from './overlay';
import type { PanelId } from './structure';
import { chip, short } from './words';

const PANELS: readonly PanelId[] = ['bc-strip', 'bc-lb', 'bc-side', 'bc-banner', 'bc-res'];
const MEASURE_EVERY = 500;

/** All in px of the design. */
const TAG = { letter: 15.5, beside: 34, height: 46, dot: 40 };
const NAME_LETTERS = 12;
/** Tenths of a knot by which a speed must have changed to be written anew. */
const SPEED_SLACK = 1;
/** Further boats are dots, metres; the first six ones only from the greater distance on. */
const FAR = { all: 1600, unranked: 700, ranks: 6 };
/** Boats without a rank come after the ranked ones, the nearest first. */
const UNRANKED = 50;

/** A boat's tag, and what was last written there. */
interface Tag extends TagItem {
  element: HTMLElement;
  rank: number;
  name: string;
  colour: string;
  /** Tenths of a knot, or −1. */
  speed: number;
  mode: TagPlace['mode'] | '';
  /** The frame in which it last had a boat. */
  frame: number;
}

/** Names the boats on the picture, and what else there is to name. */
export class Tags {
  private readonly tags = new Map<string, Tag>();
  private readonly places = new Map<string, TagPlace>();
  private readonly items: Tag[] = [];
  private readonly rows = new Map<string, BoardRow>();
  private readonly labels: Labels;
  private rowsOf: RaceBoard | null = null;
  private panels: ScreenRect[] = [];
  private measuredAt = Number.NEGATIVE_INFINITY;
  private frame = 0;
  private shot: Shot | null = null;

  constructor(private readonly overlay: Overlay) {
    this.labels = new Labels(overlay);
  }

  /** Answers the frame it has named; null while there is no picture to write on. */
  show(board: RaceBoard | null, now: number): FrameInfo | null {
    const { overlay, items, places } = this;
    const info = overlay.tvs.view3d() ? overlay.cast?.frameInfo() : null;
    overlay.show('bc-tags', !!info);
    if (!info) return null;
    if (now - this.measuredAt > MEASURE_EVERY) {
      this.measuredAt = now;
      this.measurePanels();
    }
    this.readRows(board);
    this.frame++;
    items.length = 0;
    // Another picture: whoever was pushed aside in the last one may have room now.
    if (info.shot !== this.shot) places.clear();
    this.shot = info.shot;
    for (const boat of info.boats) this.take(boat);
    const dot = TAG.dot * overlay.scale;
    layoutTags(items, this.panels, overlay.width, overlay.height, dot, places);
    for (const tag of items) write(tag, places.get(tag.id)!);
    this.drop();
    this.labels.show(info, this.panels, items, places);
    return info;
  }

  private readRows(board: RaceBoard | null): void {
    if (board === this.rowsOf) return;
    this.rowsOf = board;
    this.rows.clear();
    for (const row of board?.boats ?? []) this.rows.set(row.boat_id, row);
  }

  private take({ id, x, y, d, sog, box }: FrameInfo['boats'][number]): void {
    const { tvs, scale } = this.overlay;
    const row = this.rows.get(id);
    const isTraining = tvs.training();
    if (!row && !isTraining) return;
    const tag = this.tags.get(id) ?? this.make(id);
    const rank = (!isTraining && row && isRanked(row) && row.rank) || 0;
    const speed = steadySpeed(sog, tag.speed);
    const colour = tvs.colorOf(row ?? id);
    const name = row?.name ?? id;
    if (rank !== tag.rank || speed !== tag.speed || colour !== tag.colour || name !== tag.name) {
      Object.assign(tag, { rank, speed, colour, name, mode: '' });
    }
    const letters = (rank ? String(rank).length + 2 : 0) + Math.min(NAME_LETTERS, name.length) + 2;
    tag.x = x;
    tag.y = y;
    tag.w = ((letters + (speed < 0 ? 0 : speed < 100 ? 3 : 4)) * TAG.letter + TAG.beside) * scale;
    tag.h = TAG.height * scale;
    tag.prio = this.shot?.ids.includes(id) ? 0 : rank || UNRANKED + d / 1000;
    tag.far = d > FAR.all || (rank > FAR.ranks && d > FAR.unranked);
    tag.box = box;
    tag.frame = this.frame;
    this.items.push(tag);
  }

  private make(id: string): Tag {
    const element = make('div', { className: 'bc-tag hidden' });
    const text = { rank: 0, name: '', colour: '', speed: -1, mode: '' as const };
    const tag: Tag = { id, element, x: 0, y: 0, w: 0, h: 0, prio: 0, frame: 0, ...text };
    this.tags.set(id, tag);
    this.overlay.element('bc-tags').append(element);
    return tag;
  }

  private drop(): void {
    if (this.tags.size === this.items.length) return;
    for (const [id, tag] of this.tags) {
      if (tag.frame === this.frame) continue;
      tag.element.remove();
      this.tags.delete(id);
      this.places.delete(id);
    }
  }

  private measurePanels(): void {
    const { overlay } = this;
    const { left, top } = overlay.root.getBoundingClientRect();
    this.panels = PANELS.map((id) => overlay.element(id))
      .filter((panel) => isRendered(panel) && getComputedStyle(panel).opacity !== '0')
      .map((panel) => {
        const box = panel.getBoundingClientRect();
        return [box.left - left, box.top - top, box.right - left, box.bottom - top];
      });
  }
}

/** Tenths of a knot; a speed between two of them doesn't flicker. */
function steadySpeed(sog: number | null, shown: number): number {
  if (sog === null) return -1;
  const speed = 10 * kn(sog);
  return Math.abs(speed - shown) < SPEED_SLACK ? shown : Math.round(speed);
}

function write(tag: Tag, { x, y, mode }: TagPlace): void {
  const { element, rank, name, colour, speed } = tag;
  if (mode !== tag.mode) {
    tag.mode = mode;
    element.className = `bc-tag ${mode}${rank === 1 ? ' lead' : ''}`;
    const place = rank ? `<b class="tn">${rank}</b>` : '';
    const figures = speed < 0 ? '' : (speed / 10).toFixed(1);
    const words = `<span>${escapeHtml(short(name, NAME_LETTERS))}</span><span class="tn">${figures}</span>`;
    element.innerHTML = mode === 'tag' ? chip(colour) + place + words : place;
    element.style.setProperty('--c', colour);
  }
  element.style.transform = `translate(${Math.round(x)}px,${Math.round(y)}px)`;
}
