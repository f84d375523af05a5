import { clamp } from '#base/numbers';
import type { ClearPicture } from '#broadcast/tvs';

/** Px left free round what is framed, and the closest look: px a metre. */
const MARGIN = 70;
const CLOSEST = 6;
/** The frame is chosen anew once it shows so many times more than it must. */
const SLACK = 1.4;
const GLIDE_S = 0.8;

/** Scene metres to px: the part of the water that the map shows, north up. */
export class MapView {
  /** Moves whenever another part is shown. */
  version = 0;
  width = 0;
  height = 0;
  /** Px a metre. */
  scale = 0;
  /** The scene point in the middle of the free part, and where on the map that is. */
  private x = 0;
  private z = 0;
  private midX = 0;
  private midY = 0;
  private readonly wish = { scale: 0, x: 0, z: 0 };
  private readonly box = { west: 0, east: 0, north: 0, south: 0 };

  left(x: number): number {
    return this.midX + (x - this.x) * this.scale;
  }

  top(z: number): number {
    return this.midY + (z - this.z) * this.scale;
  }

  /** Begins a new list of what must be seen. */
  clear(): void {
    this.box.west = this.box.north = Number.POSITIVE_INFINITY;
    this.box.east = this.box.south = Number.NEGATIVE_INFINITY;
  }

  include(x: number, z: number): void {
    const { box } = this;
    box.west = Math.min(box.west, x);
    box.east = Math.max(box.east, x);
    box.north = Math.min(box.north, z);
    box.south = Math.max(box.south, z);
  }

  /** Glides to where everything is seen. */
  follow(free: ClearPicture, dt: number): void {
    const { box, wish } = this;
    if (!(box.east >= box.west)) return;
    this.place((free.x0 + free.x1) / 2, (free.y0 + free.y1) / 2);
    const halfWidth = Math.max(1, (free.x1 - free.x0) / 2 - MARGIN);
    const halfHeight = Math.max(1, (free.y1 - free.y0) / 2 - MARGIN);
    const fits = Math.min(
      CLOSEST,
      (2 * halfWidth) / (box.east - box.west),
      (2 * halfHeight) / (box.south - box.north),
    );
    const isSeen =
      Math.max(box.east - wish.x, wish.x - box.west) * wish.scale <= halfWidth &&
      Math.max(box.south - wish.z, wish.z - box.north) * wish.scale <= halfHeight;
    if (!isSeen || fits > wish.scale * SLACK) {
      // A little wider than it must, or every gust would move the map.
      wish.scale = fits / Math.sqrt(SLACK);
      wish.x = (box.west + box.east) / 2;
      wish.z = (box.north + box.south) / 2;
    }
    this.glide(this.scale ? clamp(dt / GLIDE_S, 0, 1) : 1);
  }

  private place(midX: number, midY: number): void {
    if (midX !== this.midX || midY !== this.midY) this.version++;
    this.midX = midX;
    this.midY = midY;
  }

  private glide(share: number): void {
    const { wish } = this;
    const isThere =
      Math.abs(wish.scale - this.scale) < 1e-4 * wish.scale &&
      Math.hypot(wish.x - this.x, wish.z - this.z) * this.scale < 0.2;
    if (isThere) return;
    this.scale += (wish.scale - this.scale) * share;
    this.x += (wish.x - this.x) * share;
    this.z += (wish.z - this.z) * share;
    this.version++;
  }
}
