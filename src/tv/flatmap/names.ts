import type { BoardRow } from '#broadcast/board';
import { layoutTags, type TagItem, type TagPlace } from '#broadcast/race/taglayout';

/** Px of the 1920 × 1080 design; `clear`: kept free round a hull's middle. */
const TAG = { height: 38, text: 25, pad: 10, chip: 8, above: 14, clear: 12 };
const GROUND = 'rgb(5 24 34 / 86%)';
const INK = '#f4fafb';
const ACCENT = '#ffb454';
/** Boats without a place are named after those that have one. */
const UNRANKED = 100;

interface Name extends TagItem {
  text: string;
  colour: string;
  hull: Rect;
}

type Rect = [x0: number, y0: number, x1: number, y1: number];

/** The boats' names on the map. No name covers a boat: where they crowd, only the first ones have room. */
export class MapNames {
  private readonly all = new Map<string, Name>();
  private readonly places = new Map<string, TagPlace>();
  private readonly names: Name[] = [];
  private readonly hulls: Rect[] = [];
  private scale = 1;

  begin(g: CanvasRenderingContext2D, s: number): void {
    this.scale = s;
    this.names.length = this.hulls.length = 0;
    g.font = `650 ${TAG.text * s}px Bricolage, sans-serif`;
    g.textAlign = 'left';
    g.textBaseline = 'middle';
  }

  /** Names the boat at a point of the map. */
  add(g: CanvasRenderingContext2D, boat: BoardRow, colour: string, x: number, y: number): void {
    const { names, hulls, scale: s } = this;
    const { boat_id: id, name, rank, status } = boat;
    const hasPlace = !!rank && (status === 'racing' || status === 'finished');
    const one = this.all.get(id) ?? { id, text: '', colour, x, y, w: 0, h: 0, prio: 0, hull: [0, 0, 0, 0] };
    this.all.set(id, one);
    one.text = hasPlace ? `${rank}  ${name}` : name;
    one.prio = hasPlace ? rank : UNRANKED;
    one.colour = colour;
    one.x = x;
    one.y = y - TAG.above * s;
    one.w = g.measureText(one.text).width + 2 * (TAG.pad + TAG.chip) * s;
    one.h = TAG.height * s;
    const { hull } = one;
    hull[0] = x - TAG.clear * s;
    hull[1] = y - TAG.clear * s;
    hull[2] = x + TAG.clear * s;
    hull[3] = y + TAG.clear * s;
    names.push(one);
    hulls.push(hull);
  }

  draw(g: CanvasRenderingContext2D, width: number, height: number): void {
    const { names, hulls, places, scale: s } = this;
    layoutTags(names, hulls, width, height, 0, places);
    for (const { id, text, colour, prio, w, h } of names) {
      const { x, y, mode } = places.get(id)!;
      if (mode !== 'tag') continue;
      g.fillStyle = GROUND;
      g.fillRect(x, y, w, h);
      g.fillStyle = colour;
      g.fillRect(x + TAG.pad * s, y + h * 0.2, TAG.chip * s, h * 0.6);
      g.fillStyle = prio === 1 ? ACCENT : INK;
      g.fillText(text, x + (TAG.pad + 2 * TAG.chip) * s, y + h / 2 + s);
    }
  }
}
