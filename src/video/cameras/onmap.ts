import type { MapVideos } from '#views/map2d';
import type { ToPx } from '#views/types';
import type { PlayableClip } from '../types';
import { type ActiveCamera, CAMERA_COLOURS, SIGHT_M } from './active';

/** All lengths below are px. */
const LEAST_WEDGE = 5;
const EDGE = { width: 1.2, alpha: 0.55 };
const FILL: [at: number, alpha: number][] = [
  [0, 0.6],
  [0.55, 0.28],
  [1, 0],
];
const DISC = { radius: 11, colour: 'rgb(6 32 43 / 92%)', ring: 2 };
const BODY = [-5.5, -3.5, 7.5, 7] as const;
const LENS = { from: 3, to: 6.5, narrow: 1.6, wide: 3.8 };
/** A finger is wider than the disc. */
const TAP = 14;
const LEAST_OPACITY = 0.5;
const DEG = Math.PI / 180;

/** The cameras on the 2D map: what they see, and an icon to tap. */
export class CamerasOnMap implements MapVideos {
  /** How the last drawing placed scene metres on the map: `clipAt` looks there. */
  private sx: ToPx = Number;
  private sy: ToPx = Number;
  /** By colour, for a wedge one px long: the drawing scales it. */
  private readonly fills = new Map<string, CanvasGradient>();

  constructor(private readonly cameras: readonly ActiveCamera[]) {}

  draw2d(g: CanvasRenderingContext2D, sx: ToPx, sy: ToPx, mpp: number): void {
    const radius = SIGHT_M / mpp;
    if (radius < LEAST_WEDGE) return;
    for (const { x, z, az, clip, isMine, opacity } of this.cameras) {
      const colour = colourOf(isMine);
      const half = (clip.hfov_deg / 2) * DEG;
      g.save();
      g.translate(sx(x), sy(z));
      // It looks along +x from here on.
      g.rotate((az - 90) * DEG);
      g.scale(radius, radius);
      g.beginPath();
      g.moveTo(0, 0);
      g.arc(0, 0, 1, -half, half);
      g.globalAlpha = opacity;
      g.fillStyle = this.fill(g, colour);
      g.fill();
      g.beginPath();
      g.moveTo(Math.cos(half), -Math.sin(half));
      g.lineTo(0, 0);
      g.lineTo(Math.cos(half), Math.sin(half));
      g.globalAlpha = opacity * EDGE.alpha;
      g.strokeStyle = colour;
      g.lineWidth = EDGE.width / radius;
      g.stroke();
      g.restore();
    }
  }

  drawIcons2d(g: CanvasRenderingContext2D, sx: ToPx, sy: ToPx): void {
    this.sx = sx;
    this.sy = sy;
    for (const { x, z, isMine, opacity } of this.cameras) {
      g.globalAlpha = Math.max(LEAST_OPACITY, opacity);
      drawIcon(g, sx(x), sy(z), colourOf(isMine));
    }
  }

  /** The clip whose icon is at a point of the map, px; of several, the one whose middle is nearest. */
  clipAt(x: number, y: number): PlayableClip | null {
    let best: PlayableClip | null = null;
    let least = TAP;
    for (const camera of this.cameras) {
      const distance = Math.hypot(x - this.sx(camera.x), y - this.sy(camera.z));
      if (distance > least) continue;
      best = camera.clip;
      least = distance;
    }
    return best;
  }

  private fill(g: CanvasRenderingContext2D, colour: string): CanvasGradient {
    let fill = this.fills.get(colour);
    if (!fill) {
      fill = g.createRadialGradient(0, 0, 0, 0, 0, 1);
      for (const [at, alpha] of FILL) fill.addColorStop(at, colour + hex(alpha));
      this.fills.set(colour, fill);
    }
    return fill;
  }
}

function drawIcon(g: CanvasRenderingContext2D, x: number, y: number, colour: string): void {
  g.beginPath();
  g.arc(x, y, DISC.radius, 0, 2 * Math.PI);
  g.fillStyle = DISC.colour;
  g.fill();
  g.strokeStyle = colour;
  g.lineWidth = DISC.ring;
  g.stroke();

  const [left, top, width, height] = BODY;
  const { from, to, narrow, wide } = LENS;
  g.beginPath();
  g.rect(x + left, y + top, width, height);
  g.moveTo(x + from, y - narrow);
  g.lineTo(x + to, y - wide);
  g.lineTo(x + to, y + wide);
  g.lineTo(x + from, y + narrow);
  g.fillStyle = colour;
  g.fill();
}

function colourOf(isMine: boolean): string {
  return isMine ? CAMERA_COLOURS.mine : CAMERA_COLOURS.other;
}

/** The last two digits of a colour. */
function hex(alpha: number): string {
  return Math.round(alpha * 255)
    .toString(16)
    .padStart(2, '0');
}
