import type { FleetBoat } from '#world/fleet/boats';
import type { PointTaker, Tails } from '../tails';
import type { MapGround } from './types';

type DrawnTails = Pick<Tails, 'eachPoint' | 'cssColor'>;

const MAX_POINTS = 400;
const EDGE = { width: 5, colour: 'rgba(0, 0, 0, .35)' };
const LINE_WIDTH = 3;
/** The oldest end keeps what is left of it. Rounded to so many steps, one stroke covers many points. */
const FADE = { by: 0.85, steps: 12 };
/** Boats sail straight most of the time: points this near to the line are left out, px. */
const TOLERANCE = 0.4;

/** Draws tails with few points and few strokes: one for the dark edge, one for each colour and opacity of the line. */
export class TailStrokes {
  /** The corners of the tail being drawn, in arrays that are kept; a break's x is not a number. Colour and opacity are
   *  those of the line from a corner on. */
  private readonly xs: number[] = [];
  private readonly ys: number[] = [];
  private readonly opacities: number[] = [];
  private readonly colours: string[] = [];
  private count = 0;
  /** Where the line from the last but one corner leads, as a unit vector: the last one may still move along it. */
  private toX = 0;
  private toY = 0;

  private tails!: DrawnTails;
  private id = '';
  private own = '';
  private ground!: MapGround;

  private readonly take: PointTaker = (sceneX, sceneZ, age, index, _isNow, isHead) => {
    const { cx, cz, mpp, w, h } = this.ground;
    const x = (sceneX - cx) / mpp + w / 2;
    const y = (sceneZ - cz) / mpp + h / 2;
    const opacity = Math.round((1 - FADE.by * age) * FADE.steps) / FADE.steps;
    const colour = this.tails.cssColor(this.id, index, this.own, isHead);
    const at = this.extendsLine(x, y) ? this.count - 1 : this.count;
    this.count = at + 1;
    this.xs[at] = x;
    this.ys[at] = y;
    this.opacities[at] = opacity;
    this.colours[at] = colour;
  };

  draw(
    g: CanvasRenderingContext2D,
    tails: DrawnTails,
    { info: { id, color } }: FleetBoat,
    ground: MapGround,
    t: number,
  ): void {
    this.tails = tails;
    this.id = id;
    this.own = color;
    this.ground = ground;
    this.count = 0;
    tails.eachPoint(id, t, MAX_POINTS, this.take);
    if (this.count < 2) return;
    g.lineJoin = 'round';
    g.lineCap = 'butt';
    this.drawEdge(g);
    this.drawLine(g);
    g.globalAlpha = 1;
  }

  /** Whether the last corner can move on to a point: it looks like the one before it, and all lie in a line. */
  private extendsLine(x: number, y: number): boolean {
    const { xs, ys, opacities, colours, count } = this;
    const last = count - 1;
    const from = count - 2;
    if (last < 0) return false;
    if (from >= 0 && opacities[last] === opacities[from] && colours[last] === colours[from]) {
      const dx = x - xs[from]!;
      const dy = y - ys[from]!;
      const isOnLine = Math.abs(dx * this.toY - dy * this.toX) < TOLERANCE;
      const isAhead = (x - xs[last]!) * this.toX + (y - ys[last]!) * this.toY >= 0;
      if (isOnLine && isAhead) return true;
    }
    const dx = x - xs[last]!;
    const dy = y - ys[last]!;
    const length = Math.sqrt(dx * dx + dy * dy) || 1;
    this.toX = dx / length;
    this.toY = dy / length;
    return false;
  }

  private drawEdge(g: CanvasRenderingContext2D): void {
    const { xs, ys, count } = this;
    g.lineWidth = EDGE.width;
    g.strokeStyle = EDGE.colour;
    g.beginPath();
    for (let i = 0, isDown = false; i < count; i++) {
      const x = xs[i]!;
      if (isDown) g.lineTo(x, ys[i]!);
      else g.moveTo(x, ys[i]!);
      isDown = !Number.isNaN(x);
    }
    g.stroke();
  }

  private drawLine(g: CanvasRenderingContext2D): void {
    const { xs, ys, opacities, colours, count } = this;
    g.lineWidth = LINE_WIDTH;
    let isDown = false;
    for (let i = 1; i < count; i++) {
      const from = i - 1;
      if (Number.isNaN(xs[from]!) || Number.isNaN(xs[i]!)) {
        if (isDown) g.stroke();
        isDown = false;
        continue;
      }
      if (!isDown || colours[from] !== colours[from - 1] || opacities[from] !== opacities[from - 1]) {
        if (isDown) g.stroke();
        isDown = true;
        g.strokeStyle = colours[from]!;
        g.globalAlpha = opacities[from]!;
        g.beginPath();
        g.moveTo(xs[from]!, ys[from]!);
      }
      g.lineTo(xs[i]!, ys[i]!);
    }
    if (isDown) g.stroke();
  }
}
