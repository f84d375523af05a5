import { roundRect } from '#base/roundrect';
import type { FleetBoat } from '#world/fleet/boats';
import { overlap } from '#world/fleet/labels/layout';
import type { ScreenBox } from '#world/fleet/types';
import { fitText } from './fittext';
import { isMark, markerColour } from './markers';
import type { DrawnMap } from './overlay';
import type { MapGround, MapHit, Reserve } from './types';

const PILL = { height: 18, padding: 6, gap: 5, middle: 9.5, line: 1.5 };
/** The tap area reaches so far above and below the pill, and is so wide at least, px. */
const TAP = { over: 11, leastWidth: 40 };
const LONGEST_NAME = 128;
/** Where a label may stand: right or left of the arrow, at one of these heights, in this order. Px. */
const ASIDE = 13;
const HEIGHTS = [-18, 4, -40, 26];
/** Between my label and what covers the map, px. */
const EDGE = 5;
const SPOTS = 2 * HEIGHTS.length;
/** Labels keep `reach` px from the middle of any boat's arrow. One that has its place already lets boats come nearer
 *  by `slack` before it moves. */
const ARROW = { reach: 11, slack: 5 };

const STYLE = {
  mine: { name: font(700, 12), suffix: font(700, 11), pill: 'rgba(120, 70, 0, .88)' },
  other: { name: font(600, 12), suffix: font(500, 11), pill: 'rgba(6, 32, 43, .8)' },
};
const NO_TEXTS: readonly ScreenBox[] = [];
const COLOUR = { name: '#fff', suffix: '#ffd27a', stale: 'rgba(255, 255, 255, .5)' };

/** A boat's label, kept from frame to frame with its words as measured last. */
interface MapLabel extends MapHit {
  isMine: boolean;
  isMark: boolean;
  name: string;
  suffix: string;
  isStale: boolean;
  colour: string;
  /** The name as it is shown, and its width. */
  shownName: string;
  nameWidth: number;
  width: number;
  /** With the margins that keep fingers apart. */
  box: ScreenBox;
  area: ScreenBox;
  /** Which of the places it has; −1 for none. */
  spot: number;
}

/** The boats' names, never one on top of another; mine is always there. */
export class MapLabels {
  private readonly kept = new Map<string, MapLabel>();
  private readonly placed: MapLabel[] = [];
  private readonly around: MapLabel[] = [];
  private boxes: readonly ScreenBox[] = [];
  private texts: readonly ScreenBox[] = [];
  private ground!: MapGround;
  private reserve!: Readonly<Reserve>;

  /** Writes the boats to tap into the map's `hits`, and finds room for their names; the last boat chooses first. */
  place(g: CanvasRenderingContext2D, boats: readonly FleetBoat[], map: DrawnMap, ground: MapGround): void {
    const { placed } = this;
    const { cx, cz, mpp, w, h } = ground;
    this.boxes = map.boxes;
    this.texts = map.extras?.texts ?? NO_TEXTS;
    this.ground = ground;
    this.reserve = map.reserve;
    placed.length = 0;
    this.around.length = 0;
    map.hits.length = 0;
    for (const b of boats) {
      const label = this.labelOf(b.info.id);
      label.x = (b.root.position.x - cx) / mpp + w / 2;
      label.y = (b.root.position.z - cz) / mpp + h / 2;
      label.r = null;
      label.isMark = isMark(b);
      this.around.push(label);
      map.hits.push(label);
    }
    if (!map.showLabels) return;
    // A mark's name stands still, and boats come to it from all sides.
    this.placeNames(g, boats, map.myId, true);
    this.placeNames(g, boats, map.myId, false);
  }

  private placeNames(
    g: CanvasRenderingContext2D,
    boats: readonly FleetBoat[],
    myId: string | null,
    marks: boolean,
  ): void {
    for (let i = boats.length - 1; i >= 0; i--) {
      const b = boats[i]!;
      const isMine = b.info.id === myId;
      if ((isMark(b) && !isMine) !== marks) continue;
      const label = this.labelOf(b.info.id);
      write(g, label, b, isMine);
      label.spot = this.findSpot(label);
      if (label.spot < 0) continue;
      const [left, top, right, bottom] = this.putAt(label, label.spot);
      const aside = Math.max(0, (TAP.leastWidth - label.width) / 2);
      setBox(label.area, left - aside, top, right + aside, bottom);
      label.r = label.area;
      this.placed.push(label);
    }
  }

  draw(g: CanvasRenderingContext2D): void {
    g.textAlign = 'left';
    g.textBaseline = 'middle';
    g.lineWidth = PILL.line;
    for (const { box, isMine, shownName, suffix, isStale, nameWidth, width, colour } of this.placed) {
      const style = isMine ? STYLE.mine : STYLE.other;
      const [x, top] = box;
      const y = top + TAP.over;
      roundRect(g, x, y, width, PILL.height, PILL.height / 2);
      g.fillStyle = style.pill;
      g.fill();
      g.strokeStyle = colour;
      g.stroke();
      g.font = style.name;
      g.fillStyle = COLOUR.name;
      g.fillText(shownName, x + PILL.padding, y + PILL.middle);
      if (!suffix) continue;
      g.font = style.suffix;
      g.fillStyle = isStale ? COLOUR.stale : COLOUR.suffix;
      g.fillText(suffix, x + PILL.padding + nameWidth + PILL.gap, y + PILL.middle);
    }
  }

  /** A free place where the label covers no boat, if possible the one it has; −1 for none. Mine rather covers some,
   *  as few as it can, than vanishes. */
  private findSpot(label: MapLabel): number {
    let best = -1;
    let least = label.isMine ? Number.POSITIVE_INFINITY : 1;
    if (label.spot >= 0 && this.isFree(label, label.spot)) {
      const covered = this.coveredBy(label, ARROW.reach - ARROW.slack);
      if (covered < least) {
        best = label.spot;
        least = covered;
      }
    }
    for (let spot = 0; spot < SPOTS && least > 0; spot++) {
      if (!this.isFree(label, spot)) continue;
      const covered = this.coveredBy(label, ARROW.reach);
      if (covered >= least) continue;
      best = spot;
      least = covered;
    }
    return best < 0 && label.isMine ? 0 : best;
  }

  /** Whether a place overlaps neither the page's boxes nor the map's texts nor other labels. */
  private isFree(label: MapLabel, spot: number): boolean {
    const box = this.putAt(label, spot);
    for (const other of this.boxes) if (overlap(box, other)) return false;
    for (const other of this.texts) if (overlap(box, other)) return false;
    for (const other of this.placed) if (overlap(box, other.box)) return false;
    return true;
  }

  /** Arrows under the label where it was put last. A label that the map's edge cuts off counts as if it covered all. */
  private coveredBy({ box: [left, tapTop, right, tapBottom] }: MapLabel, reach: number): number {
    const { w, h } = this.ground;
    const top = tapTop + TAP.over;
    const bottom = tapBottom - TAP.over;
    let covered = left < 0 || top < 0 || right > w || bottom > h ? this.around.length : 0;
    for (const { x, y, isMark } of this.around) {
      const far = isMark ? ARROW.reach : reach;
      if (x > left - far && x < right + far && y > top - far && y < bottom + far) covered++;
    }
    return covered;
  }

  private putAt({ box, x, y, width, isMine }: MapLabel, spot: number): ScreenBox {
    let left = spot < HEIGHTS.length ? x + ASIDE : x - ASIDE - width;
    if (isMine) left = this.keepFree(left, width, x);
    const top = y + HEIGHTS[spot % HEIGHTS.length]! - TAP.over;
    setBox(box, left, top, left + width, top + PILL.height + 2 * TAP.over);
    return box;
  }

  /** Where a label at that place can be read whole, as long as its boat is in what is free of the map. */
  private keepFree(left: number, width: number, boatX: number): number {
    const from = this.reserve.left + EDGE;
    const to = this.ground.w - this.reserve.right - EDGE;
    return boatX < from || boatX > to ? left : Math.max(from, Math.min(left, to - width));
  }

  private labelOf(id: string): MapLabel {
    let label = this.kept.get(id);
    if (!label) {
      label = {
        id,
        x: 0,
        y: 0,
        r: null,
        isMine: false,
        isMark: false,
        name: '',
        suffix: '',
        isStale: false,
        colour: '',
        shownName: '',
        nameWidth: 0,
        width: 0,
        box: [0, 0, 0, 0],
        area: [0, 0, 0, 0],
        spot: -1,
      };
      this.kept.set(id, label);
    }
    return label;
  }
}

/** Measures words only when they have changed. */
function write(g: CanvasRenderingContext2D, label: MapLabel, b: FleetBoat, isMine: boolean): void {
  const { info, sfx, sfxStale } = b;
  label.isStale = sfxStale;
  label.colour = markerColour(b);
  if (label.width && label.name === info.name && label.suffix === sfx && label.isMine === isMine) return;
  const style = isMine ? STYLE.mine : STYLE.other;
  label.isMine = isMine;
  label.name = info.name;
  label.suffix = sfx;
  g.font = style.name;
  label.shownName = fitText(g, info.name, LONGEST_NAME);
  label.nameWidth = g.measureText(label.shownName).width;
  label.width = label.nameWidth + 2 * PILL.padding;
  if (!sfx) return;
  g.font = style.suffix;
  label.width += PILL.gap + g.measureText(sfx).width;
}

function setBox(box: ScreenBox, left: number, top: number, right: number, bottom: number): void {
  box[0] = left;
  box[1] = top;
  box[2] = right;
  box[3] = bottom;
}

function font(weight: number, px: number): string {
  return `${weight} ${px}px system-ui, sans-serif`;
}
