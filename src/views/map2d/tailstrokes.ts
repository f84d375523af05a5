import type { FleetBoat } from '#world/fleet/boats';
import { type DrawnTails, MapTail } from './maptail';
import type { MapGround } from './types';

const EDGE = { width: 5, colour: 'rgba(0, 0, 0, .35)' };
const LINE_WIDTH = 3;
/** Tracks are read again in turns, one boat in so many a frame, and those that are older than this, in wall ms or in
 *  ms of the replay, at once. */
const READ = { turns: 8, wallMs: 150, replayMs: 500 };

/** Draws the boats' tails with few strokes: one for the dark edge, one for each colour and opacity of the line. */
export class TailStrokes {
  private readonly kept = new Map<string, MapTail>();
  private turn = 0;
  /** The corners of the tail being drawn, overlay px. */
  private readonly xs: number[] = [];
  private readonly ys: number[] = [];

  draw(
    g: CanvasRenderingContext2D,
    tails: DrawnTails,
    boats: Iterable<FleetBoat>,
    ground: MapGround,
    t: number,
  ): void {
    const now = performance.now();
    this.turn++;
    g.lineJoin = 'round';
    g.lineCap = 'butt';
    let i = 0;
    for (const b of boats) {
      i++;
      if (!b.visible) continue;
      const tail = this.tailOf(b.info.id);
      const isOld = now - tail.readAt > READ.wallMs || !(t >= tail.t && t - tail.t < READ.replayMs);
      if (isOld || (this.turn + i) % READ.turns === 0) tail.read(tails, b.info.color, ground.mpp, t, now);
      if (tail.count < 2) continue;
      this.project(tail, b, ground);
      this.drawEdge(g, tail);
      this.drawLine(g, tail);
    }
    g.globalAlpha = 1;
  }

  private tailOf(id: string): MapTail {
    let tail = this.kept.get(id);
    if (!tail) {
      tail = new MapTail(id);
      this.kept.set(id, tail);
    }
    return tail;
  }

  private project(tail: MapTail, { root }: FleetBoat, { cx, cz, mpp, w, h }: MapGround): void {
    const { xs, zs, count, isLive } = tail;
    if (isLive) {
      xs[count - 1] = root.position.x;
      zs[count - 1] = root.position.z;
    }
    for (let i = 0; i < count; i++) {
      this.xs[i] = (xs[i]! - cx) / mpp + w / 2;
      this.ys[i] = (zs[i]! - cz) / mpp + h / 2;
    }
  }

  private drawEdge(g: CanvasRenderingContext2D, { count }: MapTail): void {
    const { xs, ys } = this;
    g.globalAlpha = 1;
    g.lineWidth = EDGE.width;
    g.strokeStyle = EDGE.colour;
    g.beginPath();
    let isDown = false;
    for (let i = 0; i < count; i++) {
      const isThere = !Number.isNaN(xs[i]!);
      if (isThere && isDown) g.lineTo(xs[i]!, ys[i]!);
      else if (isThere) g.moveTo(xs[i]!, ys[i]!);
      isDown = isThere;
    }
    g.stroke();
  }

  private drawLine(g: CanvasRenderingContext2D, { opacities, colours, count }: MapTail): void {
    const { xs, ys } = this;
    g.lineWidth = LINE_WIDTH;
    let isDown = false;
    for (let i = 1; i < count; i++) {
      const from = i - 1;
      const isThere = !Number.isNaN(xs[from]! + xs[i]!);
      const isAsBefore = colours[from] === colours[from - 1] && opacities[from] === opacities[from - 1];
      if (isDown && !(isThere && isAsBefore)) {
        g.stroke();
        isDown = false;
      }
      if (!isThere) continue;
      if (!isDown) {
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
