import { BannerQueue } from '../race/banners';
import type { TvPage } from '../tvs';
import type { CastController } from '../types';
import { ClearArea } from './clear';
import { type PanelId, STRUCTURE } from './structure';

/** The screen that the TV page's styles are designed for, px. */
const DESIGN = { width: 1920, height: 1080 };
const UPRIGHT_WIDTH = 1000;
/** Narrow windows show the panels a little larger than their share. */
const NARROW = { below: 1000, width: 1500, height: 900 };

/** What the pieces of the overlay share: the page, their elements and what is told to more than one of them. */
export class Overlay {
  readonly banners = new BannerQueue();
  cast: CastController | null = null;
  /** Real px in one px of the design. */
  scale = 1;
  private readonly elements = new Map<PanelId, HTMLElement>();
  private readonly written = new WeakMap<Element, string>();
  private readonly reported = new Set<string>();

  constructor(
    readonly root: HTMLElement,
    readonly tvs: TvPage,
  ) {
    root.innerHTML = STRUCTURE;
    for (const element of root.querySelectorAll<HTMLElement>('[id]')) {
      this.elements.set(element.id as PanelId, element);
    }
    const clear = new ClearArea(this);
    tvs.clear = () => clear.measured();
    this.fit();
    window.addEventListener('resize', () => this.fit());
  }

  get width(): number {
    return this.root.clientWidth || innerWidth;
  }

  get height(): number {
    return this.root.clientHeight || innerHeight;
  }

  element(id: PanelId): HTMLElement {
    return this.elements.get(id)!;
  }

  /** Writes only what changed. */
  write(id: PanelId, markup: string): void {
    const element = this.element(id);
    if (this.written.get(element) === markup) return;
    this.written.set(element, markup);
    element.innerHTML = markup;
  }

  show(id: PanelId, on: boolean): void {
    const element = this.element(id);
    if (element.hidden === on) element.hidden = !on;
  }

  /** An odd board must not stop the film: what fails is told once, and the rest goes on. */
  guard(name: string, run: () => void): void {
    try {
      run();
    } catch (error) {
      if (!this.reported.has(name)) console.warn('overlay', name, error);
      this.reported.add(name);
    }
  }

  private fit(): void {
    this.scale = scaleFor(this.width, this.height);
    this.root.style.setProperty('--s', `${this.scale.toFixed(4)}px`);
  }
}

export function scaleFor(width: number, height: number): number {
  if (width < height) return width / UPRIGHT_WIDTH;
  const share = Math.min(width / DESIGN.width, height / DESIGN.height);
  if (width >= NARROW.below) return share;
  return Math.max(share, Math.min(width / NARROW.width, height / NARROW.height, 1));
}
