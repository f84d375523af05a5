import { helmAt, LOOK, type Task } from './tasks';

/** Who turns and zooms the view. */
export interface Viewer {
  /** A drag, px. */
  onLook: ((dx: number, dy: number) => void) | null;
  /** A factor above 1 goes further away. */
  onZoom: ((factor: number) => void) | null;
}

interface Finger {
  task: Task;
  /** Not on one of the pads. */
  onWater: boolean;
  type: string;
  /** When it landed, the event's own monotonic ms. */
  t: number;
  x: number;
  y: number;
  /** Where it was when it last turned the view. */
  lookX: number;
  lookY: number;
}

type Touch = Pick<
  PointerEvent,
  'pointerId' | 'pointerType' | 'isPrimary' | 'timeStamp' | 'clientX' | 'clientY'
>;

/** Two fingers that land within this time belong together, ms. */
const TOGETHER = 350;
/** Fingers as near as this count as this far apart, px. */
const LEAST_SPREAD = 20;

/** The fingers, pens and mouse buttons that are down on water and pads. What one does is decided when it lands: a thumb
 *  that steers never begins to sheet. Only a second finger with the same wish turns both to looking around. */
export class Fingers {
  private readonly down = new Map<number, Finger>();
  /** Between two looking fingers, px. */
  private spread: number | null = null;

  constructor(private readonly viewer: Viewer) {}

  land(touch: Touch, task: Task, onWater: boolean): Finger {
    const { pointerId, pointerType: type, timeStamp: t, clientX: x, clientY: y } = touch;
    // The first finger down: whatever is still recorded was lifted unseen.
    if (touch.isPrimary) this.forget(type);
    const partner = type === 'touch' && onWater ? this.partnerOf(task, t) : undefined;
    if (partner) {
      partner.task = LOOK;
      partner.lookX = partner.x;
      partner.lookY = partner.y;
      this.spread = null;
    }
    const finger = { task: partner ? LOOK : task, onWater, type, t, x, y, lookX: x, lookY: y };
    this.down.set(pointerId, finger);
    return finger;
  }

  /** The moved finger, if it is one of these. */
  move({ pointerId, clientX, clientY }: Touch): Finger | undefined {
    const finger = this.down.get(pointerId);
    if (!finger) return undefined;
    finger.x = clientX;
    finger.y = clientY;
    if (finger.task === LOOK) this.look(finger);
    return finger;
  }

  lift(pointerId: number): void {
    if (this.down.delete(pointerId)) this.spread = null;
  }

  clear(): void {
    this.down.clear();
    this.spread = null;
  }

  /** Where the last finger to land holds the rudder. */
  helm(): number | null {
    let helm: number | null = null;
    for (const { task, x } of this.down.values()) {
      if (task.role === 'steer') helm = helmAt(task, x);
    }
    return helm;
  }

  private forget(type: string): void {
    for (const [id, finger] of this.down) {
      if (finger.type === type) this.lift(id);
    }
  }

  private partnerOf({ role }: Task, t: number): Finger | undefined {
    for (const finger of this.down.values()) {
      const isFree = finger.onWater && finger.task !== LOOK;
      if (isFree && (t - finger.t < TOGETHER || finger.task.role === role)) return finger;
    }
    return undefined;
  }

  private look(finger: Finger): void {
    let count = 0;
    let other = finger;
    for (const one of this.down.values()) {
      if (one.task !== LOOK) continue;
      count++;
      if (one !== finger) other = one;
    }
    const { onLook, onZoom } = this.viewer;
    if (count === 2) {
      const spread = Math.max(LEAST_SPREAD, Math.hypot(finger.x - other.x, finger.y - other.y));
      if (this.spread !== null) onZoom?.(this.spread / spread);
      this.spread = spread;
    }
    onLook?.((finger.x - finger.lookX) / count, (finger.y - finger.lookY) / count);
    finger.lookX = finger.x;
    finger.lookY = finger.y;
  }
}
