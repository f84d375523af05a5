/**
 * Sines, powers and their kin from plain arithmetic only. Browsers' own differ in their last digits, and a
 * race drifts apart on them within minutes; these give the same numbers on every device.
 */

const HALF_PI = Math.PI / 2;
/** π/2 in two parts, the first short enough that a whole multiple of it is exact. */
const HALF_PI_HEAD = 1.5707963267341256;
const HALF_PI_TAIL = 6.077100506506192e-11;
/** Beyond this the two parts no longer reduce exactly. */
const REDUCIBLE = 1e6;

export function sin(x: number): number {
  return sineOfQuarter(x, 0);
}

export function cos(x: number): number {
  return sineOfQuarter(x, 1);
}

/** The sine of x plus so many right angles. */
function sineOfQuarter(x: number, quarters: number): number {
  const near = x > REDUCIBLE || x < -REDUCIBLE ? x % (2 * Math.PI) : x;
  const turns = Math.round(near / HALF_PI);
  const rest = near - turns * HALF_PI_HEAD - turns * HALF_PI_TAIL;
  const quadrant = (turns + quarters) & 3;
  const size = quadrant & 1 ? smallCos(rest) : smallSin(rest);
  return quadrant & 2 ? -size : size;
}

function smallSin(x: number): number {
  const s = x * x;
  return (
    x *
    (1 -
      (s / 6) *
        (1 - (s / 20) * (1 - (s / 42) * (1 - (s / 72) * (1 - (s / 110) * (1 - (s / 156) * (1 - s / 210)))))))
  );
}

function smallCos(x: number): number {
  const s = x * x;
  return (
    1 -
    (s / 2) *
      (1 -
        (s / 12) *
          (1 -
            (s / 30) * (1 - (s / 56) * (1 - (s / 90) * (1 - (s / 132) * (1 - (s / 182) * (1 - s / 240)))))))
  );
}

/** The angle of the point (x, y), radians from −π to π; 0 at the origin. */
export function atan2(y: number, x: number): number {
  const rise = Math.abs(y);
  const run = Math.abs(x);
  if (rise === 0 && run === 0) return 0;
  const slope = rise < run ? rise / run : run / rise;
  const octant = atanToOne(slope);
  const quadrant = rise < run ? octant : HALF_PI - octant;
  const angle = x < 0 ? Math.PI - quadrant : quadrant;
  return y < 0 ? -angle : angle;
}

/** Twice halved, the angle is small enough for a short series. */
function atanToOne(slope: number): number {
  const half = slope / (1 + Math.sqrt(1 + slope * slope));
  const quarter = half / (1 + Math.sqrt(1 + half * half));
  const s = quarter * quarter;
  let sum = 0;
  for (let odd = 21; odd >= 1; odd -= 2) sum = 1 / odd - s * sum;
  return 4 * quarter * sum;
}

const LN2_HEAD = 0.6931471803691238;
const LN2_TAIL = 1.9082149292705877e-10;
const MOST_DOUBLINGS = 1023;

/** 2 to the power of every whole number from −1023 to 1023. */
const POWERS_OF_TWO = (() => {
  const powers = new Float64Array(2 * MOST_DOUBLINGS + 1);
  powers[MOST_DOUBLINGS] = 1;
  for (let i = 1; i <= MOST_DOUBLINGS; i++) {
    powers[MOST_DOUBLINGS + i] = powers[MOST_DOUBLINGS + i - 1]! * 2;
    powers[MOST_DOUBLINGS - i] = powers[MOST_DOUBLINGS - i + 1]! / 2;
  }
  return powers;
})();

export function exp(x: number): number {
  if (x < -708) return 0;
  if (x > 709) return Number.POSITIVE_INFINITY;
  const doublings = Math.round(x / Math.LN2);
  const rest = x - doublings * LN2_HEAD - doublings * LN2_TAIL;
  let sum = 1;
  for (let i = 13; i >= 1; i--) sum = 1 + (rest / i) * sum;
  return sum * POWERS_OF_TWO[doublings + MOST_DOUBLINGS]!;
}

/** The natural logarithm of a positive number. */
export function log(x: number): number {
  if (!(x > 0)) return x === 0 ? Number.NEGATIVE_INFINITY : Number.NaN;
  if (x === Number.POSITIVE_INFINITY) return x;
  let mantissa = x;
  let doublings = 0;
  while (mantissa > Math.SQRT2) {
    mantissa /= 2;
    doublings++;
  }
  while (mantissa < Math.SQRT1_2) {
    mantissa *= 2;
    doublings--;
  }
  const ratio = (mantissa - 1) / (mantissa + 1);
  const s = ratio * ratio;
  let sum = 0;
  for (let odd = 21; odd >= 1; odd -= 2) sum = 1 / odd + s * sum;
  return doublings * LN2_HEAD + (doublings * LN2_TAIL + 2 * ratio * sum);
}

/** A power of a number that is not negative. */
export function pow(base: number, power: number): number {
  return base > 0 ? exp(power * log(base)) : 0;
}
