/*
 * Draws the race on two canvases: the ground, which is redrawn only when the view or the lakes
 * change, and the water with course, things and boats, which is redrawn every frame. Each `draw`
 * first follows the size of the place, then collects what has to be in the picture, lets the view
 * follow that, and only then paints. Positions come from `crews`, whose moment must have been set
 * with `poseAt` beforehand.
 */
import { make } from '#base/elements';
import type { BoardRow } from '#broadcast/board';
import { scaleFor } from '#broadcast/hud/overlay';
import { type MapObject, type ObjectRoster, objectsOf } from '#broadcast/objects';
import type { ClearPicture, TvPage } from '#broadcast/tvs';
import type { Api } from '#session/api';
import type { Crews } from './crews';
import { drawHull, drawWake } from './flatmap/boats';
import { drawCourse, includeCourse } from './flatmap/course';
import { MapNames } from './flatmap/names';
import { drawGround, readLakes } from './flatmap/shore';
import { MapView } from './flatmap/view';

/**
 * Canvas pixels per CSS pixel at most; at a device ratio of 3 the canvases are still made at 2.
 */
const SHARPEST = 2;
const BUOY = '#ffd23f';
const WATCHER = '#aeb8c0';

interface FlatMapOptions {
  place: HTMLElement;
  tvs: TvPage;
  crews: Crews;
  objects: ObjectRoster;
  api: Api;
}

/** The race from above, drawn on plain canvases: the picture when there is no 3D one. */
export class FlatMap {
  private readonly view = new MapView();
  private readonly names = new MapNames();
  private readonly ground = make('canvas');
  private readonly water = make('canvas');
  /**
   * The area to use when the broadcast names no clear one: the whole place, kept up to date by
   * `fit`.
   */
  private readonly free: ClearPicture = { x0: 0, y0: 0, x1: 0, y1: 0 };
  private lakes: Path2D | null = null;
  /**
   * The view's version for which the ground was last drawn; −1 asks for a new drawing.
   */
  private groundAt = -1;

  constructor(private readonly options: FlatMapOptions) {
    const { place, api, crews } = options;
    place.append(this.ground, this.water);
    // Without a shore it is open water.
    readLakes(api, crews.projector).then(
      (lakes) => {
        this.lakes = lakes;
        // The view may not have moved since, so the ground has to be asked for again to show the
        // lakes.
        this.groundAt = -1;
      },
      () => undefined,
    );
  }

  /** `t`: the moment shown; `dt`: seconds since the last frame. */
  draw(t: number, dt: number): void {
    const { view, ground, water, options } = this;
    const { tvs, crews } = options;
    const board = tvs.board() ?? null;
    const rows = board?.boats ?? [];
    // The size has to be right before the view follows and before the scale is taken from it.
    this.fit();
    // From here to `follow` the view gathers afresh what it has to hold; boats without a pose do
    // not count.
    view.clear();
    includeCourse(view, board, crews.projector);
    for (const { boat_id } of rows) {
      const pose = crews.poseOf(boat_id);
      if (pose) view.include(pose.x, pose.z);
    }
    view.follow(tvs.clear?.() ?? this.free, dt);
    // Without a scale, points have no place on the canvas yet.
    if (!view.scale) return;
    if (this.groundAt !== view.version) {
      this.groundAt = view.version;
      drawGround(contextOf(ground), view, this.lakes);
    }
    const g = contextOf(water);
    const s = scaleFor(view.width, view.height);
    // Cleared, not painted over, so that the ground canvas can show through.
    g.clearRect(0, 0, view.width, view.height);
    drawCourse(g, view, board, crews.projector, s);
    for (const thing of this.things()) this.drawThing(g, thing, s);
    this.drawBoats(g, rows, t, s);
  }

  private drawBoats(g: CanvasRenderingContext2D, rows: readonly BoardRow[], t: number, s: number): void {
    const { view, names, options } = this;
    const { crews } = options;
    // All wakes come before the first hull, so that no wake crosses a boat.
    for (const { boat_id } of rows) {
      const pose = crews.poseOf(boat_id);
      if (pose) drawWake(g, view, crews.tracks, boat_id, t, pose, crews.colourOf(boat_id), s);
    }
    // `begin` empties the lists and sets the font with which `add` measures, so it must come
    // before the loop.
    names.begin(g, s);
    // The leaders lie on top.
    for (let i = rows.length - 1; i >= 0; i--) {
      const row = rows[i]!;
      const pose = crews.poseOf(row.boat_id);
      if (!pose) continue;
      const colour = crews.colourOf(row);
      drawHull(g, view, pose, colour, s);
      names.add(g, row, colour, view.left(pose.x), view.top(pose.z));
    }
    // Names wait until every hull is known, because none may cover a boat.
    names.draw(g, view.width, view.height);
    // `begin` left it at middle. `drawCourse` sets font and alignment but not the baseline, so the
    // mark names would sit lower in the next frame.
    g.textBaseline = 'alphabetic';
  }

  private things(): MapObject[] {
    const { tvs, crews, objects } = this.options;
    const board = tvs.board();
    return objectsOf({
      others: board?.others,
      roster: objects,
      marks: board?.course?.marks,
      posAt: (id) => {
        // `disp` gives longitude first, or null for a boat without a pose.
        const place = tvs.disp(id);
        return place && { lon: place[0], lat: place[1], cog: crews.poseOf(id)?.hdg };
      },
    });
  }

  private drawThing(g: CanvasRenderingContext2D, { id, kind, lat, lon }: MapObject, s: number): void {
    const { view, options } = this;
    const pose = options.crews.poseOf(id);
    // Whatever has a pose is drawn as a hull from that pose, not from `lat` and `lon`. Buoys, and
    // things without a pose, become a dot.
    if (kind !== 'buoy' && pose) {
      drawHull(g, view, pose, WATCHER, s);
      return;
    }
    const [x, z] = options.crews.projector.toXZ(lat, lon);
    g.beginPath();
    g.arc(view.left(x), view.top(z), 7 * s, 0, 2 * Math.PI);
    g.fillStyle = BUOY;
    g.fill();
  }

  /** Follows the size of its place. */
  private fit(): void {
    const { view, ground, water, free } = this;
    const { clientWidth, clientHeight } = this.options.place;
    // Setting a canvas's size empties it, so it is done only when the place has changed.
    if (clientWidth === view.width && clientHeight === view.height) return;
    view.width = free.x1 = clientWidth;
    view.height = free.y1 = clientHeight;
    // The emptied ground has to be drawn again even if the view stays where it is.
    view.version++;
    const sharp = Math.min(devicePixelRatio, SHARPEST);
    for (const canvas of [ground, water]) {
      canvas.width = clientWidth * sharp;
      canvas.height = clientHeight * sharp;
      // Resizing also resets the transform. With it the drawing code counts in CSS pixels: a place
      // 800 wide has 1600 canvas pixels at `sharp` 2, and x = 800 is still its right edge.
      contextOf(canvas).setTransform(sharp, 0, 0, sharp, 0, 0);
    }
  }
}

function contextOf(canvas: HTMLCanvasElement): CanvasRenderingContext2D {
  // A canvas returns the same context each time, so the transform set in `fit` holds for later
  // frames.
  return canvas.getContext('2d')!;
}
