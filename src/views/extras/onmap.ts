import { lossLabel, type Manoeuvre } from '#session/manoeuvres';
import type { ScenePoint, ToPx } from '../types';
import { BUOY_COLOUR } from './buoys';
import { FLAG_COLOURS } from './flags';
import { LINE_COLOURS } from './lines';
import { RINGS_M } from './rings';

/** px from here on. */
const FONT = '600 11px system-ui, -apple-system, "Segoe UI", Roboto, sans-serif';
const OUTLINE = { width: 3, colour: 'rgb(0 0 0 / 60%)' };
const LEAST_RING = 6;
const RING = { dash: [5, 4], width: 1.2, colour: 'rgb(255 255 255 / 75%)' };
const LINE = { dash: [7, 5], width: 2, text: [6, -8] };
const FLAG = { top: 6, side: 5, foot: 4, edge: 1.5, text: [8, -4] };
/** Texts nearer than this would cover one another. */
const TEXT_ROOM = { x: 34, y: 14 };
const MARK = { radius: 6, edge: 1.5, text: 9, colour: '#ffd2b0' };
const SOLID: number[] = [];

const scratchTexts: number[] = [];

/** The course and what stands round the viewer's boat, as drawn on the 2D map. */
export class MapPen {
  constructor(
    private readonly g: CanvasRenderingContext2D,
    private readonly sx: ToPx,
    private readonly sy: ToPx,
    private readonly mpp: number,
  ) {
    g.font = FONT;
    g.textAlign = 'left';
    g.textBaseline = 'middle';
    g.lineJoin = 'round';
  }

  rings(x: number, z: number): void {
    const { g } = this;
    const centreX = this.sx(x);
    const centreY = this.sy(z);
    let lastAside = Number.POSITIVE_INFINITY;
    for (let i = RINGS_M.length - 1; i >= 0; i--) {
      const metres = RINGS_M[i]!;
      const radius = metres / this.mpp;
      if (radius < LEAST_RING) break;
      g.beginPath();
      g.arc(centreX, centreY, radius, 0, 2 * Math.PI);
      this.stroke(RING.colour, RING.width, RING.dash);
      const aside = radius * Math.SQRT1_2;
      if (lastAside - aside < TEXT_ROOM.y) continue;
      lastAside = aside;
      this.text(`${metres} m`, centreX + aside + 3, centreY - aside - 4, '#ffffff');
    }
  }

  /** The texts of later ones keep their place. */
  flags(manoeuvres: readonly Manoeuvre[]): void {
    const { g } = this;
    scratchTexts.length = 0;
    for (let i = manoeuvres.length - 1; i >= 0; i--) {
      const manoeuvre = manoeuvres[i]!;
      const x = this.sx(manoeuvre.x);
      const y = this.sy(manoeuvre.z);
      g.beginPath();
      g.moveTo(x, y - FLAG.top);
      g.lineTo(x + FLAG.side, y + FLAG.foot);
      g.lineTo(x - FLAG.side, y + FLAG.foot);
      g.closePath();
      g.fillStyle = FLAG_COLOURS[manoeuvre.kind];
      g.fill();
      this.stroke(OUTLINE.colour, FLAG.edge);
      if (!hasRoom(x, y)) continue;
      scratchTexts.push(x, y);
      this.text(lossLabel(manoeuvre), x + FLAG.text[0]!, y + FLAG.text[1]!, FLAG_COLOURS[manoeuvre.kind]);
    }
  }

  line(kind: keyof typeof LINE_COLOURS, a: ScenePoint, b: ScenePoint, text: string): void {
    const { g } = this;
    const [fromX, fromY, toX, toY] = [this.sx(a[0]), this.sy(a[1]), this.sx(b[0]), this.sy(b[1])];
    g.beginPath();
    g.moveTo(fromX, fromY);
    g.lineTo(toX, toY);
    this.stroke(LINE_COLOURS[kind], LINE.width, LINE.dash);
    if (text)
      this.text(text, (fromX + toX) / 2 + LINE.text[0]!, (fromY + toY) / 2 + LINE.text[1]!, '#ffffff');
  }

  mark(name: string, at: ScenePoint): void {
    const { g } = this;
    const x = this.sx(at[0]);
    const y = this.sy(at[1]);
    g.beginPath();
    g.arc(x, y, MARK.radius, 0, 2 * Math.PI);
    g.fillStyle = BUOY_COLOUR;
    g.fill();
    this.stroke('#ffffff', MARK.edge);
    this.text(name, x + MARK.text, y, MARK.colour);
  }

  private stroke(colour: string, width: number, dash = SOLID): void {
    const { g } = this;
    g.strokeStyle = colour;
    g.lineWidth = width;
    g.setLineDash(dash);
    g.stroke();
  }

  private text(text: string, x: number, y: number, colour: string): void {
    const { g } = this;
    g.strokeStyle = OUTLINE.colour;
    g.lineWidth = OUTLINE.width;
    g.setLineDash(SOLID);
    g.strokeText(text, x, y);
    g.fillStyle = colour;
    g.fillText(text, x, y);
  }
}

function hasRoom(x: number, y: number): boolean {
  for (let i = 0; i < scratchTexts.length; i += 2) {
    const isNear =
      Math.abs(scratchTexts[i]! - x) < TEXT_ROOM.x && Math.abs(scratchTexts[i + 1]! - y) < TEXT_ROOM.y;
    if (isNear) return false;
  }
  return true;
}
