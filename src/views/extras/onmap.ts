/*
 * Draws lines, marks, flags and rings on a 2D canvas, turning scene metres into px with the `sx`
 * and `sy` handed to `begin`. That call must come first in every picture, as it also empties the
 * list of taken boxes and sets the font. Each text then goes through `text`, which tests it
 * against the boxes taken so far, so the order of calls decides which texts stay. Shapes are drawn
 * whether or not their text fits.
 */
import { lossLabel, type Manoeuvre } from '#session/manoeuvres';
import { overlap } from '#world/fleet/labels/layout';
import type { ScreenBox } from '#world/fleet/types';
import type { ScenePoint, ToPx } from '../types';
import { BUOY_COLOUR } from './buoys';
import { FLAG_COLOURS } from './flags';
import { LINE_COLOURS } from './lines';
import { RINGS_M } from './rings';

/** px from here on. */
const FONT = '600 11px system-ui, -apple-system, "Segoe UI", Roboto, sans-serif';
/** A letter's width, nearly enough, and a line's height. */
const TEXT = { letter: 6.5, height: 14 };
const OUTLINE = { width: 3, colour: 'rgb(0 0 0 / 60%)' };
const LEAST_RING = 6;
const RING = { dash: [5, 4], width: 1.2, colour: 'rgb(255 255 255 / 75%)' };
const LINE = { dash: [7, 5], width: 2, text: [6, -8] };
const FLAG = { top: 6, side: 5, foot: 4, edge: 1.5, text: [8, -4] };
const MARK = { radius: 6, edge: 1.5, text: 9, colour: '#ffd2b0' };
const SOLID: number[] = [];

/** Draws the course and what stands round the viewer's boat on the 2D map. A text that would cover an earlier one is
 *  left out. */
export class MapPen {
  /** The marks, and the texts that stand alone in the water, for boats' names to keep off. */
  readonly alone: ScreenBox[] = [];
  /**
   * Taken boxes, of which only the first `used` count. The arrays are reused from picture to
   * picture, and `alone` holds some of the same ones, so its boxes are good only until the next
   * `begin`.
   */
  private readonly boxes: ScreenBox[] = [];
  private used = 0;
  private g!: CanvasRenderingContext2D;
  private sx!: ToPx;
  private sy!: ToPx;
  private mpp = 1;

  begin(g: CanvasRenderingContext2D, sx: ToPx, sy: ToPx, mpp: number): void {
    this.g = g;
    this.sx = sx;
    this.sy = sy;
    this.mpp = mpp;
    this.used = 0;
    this.alone.length = 0;
    g.font = FONT;
    g.textAlign = 'left';
    g.textBaseline = 'middle';
    g.lineJoin = 'round';
  }

  line(kind: keyof typeof LINE_COLOURS, a: ScenePoint, b: ScenePoint, countdown: string): void {
    const { g, sx, sy } = this;
    g.beginPath();
    g.moveTo(sx(a[0]), sy(a[1]));
    g.lineTo(sx(b[0]), sy(b[1]));
    this.stroke(LINE_COLOURS[kind], LINE.width, LINE.dash);
    if (!countdown) return;
    const x = sx((a[0] + b[0]) / 2) + LINE.text[0]!;
    const y = sy((a[1] + b[1]) / 2) + LINE.text[1]!;
    this.textAlone(countdown, x, y);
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
    const box = this.text(name, x + MARK.text, y, MARK.colour);
    if (!box) return;
    // Widens the box to the disc's left edge. As `boxes` holds this very array, later texts keep
    // off the disc too.
    box[0] = x - MARK.radius;
    this.alone.push(box);
  }

  /** Draws the latest first: where texts would overlap, its own stays. */
  flags(manoeuvres: readonly Manoeuvre[]): void {
    const { g } = this;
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
      this.text(lossLabel(manoeuvre), x + FLAG.text[0]!, y + FLAG.text[1]!, FLAG_COLOURS[manoeuvre.kind]);
    }
  }

  rings(x: number, z: number): void {
    const { g } = this;
    const centreX = this.sx(x);
    const centreY = this.sy(z);
    for (let i = RINGS_M.length - 1; i >= 0; i--) {
      const metres = RINGS_M[i]!;
      const radius = metres / this.mpp;
      // The radii come largest first, so all that follow are smaller still: at 10 metres a px the
      // 100 m ring has 10 px and is drawn, while the 50 m ring has 5 and ends the loop.
      if (radius < LEAST_RING) break;
      g.beginPath();
      g.arc(centreX, centreY, radius, 0, 2 * Math.PI);
      this.stroke(RING.colour, RING.width, RING.dash);
      // Up and to the right at 45°, where the ring passes: a radius of 100 px gives about 71 px
      // each way.
      const aside = radius * Math.SQRT1_2;
      this.textAlone(`${metres} m`, centreX + aside + 3, centreY - aside - 4);
    }
  }

  private stroke(colour: string, width: number, dash = SOLID): void {
    const { g } = this;
    g.strokeStyle = colour;
    g.lineWidth = width;
    g.setLineDash(dash);
    g.stroke();
  }

  private textAlone(text: string, x: number, y: number): void {
    const box = this.text(text, x, y, '#ffffff');
    if (box) this.alone.push(box);
  }

  /** Answers where it stands; null when there was no room. */
  private text(text: string, x: number, y: number, colour: string): ScreenBox | null {
    const { g, boxes, used } = this;
    boxes[used] ??= [0, 0, 0, 0];
    const box = boxes[used]!;
    box[0] = x;
    box[1] = y - TEXT.height / 2;
    box[2] = x + TEXT.letter * text.length;
    box[3] = y + TEXT.height / 2;
    // A refused text leaves `used` as it is, so the next one overwrites its box.
    for (let i = 0; i < used; i++) if (overlap(box, boxes[i]!)) return null;
    this.used++;
    g.strokeStyle = OUTLINE.colour;
    g.lineWidth = OUTLINE.width;
    // The dash stays set on the context: after a dashed line the letters' outline would be broken,
    // too.
    g.setLineDash(SOLID);
    g.strokeText(text, x, y);
    g.fillStyle = colour;
    g.fillText(text, x, y);
    return box;
  }
}
