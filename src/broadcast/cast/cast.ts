import type { LiveFeed } from '#session/live';
import type { FleetWind } from '#world/fleet/boats';
import { Director } from '../director';
import type { Shot } from '../director/types';
import type { TvPage } from '../tvs';
import type { ScenePoint } from '../types';
import { Fade } from './camera/fade';
import { PictureShift } from './camera/pictureshift';
import { ShotCamera } from './camera/shotcamera';
import { Sight } from './camera/sight';
import { Sizes } from './camera/sizes';
import { type CourseLayout, NO_COURSE } from './course';
import { Headings } from './manoeuvres';
import type { Stage } from './stage';

/** All that the steps of a frame share. */
export interface Cast extends Stage {
  tvs: TvPage;
  director: Director;
  /** Null in a replay. */
  live: LiveFeed | null;
  /** The moment drawn, epoch ms. */
  t: number;
  wind: FleetWind;
  /** When the race was last looked at, by the page's clock, ms. */
  lookedAt: number;
  /** Null before the director's first answer. */
  shot: Shot | null;
  /** It has just begun. */
  isNewShot: boolean;
  /** The leader's next mark when the shot began. */
  mark: ScenePoint | null;
  /** Where the way there began. */
  from: ScenePoint | null;
  layout: CourseLayout;
  /** Whose finish is the one to see now. */
  finisher: string | null;
  /** Who has finished. */
  home: ReadonlySet<string>;
  /** The boat that carries the camera now. */
  riding: string | null;
  camera: ShotCamera;
  sight: Sight;
  shift: PictureShift;
  fade: Fade;
  sizes: Sizes;
  headings: Headings;
}

export function makeCast(stage: Stage, tvs: TvPage, fadeEl?: HTMLElement | null): Cast {
  // Into the stage's own record, not a copy: its venue and jolts are written there when they have been read.
  return Object.assign(stage, {
    tvs,
    director: new Director(),
    live: null,
    t: stage.meta.start,
    wind: { twd: null, mps: null },
    lookedAt: Number.NEGATIVE_INFINITY,
    shot: null,
    isNewShot: false,
    mark: null,
    from: null,
    layout: NO_COURSE,
    finisher: null,
    home: new Set<string>(),
    riding: null,
    camera: new ShotCamera(),
    sight: new Sight(),
    shift: new PictureShift(),
    fade: new Fade(fadeEl),
    sizes: new Sizes(),
    headings: new Headings(),
  });
}
