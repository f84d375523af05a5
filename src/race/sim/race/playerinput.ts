import { clamp } from '#base/numbers';
import type { Race } from '../race';
import type { StepInput } from '../types';

/** Without easy assist, a hike that rises to this counts as a flatten. */
const FLATTEN_HIKE = 0.6;

/**
 * The player's controls for one step, written into `result`; the waiting one-shot actions are taken. With
 * easy assist the boat trims, hikes, bails and rights itself.
 */
export function playerInput(
  { input, pulses, assist }: Race,
  hikeBefore: number,
  result: StepInput,
): StepInput {
  const easy = assist === 'easy';
  const hike = within(input.hike, -1);
  const flattened = !easy && hike >= FLATTEN_HIKE && hikeBefore < FLATTEN_HIKE;
  result.rudder = within(input.rudder, -1);
  result.sheet = within(input.sheet, 0);
  result.hike = hike;
  result.hikeToFlat = !easy;
  result.spin = input.spin;
  result.board = input.board;
  result.reef = input.reef;
  result.autoTrim = easy;
  result.autoHike = easy;
  result.autoBail = easy;
  result.autoBoard = easy;
  result.autoRight = easy;
  result.rollAuto = easy;
  result.depower = easy ? undefined : within(input.depower, 0);
  result.bail = !easy && input.bail;
  result.bailTap = !easy && pulses.has('bail');
  result.right = input.right;
  result.rightTap = pulses.has('right');
  result.pump = !easy && pulses.has('pump');
  result.flatten = pulses.has('flatten') || flattened;
  result.speedK = undefined;
  pulses.clear();
  return result;
}

/** A control that is not a number counts as released. */
function within(value: number, low: number): number {
  return Number.isFinite(value) ? clamp(value, low, 1) : 0;
}
