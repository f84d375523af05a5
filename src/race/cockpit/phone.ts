import { t } from '#texts/strings';
import { DEMO, type PhoneHudData } from './phone/data';
import { HUD_UNITS, type SpeedUnit } from './phone/format';
import { type Metric, Trip } from './phone/metrics';
import { DP_W } from './phone/screen/look';
import { Painted, type Tap } from './phone/screen/parts';
import { Pen } from './phone/screen/pen';
import { screenParts } from './phone/screen/screen';
import {
  type HudLayout,
  nextHudLayout,
  nextHudUnit,
  PRESETS,
  readSettings,
  storeSettings,
  toggled,
} from './phone/settings';
import { WindShift } from './phone/shift';

export { type PhoneHudData, phoneDataFrom } from './phone/data';
export { PhoneOverlay } from './phone/overlay/overlay';

interface PhoneHudOptions {
  t?: typeof t;
  /** Pixels. */
  width?: number;
  height?: number;
  canvas?: HTMLCanvasElement;
}

const SIZE = { width: 540, height: 1170 };
/** Whatever rate the player chose: nobody reads faster. */
const MOST_HZ = 5;

/** The instrument screen of the phone on board. Feed it with `set`; whoever shows it asks `due`, lets it `draw`, and copies
 *  `canvas` when `version` has moved. */
export class PhoneHud {
  readonly canvas: HTMLCanvasElement;
  data: PhoneHudData = { ...DEMO };
  /** Counts the pictures. */
  version = 0;
  keys: readonly Metric[];
  layout: HudLayout;
  /** Null follows the game. */
  unit: SpeedUnit | null;
  hz: number;
  /** The number that fills the screen. */
  zoom: Metric | null = null;
  /** The choice in the open picker. */
  edit: readonly Metric[] | null = null;
  /** What the Exit button does. */
  onExit: (() => void) | null = null;
  private isDirty = true;
  private drawnAt = -Infinity;
  private taps: readonly Tap[] = [];
  private readonly t: typeof t;
  /** Null when the browser has no memory left for a canvas. */
  private readonly pen: Pen | null;
  private readonly painted = new Painted();
  private readonly trip = new Trip();
  private readonly shift = new WindShift();

  constructor(options: PhoneHudOptions = {}) {
    this.t = options.t ?? t;
    this.canvas = options.canvas ?? document.createElement('canvas');
    this.canvas.width = options.width ?? SIZE.width;
    this.canvas.height = options.height ?? SIZE.height;
    const ctx = this.canvas.getContext('2d', { alpha: false });
    this.pen = ctx && new Pen(ctx, this.canvas.width, this.canvas.height);
    ({ keys: this.keys, layout: this.layout, unit: this.unit, hz: this.hz } = readSettings());
  }

  /** A race starts: the screen counts from here. */
  reset(): void {
    this.trip.reset();
    this.shift.reset();
    this.isDirty = true;
  }

  /** The newest numbers, as often as one likes; the next picture that is due shows them. */
  set(data: PhoneHudData | null): void {
    if (!data) return;
    this.data = data;
    this.shift.see(data);
  }

  get dirty(): boolean {
    return this.isDirty;
  }

  get intervalMs(): number {
    return 1000 / Math.min(MOST_HZ, this.hz);
  }

  due(nowMs: number): boolean {
    return this.isDirty || nowMs - this.drawnAt >= this.intervalMs;
  }

  /** Paints what has changed. A forced picture follows a tap, and no time passes for it. */
  draw(data: PhoneHudData | null, nowMs: number, force = false): void {
    const { pen, trip, shift } = this;
    if (!pen) return;
    if (data) this.data = data;
    if (force) trip.see(this.data.sogMps);
    else trip.add(this.data, nowMs);
    const { keys, layout, hz, zoom, edit, t } = this;
    const unit = this.unitInUse;
    const scene = { data: this.data, trip, shift: shift.degrees, keys, layout, unit, hz, zoom, edit, t };
    const parts = screenParts(pen, scene);
    this.taps = parts.flatMap(({ taps = [] }) => taps);
    if (this.painted.update(parts, pen)) this.version++;
    this.drawnAt = nowMs;
    this.isDirty = false;
  }

  /** What can be tapped now, in shares of the screen; what lies on top comes last. */
  get targets(): Tap[] {
    const { pen, taps } = this;
    if (!pen) return [];
    return taps.map(({ id, x, y, w, h }) => ({
      id,
      x: x / DP_W,
      y: y / pen.height,
      w: w / DP_W,
      h: h / pen.height,
    }));
  }

  /** A tap at a share of the screen's width and height; whether it did anything. */
  tap(u: number, v: number): boolean {
    const hit = this.targets.filter(({ x, y, w, h }) => u >= x && u <= x + w && v >= y && v <= y + h).at(-1);
    return hit !== undefined && this.press(hit.id);
  }

  /** The upper side key: the next page. */
  volumeUp(): boolean {
    this.zoom = this.edit = null;
    this.layout = nextHudLayout(this.layout);
    return this.changed();
  }

  /** The lower side key: the next unit of speed. */
  volumeDown(): boolean {
    this.unit = nextHudUnit(this.unitInUse);
    return this.changed();
  }

  /** Shows the page that the hints explain, without keeping that as the player's choice. */
  showStack(): void {
    this.zoom = this.edit = null;
    this.layout = 'stack';
    this.isDirty = true;
  }

  private press(target: string): boolean {
    const [kind, name = ''] = target.split(':');
    switch (kind) {
      case 'exit':
        return this.exit();
      case 'card':
        return false;
      case 'zoom':
        this.zoom = name as Metric;
        break;
      case 'unzoom':
        this.zoom = null;
        break;
      case 'edit':
        this.edit = this.keys;
        break;
      case 'chip':
        this.edit = toggled(this.edit!, name as Metric);
        break;
      case 'preset':
        this.edit = PRESETS.find(({ label }) => label === name)!.keys;
        break;
      case 'hz':
        this.hz = Number(name);
        break;
      default:
        this.choose();
    }
    return this.changed();
  }

  private exit(): boolean {
    // The callback may set `onExit` to null, so that it is read before the call.
    const { onExit } = this;
    onExit?.();
    return onExit !== null;
  }

  /** Closes the picker; nothing chosen leaves the numbers as they were. */
  private choose(): void {
    if (this.edit?.length) this.keys = this.edit;
    this.edit = null;
  }

  private changed(): true {
    storeSettings(this);
    this.isDirty = true;
    this.draw(null, this.drawnAt, true);
    return true;
  }

  private get unitInUse(): SpeedUnit {
    return this.unit ?? HUD_UNITS.find((unit) => unit === this.data.unit) ?? 'knots';
  }
}
