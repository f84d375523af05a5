import { clamp } from '#base/numbers';
import { fmtOffset } from '#base/units';
import type { TrackHit } from './tails';
import './trackpick.css';

interface TrackPickOptions {
  canvas: HTMLCanvasElement;
  /** The drawn track at a canvas point. */
  pick(x: number, y: number): TrackHit | null;
  /** Whether a tap there belongs to something else, such as a boat. */
  blocked(x: number, y: number): boolean;
  /** A boat's name. */
  name(id: string): string;
  /** The moment shown, ms. */
  now(): number;
  onJump(hit: TrackHit): void;
  /** Takes the fingers away from the view's own gestures. */
  cancelGesture(): void;
  boatAt?(x: number, y: number): string | null;
  /** A boat's speed in words, at a moment or as it is shown now. */
  speed?(id: string, t?: number): string | null;
}

/** A finger held this long on a track begins a preview, ms. */
const HOLD_MS = 450;
/** A finger that goes farther before that drags the view, px. */
const SLOP = 8;
/** While the replay plays, what lies under a resting pointer changes, ms. */
const REFRESH_MS = 500;
/** How long a tapped boat says its speed, ms. */
const GLANCE_MS = 2500;
/** px */
const TIP = { width: 160, aside: 14, above: 34, edge: 6 };
/** Over a finger, so that it hides nothing. */
const FINGER = { lift: 70, above: 30 };
const DOT_RADIUS = 6;

/** A finger that is down: where it went down, and since when. */
interface Hold {
  x: number;
  y: number;
  since: number;
  timer: ReturnType<typeof setTimeout>;
  isOn: boolean;
}

/** Shows which moment a tap on a track would jump to: under the mouse, or under a finger held down, which jumps when
 *  it is lifted. Over a boat it shows the boat's speed. */
export class TrackPick {
  private readonly tip = pageElement('tptip', 'glass');
  private readonly dot = pageElement('tpdot');
  private readonly ending = new AbortController();
  /** Where to look next, page px. */
  private readonly point = { x: 0, y: 0, lift: 0 };
  private frame = 0;
  private hit: TrackHit | null = null;
  private hold: Hold | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly options: TrackPickOptions) {
    const listen = (type: string, listener: (event: PointerEvent) => void) =>
      options.canvas.addEventListener(type, listener as EventListener, { signal: this.ending.signal });
    listen('pointermove', (event) => this.move(event));
    listen('pointerdown', (event) => this.press(event));
    listen('pointerup', () => this.lift());
    listen('pointercancel', () => this.drop());
    listen('pointerleave', ({ pointerType }) => {
      if (pointerType === 'mouse' && !this.hold) this.hide();
    });
  }

  dispose(): void {
    this.drop();
    this.ending.abort();
    this.tip.remove();
    this.dot.remove();
  }

  private move({ pointerType, buttons, clientX, clientY }: PointerEvent): void {
    const { hold } = this;
    if (pointerType === 'mouse') {
      if (buttons) this.hide();
      else this.lookAt(clientX, clientY, 0);
    } else if (hold?.isOn) {
      this.lookAt(clientX, clientY, FINGER.lift);
    } else if (hold && Math.hypot(clientX - hold.x, clientY - hold.y) > SLOP) {
      this.endHold();
    }
  }

  private press({ pointerType, isPrimary, clientX: x, clientY: y }: PointerEvent): void {
    this.drop();
    if (pointerType === 'mouse' || !isPrimary) return;
    const timer = setTimeout(() => this.beginPreview(), HOLD_MS);
    this.hold = { x, y, since: performance.now(), timer, isOn: false };
  }

  private beginPreview(): void {
    const hold = this.hold!;
    const [x, y] = this.onCanvas(hold.x, hold.y);
    if (this.options.blocked(x, y) || !this.options.pick(x, y)) {
      this.hold = null;
      return;
    }
    hold.isOn = true;
    this.options.cancelGesture();
    this.setPoint(hold.x, hold.y, FINGER.lift);
    this.preview();
  }

  private lift(): void {
    const { hold, hit } = this;
    if (!hold) return;
    this.drop();
    if (hold.isOn) {
      if (hit) this.options.onJump(hit);
    } else if (performance.now() - hold.since < HOLD_MS) {
      this.glance(hold);
    }
  }

  /** A tapped boat says its speed for a moment. */
  private glance({ x, y }: Hold): void {
    const words = this.boatWords(...this.onCanvas(x, y));
    if (!words) return;
    this.setPoint(x, y, FINGER.lift);
    this.showTip(words);
    this.timer = setTimeout(() => this.hide(), GLANCE_MS);
  }

  private lookAt(x: number, y: number, lift: number): void {
    this.setPoint(x, y, lift);
    this.frame ||= requestAnimationFrame(() => this.preview());
  }

  private preview(): void {
    this.stopWaiting();
    const { canvas, blocked, pick } = this.options;
    const [x, y] = this.onCanvas(this.point.x, this.point.y);
    // A finger on its way along a track is not stopped by a boat's name.
    const isOverBoat = this.point.lift === 0 && blocked(x, y);
    const hit = isOverBoat ? null : pick(x, y);
    const words = hit ? this.trackWords(hit) : isOverBoat && this.boatWords(x, y);
    if (!words) {
      this.hide();
      return;
    }
    this.setHit(hit);
    this.showTip(words);
    if (hit) {
      const { left, top } = canvas.getBoundingClientRect();
      place(this.dot, (hit.x + left - DOT_RADIUS).toFixed(1), (hit.y + top - DOT_RADIUS).toFixed(1));
    }
    this.timer = setTimeout(() => this.preview(), REFRESH_MS);
  }

  private trackWords({ id, t }: TrackHit): string {
    const { name, speed, now } = this.options;
    return [name(id), speed?.(id, t), timeOfDay(t), fmtOffset(t - now())].filter(Boolean).join(' · ');
  }

  private boatWords(x: number, y: number): string | null {
    const { blocked, boatAt, speed, name } = this.options;
    const boat = blocked(x, y) ? boatAt?.(x, y) : null;
    const words = boat && speed?.(boat);
    return words ? `${name(boat)} · ${words}` : null;
  }

  private showTip(words: string): void {
    const { tip, point } = this;
    setHidden(tip, false);
    if (tip.textContent !== words) tip.textContent = words;
    const width = tip.offsetWidth || TIP.width;
    const isFinger = point.lift > 0;
    const left = isFinger ? point.x - width / 2 : point.x + TIP.aside;
    const top = point.y - (isFinger ? point.lift + FINGER.above : TIP.above);
    const rightmost = this.options.canvas.clientWidth - width - TIP.edge;
    place(tip, Math.round(clamp(left, TIP.edge, rightmost)), Math.round(Math.max(TIP.edge, top)));
  }

  /** Ends everything under way. */
  private drop(): void {
    this.endHold();
    this.hide();
  }

  private endHold(): void {
    clearTimeout(this.hold?.timer);
    this.hold = null;
  }

  private hide(): void {
    this.stopWaiting();
    this.setHit(null);
    setHidden(this.tip, true);
  }

  private setHit(hit: TrackHit | null): void {
    // Over a clip's camera, another part of the page has set the cursor.
    if (hit || this.hit) setCursor(this.options.canvas, hit ? 'pointer' : '');
    setHidden(this.dot, !hit);
    this.hit = hit;
  }

  private stopWaiting(): void {
    cancelAnimationFrame(this.frame);
    clearTimeout(this.timer);
    this.frame = 0;
  }

  private setPoint(x: number, y: number, lift: number): void {
    Object.assign(this.point, { x, y, lift });
  }

  private onCanvas(x: number, y: number): [x: number, y: number] {
    const { left, top } = this.options.canvas.getBoundingClientRect();
    return [x - left, y - top];
  }
}

function timeOfDay(t: number): string {
  return globalThis.TF?.time(t, { sec: true, bare: true }) ?? new Date(t).toISOString().slice(11, 19);
}

function pageElement(id: string, className = ''): HTMLElement {
  const element = document.createElement('div');
  element.id = id;
  element.className = className;
  element.hidden = true;
  element.setAttribute('aria-hidden', 'true');
  document.body.append(element);
  return element;
}

function place(element: HTMLElement, left: number | string, top: number | string): void {
  element.style.transform = `translate(${left}px, ${top}px)`;
}

function setHidden(element: HTMLElement, isHidden: boolean): void {
  if (element.hidden !== isHidden) element.hidden = isHidden;
}

function setCursor(canvas: HTMLCanvasElement, cursor: string): void {
  if (canvas.style.cursor !== cursor) canvas.style.cursor = cursor;
}
