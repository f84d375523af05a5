import { wrap360 } from '#base/geo';
import { mulberry32, type Rng, subSeed } from '#base/rng';
import { RADIANS } from './angles';
import { cos, exp, sin } from './exactmath';
import type { GustPatch, WindAt, WindField, WindOptions, WindSample, WindShifts } from './types';

export {
  beaufort,
  formatWind,
  GUSTS,
  parseWind,
  SHIFTS,
  STRENGTHS,
  strengthOf,
  toWindOpts,
  type WindChoice,
  windKey,
} from './wind/choice';

const TAU = 2 * Math.PI;

/** Side of the square that the gusts and lulls repeat on, along and across the base wind, m. */
export const TILE = 1600;
const N_PATCH = 30;
/** Speed at which gusts and lulls come down the course, as a share of the base wind's. */
export const PATCH_DRIFT = 0.75;

const WIND = {
  /** Lightest air that a lull leaves, m/s. */
  least: 0.3,
  /** Share of the speed by which the wind pulses. */
  pulse: 0.07,
  /** Speed of shifts as a share of the base wind's, and the slowest shifts, m/s. */
  shiftTravel: 0.6,
  slowestShift: 1.5,
  /** Degrees that a gust of strength 1 veers the wind. */
  gustVeer: 12,
  /** Radii beyond which a patch is not felt. */
  reach: 2,
  /** A patch fainter than this is not drawn. */
  faint: 0.03,
};

/** A gust or lull on the repeating square at race time 0; `u` runs upwind and `c` across, m. */
interface Patch {
  u: number;
  c: number;
  rad: number;
  /** Peak strength: positive a gust, negative a lull. */
  s: number;
  /** Period of growing and fading, s, and its phase. */
  life: number;
  ph: number;
}

/**
 * The wind of one race: a pure function of seed, options, place and race time. Shifts and gusts come down
 * the course with the air.
 */
export function makeWind(seed: number, options: WindOptions = {}): WindField {
  const draw = mulberry32(subSeed(seed, 'wind'));
  const twd0 = options.twd ?? Math.floor(360 * draw());
  const tws0 = options.tws ?? 3.6 + 2.8 * draw();
  const shifts = drawShifts(draw, tws0, options.shiftK ?? 1);
  const patches = Array.from({ length: N_PATCH }, () => drawPatch(draw, options.gustK ?? 1));
  const drift = PATCH_DRIFT * tws0;
  const upX = sin(twd0 * RADIANS);
  const upZ = -cos(twd0 * RADIANS);

  const at: WindAt = (x, z, t, result = { twd: 0, tws: 0, gust: 0 }) => {
    const along = x * upX + z * upZ;
    const across = z * upX - x * upZ;
    let gust = 0;
    let veer = 0;
    for (const patch of patches) {
      const da = wrapTile(along - patch.u + drift * t);
      if (Math.abs(da) > WIND.reach * patch.rad) continue;
      const dq = wrapTile(across - patch.c);
      const h = (da * da + dq * dq) / (patch.rad * patch.rad);
      if (h > WIND.reach * WIND.reach) continue;
      const felt = exp(-h * h) * strengthNow(patch, t);
      gust += felt;
      if (felt > 0) veer += felt;
    }
    const tau = t + along / shifts.c;
    const shift = shifts.a1 * wave(tau, shifts.p1, shifts.f1) + shifts.a2 * wave(tau, shifts.p2, shifts.f2);
    const pulse = 1 + shifts.s * wave(tau, shifts.ps, shifts.fs);
    result.twd = wrap360(twd0 + shift + WIND.gustVeer * veer);
    result.tws = Math.max(WIND.least, tws0 * pulse * (1 + gust));
    result.gust = gust;
    return result;
  };

  const patchesNear: WindField['patchesNear'] = (x, z, t, radius, max = 16, result = []) => {
    const along = x * upX + z * upZ;
    const across = z * upX - x * upZ;
    let found = 0;
    for (const patch of patches) {
      const s = strengthNow(patch, t);
      if (Math.abs(s) < WIND.faint) continue;
      const da = wrapTile(patch.u - drift * t - along);
      const dq = wrapTile(patch.c - across);
      if (Math.sqrt(da * da + dq * dq) > radius + 2 * patch.rad) continue;
      if (found < max) result[found++] ??= { x: 0, z: 0, r: 0, s: 0 };
      else if (Math.abs(s) <= Math.abs(result[max - 1]!.s)) continue;
      const near = result[found - 1]!;
      near.x = x + da * upX - dq * upZ;
      near.z = z + da * upZ + dq * upX;
      near.r = patch.rad;
      near.s = s;
      rise(result, found - 1);
    }
    result.length = found;
    return result;
  };

  return { seed: seed >>> 0, twd0, tws0, at, patchesNear, shifts };
}

const KEPT_FIELDS = 8;
const keptFields = new Map<number, WindField>();

/** The wind of a seed without options, for use without a race. */
export function windAt(seed: number, x: number, z: number, t: number): WindSample {
  const key = seed >>> 0;
  let field = keptFields.get(key);
  if (!field) {
    field = makeWind(key);
    keptFields.set(key, field);
    const [oldest] = keptFields.keys();
    if (keptFields.size > KEPT_FIELDS) keptFields.delete(oldest!);
  }
  return field.at(x, z, t);
}

/** These fields stay in this order: another order of draws would give every seed another wind. */
function drawShifts(draw: Rng, tws0: number, shiftK: number): WindShifts {
  return {
    a1: (6 + 3.5 * draw()) * shiftK,
    p1: 150 + 150 * draw(),
    f1: TAU * draw(),
    a2: (3 + 2.5 * draw()) * shiftK,
    p2: 60 + 60 * draw(),
    f2: TAU * draw(),
    ps: 90 + 110 * draw(),
    fs: TAU * draw(),
    s: WIND.pulse,
    c: Math.max(WIND.slowestShift, WIND.shiftTravel * tws0),
  };
}

/** The order of the draws counts here too. */
function drawPatch(draw: Rng, gustK: number): Patch {
  const isGust = draw() < 0.6;
  return {
    u: TILE * draw(),
    c: TILE * draw(),
    rad: 50 + 90 * draw(),
    s: (isGust ? 0.2 + 0.25 * draw() : -(0.15 + 0.15 * draw())) * gustK,
    life: 120 + 200 * draw(),
    ph: TAU * draw(),
  };
}

function strengthNow(patch: Patch, t: number): number {
  return patch.s * (0.55 + 0.45 * wave(t, patch.life, patch.ph));
}

function wave(t: number, period: number, phase: number): number {
  return sin((TAU * t) / period + phase);
}

/** Moves a patch up past the weaker ones before it. */
function rise(patches: GustPatch[], place: number): void {
  const patch = patches[place]!;
  let i = place;
  for (; i > 0 && Math.abs(patches[i - 1]!.s) < Math.abs(patch.s); i--) patches[i] = patches[i - 1]!;
  patches[i] = patch;
}

/** The offset to the nearest copy on the repeating square. */
function wrapTile(offset: number): number {
  return offset - TILE * Math.floor(offset / TILE + 0.5);
}
