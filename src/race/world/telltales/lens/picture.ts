/*
 * Paints a sail's luff with its pairs of yarns onto a square canvas. Sizes are shares of the
 * picture, turned into px by a plan that is kept until the size or the placement changes. Each
 * picture is painted from back to front: sky, cloth, seams and mast, then the yarns and their
 * ties. The canvas context keeps its settings between calls, so each step sets the dash and
 * opacity that it changes for the next.
 */
import { clamp } from '#base/numbers';
import type { Placement } from '../placement';
import type { Telltales } from '../telltales';
import { SEGS, type Tail, tailPoints } from '../yarn';
import { type LensPlan, lensFrame } from './plan';

const COLORS = {
  sky: ['#cfe9f7', '#a9d3ea'],
  cloth: '#f7f2e4',
  seam: 'rgba(90, 90, 90, 0.22)',
  mast: '#8b949c',
  starboard: '#2fe36b',
  port: '#ff4d3d',
  tie: '#26323a',
} as const;

/** Shares of the picture's size. */
const MAST = { x: 0.08, width: 0.05 };
const LUFF = { x: 0.13, steps: 12, shake: 0.018 };
const SEAMS = { at: [0.25, 0.5, 0.75], drop: 0.04, width: 0.008 };
const TIE = 0.02;
/** A line is a tenth of its yarn's length wide within these bounds. */
const LINE = { ofYarn: 0.1, least: 0.025, most: 0.04 };
const LEEWARD = { opacity: 0.6, width: 0.8, dash: [0.035, 0.03] };

const scratchJoints = new Float32Array(2 * (SEGS + 1));

/** The close-up of a sail's luff. The mast is on the left on either tack. */
export class LensPicture {
  private size = 0;
  private place: Placement | null = null;
  private plan: LensPlan = { k: 0, x: 0, y: [] };
  private sky: CanvasGradient | string = '';
  /**
   * An empty dash list makes the canvas draw unbroken lines.
   */
  private readonly solid: number[] = [];
  private dashed: number[] = [];

  constructor(private readonly ctx: CanvasRenderingContext2D) {}

  /** `size` is in px of the canvas, `timeS` a running clock. */
  draw(size: number, tells: Telltales, timeS: number): void {
    // First, as the sail needs the new size and sky, and the yarns the new plan.
    this.fit(size, tells.place);
    this.drawSail(tells.flow.luff, timeS);
    const { ctx, plan } = this;
    const { starWind, pairs } = tells;
    const windward = starWind ? COLORS.starboard : COLORS.port;
    const leeward = starWind ? COLORS.port : COLORS.starboard;
    // With three pairs in 200 px a yarn is about 58 px long, so the line is 5.8 px, between the
    // bounds of 5 and 8.
    const line = clamp(LINE.ofYarn * plan.k, LINE.least * size, LINE.most * size);
    ctx.lineCap = ctx.lineJoin = 'round';
    for (let i = 0; i < pairs.length; i++) {
      const y = plan.y[i]!;
      // The leeward yarn goes first, so that the windward one lies over it where they cross, and
      // the tie over both.
      ctx.globalAlpha = LEEWARD.opacity;
      ctx.setLineDash(this.dashed);
      this.drawYarn(pairs[i]!.l, y, leeward, LEEWARD.width * line);
      ctx.globalAlpha = 1;
      ctx.setLineDash(this.solid);
      this.drawYarn(pairs[i]!.w, y, windward, line);
      ctx.fillStyle = COLORS.tie;
      ctx.beginPath();
      ctx.arc(plan.x, y, TIE * size, 0, 2 * Math.PI);
      ctx.fill();
    }
  }

  private fit(size: number, place: Placement): void {
    if (size === this.size && place === this.place) return;
    this.size = size;
    this.place = place;
    this.plan = lensFrame(place, size);
    this.dashed = LEEWARD.dash.map((share) => share * size);
    const sky = this.ctx.createLinearGradient(0, 0, 0, size);
    // The index serves as the stop's offset, 0 at the top and 1 at the bottom, which holds for two
    // colours only.
    COLORS.sky.forEach((color, i) => {
      sky.addColorStop(i, color);
    });
    this.sky = sky;
  }

  private drawSail(luff: number, timeS: number): void {
    const { ctx, size } = this;
    ctx.fillStyle = this.sky;
    // Covers the whole last picture, so nothing need be cleared.
    ctx.fillRect(0, 0, size, size);

    ctx.fillStyle = COLORS.cloth;
    ctx.beginPath();
    ctx.moveTo(size, size);
    ctx.lineTo(size, 0);
    for (let i = 0; i <= LUFF.steps; i++) {
      // The luff's ends stay put. Between them it waves by up to 0.018 of the size when fully
      // collapsed, 3.6 px of 200, and stands straight at a `luff` of 0.
      const isHeld = i === 0 || i === LUFF.steps;
      const shake = isHeld ? 0 : Math.sin(19 * timeS + 1.7 * i) * LUFF.shake * luff;
      ctx.lineTo((LUFF.x + shake) * size, (size * i) / LUFF.steps);
    }
    ctx.fill();

    ctx.strokeStyle = COLORS.seam;
    ctx.lineWidth = Math.max(1, SEAMS.width * size);
    ctx.setLineDash(this.solid);
    ctx.beginPath();
    for (const at of SEAMS.at) {
      ctx.moveTo(LUFF.x * size, at * size);
      ctx.lineTo(size, (at + SEAMS.drop) * size);
    }
    ctx.stroke();

    // Painted after the cloth, and ending just where the luff begins (0.08 + 0.05 = 0.13), so it
    // hides what shakes forward.
    ctx.fillStyle = COLORS.mast;
    ctx.fillRect(MAST.x * size, 0, MAST.width * size, size);
  }

  private drawYarn(tail: Tail, y: number, color: string, width: number): void {
    const { ctx, plan } = this;
    tailPoints(tail, plan.k, scratchJoints);
    ctx.strokeStyle = color;
    ctx.lineWidth = width;
    ctx.beginPath();
    ctx.moveTo(plan.x, y);
    // Round the inner joints.
    for (let k = 1; k < SEGS; k++) {
      // Each joint bends a curve that ends halfway to the next joint, so neighbouring curves meet
      // without a kink; the last one runs to the tip. Heights are subtracted, as the canvas counts
      // y downward.
      const share = k < SEGS - 1 ? 0.5 : 1;
      const [aft, up] = [scratchJoints[2 * k]!, scratchJoints[2 * k + 1]!];
      const endAft = aft + (scratchJoints[2 * k + 2]! - aft) * share;
      const endUp = up + (scratchJoints[2 * k + 3]! - up) * share;
      ctx.quadraticCurveTo(plan.x + aft, y - up, plan.x + endAft, y - endUp);
    }
    ctx.stroke();
  }
}
