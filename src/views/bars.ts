import './bars/bars.css';

import { make } from '#base/elements';
import type { Span } from '#base/span';
import type { Api } from '#session/api';
import type { Activity, RosterEntry } from '#session/types';
import type { ActivityBins } from './bars/bins';
import { BinStore } from './bars/binstore';
import { type Chart, paintChart } from './bars/paint';
import { passDrags } from './bars/passdrags';
import { Segments } from './bars/segments';
import { sliderTime, sliderX } from './bars/slidermap';

export interface HistogramOptions {
  api: Pick<Api, 'json'>;
  /** The slider's whole stretch of time; followed as it changes. */
  meta: { readonly start: number; readonly end: number };
  roster: readonly RosterEntry[];
  /** The slider's box. */
  wrap: HTMLElement;
  scrub: HTMLInputElement;
  /** A piece of the activity strip was tapped. */
  onJump(t: number): void;
  /** px kept free above the bars: the activity strip's room. */
  padTop?: number;
}

const MOST_PIXELS = 3;

/** The chart behind a time slider: how far and how fast the shown boats went, slice by slice, and above it what one
 *  boat was doing. */
export class Histogram {
  /** A boat's own bars arrived. */
  onBoatBins?: (id: string) => void;

  private readonly canvas = make('canvas', { id: 'histo', ariaHidden: 'true' });
  private readonly segments: Segments;
  private readonly store: BinStore;
  private readonly chart: Chart;
  private readonly size = { width: 0, height: 0 };
  private readonly meta: HistogramOptions['meta'];
  private sailors: string[] = [];
  private boatId: string | null = null;
  private view: Span | null = null;
  private isDrawn = false;

  constructor({ api, meta, roster, wrap, scrub, onJump, padTop = 10 }: HistogramOptions) {
    this.meta = meta;
    this.chart = {
      data: null,
      loading: false,
      color: 'speed',
      window: [meta.start, meta.end],
      isZoomed: false,
      span: null,
      cuts: [],
      padTop,
    };
    this.store = new BinStore(
      api,
      ({ data, loading }) => this.change({ data, loading }),
      (id) => this.onBoatBins?.(id),
    );
    this.setSailors(roster);
    this.segments = new Segments(onJump);
    passDrags(this.segments.element, scrub);
    scrub.before(this.canvas, this.segments.element);
    // Sizes asked for in a frame would cost it a layout.
    const sizes = new ResizeObserver(() => this.cover(scrub));
    sizes.observe(scrub);
    sizes.observe(wrap);
  }

  /** Roles changed, or boats joined: `setVisible` is to follow. */
  setSailors(roster: readonly RosterEntry[]): void {
    this.sailors = roster.filter(({ role }) => role === 'sailor').map(({ id }) => id);
  }

  /** `whole`: the roster's boats are exactly those that the service counts as its fleet. */
  setVisible(ids: ReadonlySet<string>, whole: boolean): void {
    const visible = this.sailors.filter((id) => ids.has(id));
    this.store.show(visible, whole && visible.length === this.sailors.length);
  }

  /** The fleet's bars or one boat's own; without an id, those of the boat before. */
  setMode(mode: 'fleet' | 'boat', id?: string | null): void {
    this.boatId = id || this.boatId;
    this.store.showSingle(mode === 'boat' ? this.boatId : null);
  }

  /** The tracks' meaning: the bars have colours of their own only for accuracy. */
  setColor(meaning: string): void {
    const color = meaning === 'acc' ? 'acc' : 'speed';
    if (color !== this.chart.color) this.change({ color });
  }

  /** The stretch of time that is played over and over. */
  setSpan(span: Span | null): void {
    this.change({ span });
  }

  /** The timeline's zoom window; null for the whole session. */
  setView(view: Span | null): void {
    this.view = view && view[1] > view[0] ? view : null;
    this.change({ isZoomed: this.view !== null });
  }

  set cuts(cuts: readonly number[]) {
    this.change({ cuts });
  }

  get win(): Span {
    return this.view ?? [this.meta.start, this.meta.end];
  }

  /** Where a moment stands in a slider `width` px wide. */
  xOf(t: number, width: number): number {
    return sliderX(t, width, this.win);
  }

  tOf(x: number, width: number): number {
    return sliderTime(x, width, this.win);
  }

  boatBins(id: string): ActivityBins | null {
    return this.store.boat(id);
  }

  /** Has a boat's own answer read, shown or not. */
  want(id: string): void {
    this.store.want(id);
  }

  /** The session grew. */
  reload(): Promise<void> {
    return this.store.reload();
  }

  /** A cut changed what the service counts. */
  resetAll(): void {
    this.store.reset();
  }

  renderSegments(activity: Activity | null, boat: string): void {
    this.segments.build(activity, boat);
    this.isDrawn = false;
  }

  relang(): void {
    this.isDrawn = false;
  }

  /** Made to be called every frame; paints only what changed. */
  draw(): void {
    this.followSession();
    const { width, height } = this.size;
    if (this.isDrawn || !width || !height) return;
    this.isDrawn = true;
    this.segments.place(width, this.chart.window);
    const scale = Math.min(MOST_PIXELS, devicePixelRatio);
    const pixels = { width: Math.round(width * scale), height: Math.round(height * scale) };
    const { canvas } = this;
    if (canvas.width !== pixels.width || canvas.height !== pixels.height) Object.assign(canvas, pixels);
    const g = canvas.getContext('2d')!;
    g.setTransform(pixels.width / width, 0, 0, pixels.height / height, 0, 0);
    paintChart(g, width, height, this.chart);
  }

  private followSession(): void {
    const from = this.view?.[0] ?? this.meta.start;
    const to = this.view?.[1] ?? this.meta.end;
    const { window } = this.chart;
    if (from !== window[0] || to !== window[1]) this.change({ window: [from, to] });
  }

  private change(part: Partial<Chart>): void {
    Object.assign(this.chart, part);
    this.isDrawn = false;
  }

  private cover({ offsetLeft, offsetTop, offsetWidth, offsetHeight }: HTMLElement): void {
    this.size.width = offsetWidth;
    this.size.height = offsetHeight;
    const place = { left: `${offsetLeft}px`, top: `${offsetTop}px`, width: `${offsetWidth}px` };
    Object.assign(this.canvas.style, place, { height: `${offsetHeight}px` });
    Object.assign(this.segments.element.style, { left: place.left, width: place.width });
    this.isDrawn = false;
  }
}
