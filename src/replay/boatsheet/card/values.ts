/*
 * Builds the labelled cells that describe one boat at the playhead. Pose, wind, speed and course
 * are gathered once into a single moment, and the cell functions read from it, so that speed and
 * VMG agree on whether they are meant over the ground or through the water. Distance, time under
 * way, top speed and turns are instead looked up in the tracks and manoeuvres for the clock's
 * time. What is not known becomes a missing value, in several cells with the reason beside it.
 */
import { type Cell, MISSING } from '#base/cells';
import { angDiff } from '#base/geo';
import { fmtDuration } from '#base/units';
import { countUpTo } from '#session/manoeuvres';
import type { Pose, RosterEntry, WindReading } from '#session/types';
import { throughWater } from '#session/weather/manual';
import { t } from '#texts/lang';
import type { ReplayPage } from '../../page';
import { heelOf, isFixed, poseOf } from '../facts';

export type Seen = Pick<
  ReplayPage,
  'fleet' | 'tracks' | 'clock' | 'weather' | 'units' | 'manoeuvres' | 'activity'
>;

interface Moment {
  page: Seen;
  id: string;
  isFixed: boolean;
  hasData: boolean;
  pose: Pose | null;
  wind: WindReading | null;
  /** Over the ground; through the water where a current is known. */
  sog: number | null;
  course: number | null;
  through: boolean;
  /** Why nothing is known of the boat now; empty where the card has said it already. */
  nothing: string | null;
}

/**
 * The order here is the order of the cells returned. Each function gives back a cell even when its
 * value is unknown, so their number does not change as the playhead moves.
 */
const CELLS: readonly ((moment: Moment) => Cell)[] = [
  speed,
  heel,
  heading,
  towardWind,
  sailed,
  underWay,
  topSpeed,
  turns,
];

/** All that the recording tells of a boat at the playhead. */
export function valuesOf(page: Seen, info: RosterEntry): Cell[] {
  const moment = momentOf(page, info);
  return CELLS.map((cell) => cell(moment));
}

/** Speed toward the wind, in the speed's own unit; negative away from it. */
export function vmg(
  sog: number | null | undefined,
  course: number | null | undefined,
  twd: number | null | undefined,
): number | null {
  // `Number.isFinite` turns away null and undefined as well as NaN, which is what the assertions
  // on the next line rely on. A speed of 0 passes.
  if (![sog, course, twd].every(Number.isFinite)) return null;
  // The cosine does not care on which side the wind is. A speed of 6 at 60° to the wind gives 6 ×
  // 0.5 = 3; at 120° it gives −3.
  return sog! * Math.cos((angDiff(course!, twd!) * Math.PI) / 180);
}

/** What is known of a boat at the playhead, before any words. */
export function momentOf(page: Seen, info: RosterEntry): Moment {
  const { tracks, weather, clock } = page;
  const { id } = info;
  const hasData = tracks.hasData(id);
  const pose = poseOf(page, id);
  // Marks and stations are given no current, so the weather is asked for one only for boats that
  // sail.
  const current = isFixed(info) ? null : weather.currentAt(clock.t);
  // The heading stands in where the pose has no course over the ground. Without a pose both go in
  // as null.
  const { sog, cog, through } = throughWater(pose?.sog ?? null, pose?.cog ?? pose?.hdg ?? null, current);
  return {
    page,
    id,
    isFixed: isFixed(info),
    hasData,
    pose,
    wind: weather.windAt(clock.t),
    sog,
    course: cog,
    through,
    nothing: pose ? null : hasData ? t('no position at this moment') : '',
  };
}

function speed({ page, sog, through, nothing }: Moment): Cell {
  const label = through ? t('speed through the water') : t('speed');
  // `nothing` is null only while there is a pose, so "not reported" is said of a boat whose place
  // is known but whose speed is not.
  if (sog === null) return { label, value: MISSING, why: nothing ?? t('not reported') };
  return { label, value: page.units.speed(sog), unit: page.units.speedUnit };
}

function heel({ page, id, isFixed, pose, nothing }: Moment): Cell {
  const label = t('heel');
  // The side of the heel is dropped: −12.4 and 12.4 both read 12°.
  if (pose?.att) return { label, value: `${Math.round(Math.abs(heelOf(page, id, pose)))}°` };
  const unknown = page.tracks.hasAttitude.has(id)
    ? t('no heel at this moment')
    : t('no heel data from this phone');
  // For a mark or station its own reason comes first, even where it has no position either.
  return { label, value: MISSING, why: isFixed ? t('a mark does not heel') : (nothing ?? unknown) };
}

function heading({ pose, nothing }: Moment): Cell {
  const label = t('heading');
  // The other way round from the course in `momentOf`: here the heading is preferred, and the
  // course only fills in for it.
  const degrees = pose?.hdg ?? pose?.cog ?? null;
  if (degrees === null) return { label, value: MISSING, why: nothing ?? t('not moving') };
  return { label, value: `${Math.round(degrees)}°` };
}

function towardWind({ page, isFixed, sog, course, through, wind, nothing }: Moment): Cell {
  const made = vmg(sog, course, wind?.twd);
  if (made === null) {
    // The wind is named first: the course is given as the reason only once the wind is known.
    const unknown = wind ? t('needs a course') : t('needs the wind');
    const why = isFixed ? t('a mark does not sail') : (nothing ?? unknown);
    return { label: t('VMG'), value: MISSING, why };
  }
  // The sign moves into the label and the figure is shown without it, so −3 is handed on as 3
  // under "VMG downwind". Exactly 0 counts as upwind.
  const label = made >= 0 ? t('VMG upwind') : t('VMG downwind');
  return {
    label: through ? `${label} · ${t('through the water')}` : label,
    value: page.units.speed(Math.abs(made)),
    unit: page.units.speedUnit,
  };
}

function sailed({ page, id }: Moment): Cell {
  const stats = page.tracks.statsAt(id, page.clock.t);
  return { label: t('sailed so far'), value: stats ? page.units.dist(stats.dist) : MISSING };
}

function underWay({ page, id }: Moment): Cell {
  const stats = page.tracks.statsAt(id, page.clock.t);
  return { label: t('under way'), value: stats ? fmtDuration(stats.moving) : MISSING };
}

function topSpeed({ page, id }: Moment): Cell {
  const label = t('top speed so far');
  const stats = page.tracks.statsAt(id, page.clock.t);
  if (!stats) return { label, value: MISSING };
  return { label, value: page.units.speed(stats.top), unit: page.units.speedUnit };
}

function turns({ page, id, isFixed, hasData, wind }: Moment): Cell {
  const label = t('tacks · gybes');
  if (!hasData) return { label, value: MISSING };
  if (isFixed) return { label, value: MISSING, why: t('a mark does not sail') };
  const { tacks, gybes, turns } = countUpTo(page.manoeuvres.of(id), page.clock.t);
  // Tacks and gybes already counted stay on show even if the wind is not known now. With no wind
  // and none of either, only plain turns can be told: 5 of them read "5" under the label for
  // turns.
  if (wind || tacks || gybes) return { label, value: `${tacks} · ${gybes}` };
  return { label: t('turns'), value: String(turns), why: t('tacks need the wind') };
}
