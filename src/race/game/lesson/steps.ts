import type { Race } from '#race/sim/race';

/** How far somebody has come with the lesson. */
export interface Pupil {
  step: number;
  /** Spent in this step, seconds. */
  s: number;
  /** Has steered to that side. */
  left: boolean;
  right: boolean;
  /** Has had the bow where no boat can sail. */
  inZone: boolean;
}

interface Step {
  /** Its text's key. */
  text: string;
  /** What is made to catch the eye. */
  points?: 'dial' | 'noGo';
  /** Seconds after which the next step comes anyway. */
  longest: number;
  isDone?(pupil: Pupil, race: Race): boolean;
}

const STEERED = 0.4;
const STEERING_S = 2.5;
/** Degrees off the no-go angle: the bow is in, and well out again. */
const IN_ZONE = 3;
const OUT_OF_ZONE = 12;

const hasFingers = () => matchMedia('(pointer: coarse)').matches;

export const STEPS: readonly Step[] = [
  {
    get text() {
      return hasFingers() ? 'learn1Touch' : 'learn1Keys';
    },
    longest: 7,
    isDone: ({ left, right, s }) => left && right && s > STEERING_S,
  },
  { text: 'learn2', points: 'dial', longest: 4 },
  {
    text: 'learn3',
    points: 'noGo',
    longest: 8,
    isDone: ({ inZone }, { me, cls }) => inZone && Math.abs(me.st.twa) > cls.noGo + OUT_OF_ZONE,
  },
  { text: 'learn4', longest: 2.2 },
];

export const newPupil = (): Pupil => ({ step: 0, s: 0, left: false, right: false, inZone: false });

/** Follows the pupil through one frame; true when a step is done. After the last one, `step` is past all steps. */
export function learn(pupil: Pupil, race: Race, rudder: number, dt: number): boolean {
  const { isDone, points, longest } = STEPS[pupil.step]!;
  pupil.s += dt;
  if (rudder < -STEERED) pupil.left = true;
  if (rudder > STEERED) pupil.right = true;
  if (points === 'noGo' && Math.abs(race.me.st.twa) < race.cls.noGo + IN_ZONE) pupil.inZone = true;
  if (pupil.s <= longest && !isDone?.(pupil, race)) return false;
  pupil.step++;
  pupil.s = 0;
  return true;
}
