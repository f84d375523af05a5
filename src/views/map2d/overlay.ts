import type { Fleet, FleetBoat } from '#world/fleet/boats';
import type { ScreenBox } from '#world/fleet/types';
import type { Tails } from '../tails';
import type { MapDrawing, ToPx } from '../types';
import { MapLabels } from './labels';
import { drawMarker } from './markers';
import { scaleBar } from './scalebar';
import { TailStrokes } from './tailstrokes';
import type { MapGround, MapHit, MapVideos, Reserve } from './types';

/** What is drawn, and where the boats to tap are written. */
export interface DrawnMap {
  readonly fleet: Pick<Fleet, 'boats'>;
  readonly tails: Pick<Tails, 'eachPoint' | 'cssColor'> | null;
  readonly extras: MapDrawing | null;
  readonly videos: MapVideos | null;
  readonly myId: string | null;
  readonly showLabels: boolean;
  readonly hits: MapHit[];
  readonly boxes: readonly ScreenBox[];
  readonly reserve: Readonly<Reserve>;
}

/** Finer pixels than these cost more than they show. */
const MAX_PIXEL_RATIO = 2;
/** Boats this far beyond the edges still reach into the picture, px. */
const EDGE = 40;

/** The canvas over the scene, redrawn in every frame. */
export class MapOverlay {
  private readonly g: CanvasRenderingContext2D;
  private readonly tails = new TailStrokes();
  private readonly labels = new MapLabels();
  private readonly shown: FleetBoat[] = [];
  private ground!: MapGround;
  private readonly sx: ToPx = (x) => (x - this.ground.cx) / this.ground.mpp + this.ground.w / 2;
  private readonly sy: ToPx = (z) => (z - this.ground.cz) / this.ground.mpp + this.ground.h / 2;

  constructor(private readonly canvas: HTMLCanvasElement) {
    this.g = canvas.getContext('2d')!;
  }

  draw(map: DrawnMap, ground: MapGround, t: number): void {
    const { g, sx, sy, shown } = this;
    const { w, h, mpp } = ground;
    this.ground = ground;
    this.clear(w, h);
    if (map.tails) this.tails.draw(g, map.tails, map.fleet.boats.values(), ground, t);
    // What these set on the canvas, such as dashes and colours, must not last into the map's own drawing.
    g.save();
    map.extras?.draw2d(g, sx, sy, mpp, t);
    map.videos?.draw2d(g, sx, sy, mpp, t);
    g.restore();

    this.findShown(map, w, h);
    for (const b of shown)
      drawMarker(g, b, sx(b.root.position.x), sy(b.root.position.z), b.info.id === map.myId);
    g.save();
    map.videos?.drawIcons2d(g, sx, sy);
    g.restore();

    this.labels.place(g, shown, map, ground);
    this.labels.draw(g);
    scaleBar(g, mpp, h, map.reserve);
  }

  private clear(w: number, h: number): void {
    const { canvas, g } = this;
    const ratio = Math.min(MAX_PIXEL_RATIO, globalThis.devicePixelRatio || 1);
    const width = Math.round(w * ratio);
    const height = Math.round(h * ratio);
    if (canvas.width !== width || canvas.height !== height) {
      canvas.width = width;
      canvas.height = height;
    }
    g.setTransform(ratio, 0, 0, ratio, 0, 0);
    g.clearRect(0, 0, w, h);
  }

  /** The boats in the picture, mine last and so on top. */
  private findShown({ fleet, myId }: DrawnMap, w: number, h: number): void {
    const { shown, sx, sy } = this;
    shown.length = 0;
    let mine: FleetBoat | null = null;
    for (const b of fleet.boats.values()) {
      if (!b.visible) continue;
      const x = sx(b.root.position.x);
      const y = sy(b.root.position.z);
      if (!(x > -EDGE && y > -EDGE && x < w + EDGE && y < h + EDGE)) continue;
      if (b.info.id === myId) mine = b;
      else shown.push(b);
    }
    if (mine) shown.push(mine);
  }
}
