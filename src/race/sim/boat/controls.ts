/*
 * Moves the sheet, rudder, de-power, reef and centreboard toward what the input or the automatic
 * crew wants, each at a limited rate. `chooseControls` leaves its answer in `frame.choice` and
 * `moveControls` reads it there, so the choice has to come first in a step.
 */
import { clamp } from '#base/numbers';
import { approach } from '../angles';
import type { AutoChoice } from '../types';
import { autoChoice, autoControls } from './autocontrols';
import { given, type StepFrame } from './frame';

/** How fast each control moves, per second. */
const RATE = { sheet: 1.6, rudder: 5, depower: 0.8, board: 0.7 };
/** True wind angles of the automatic centreboard; the band between keeps it from hunting. */
const BOARD_TWA = { lift: 118, keepUp: 100 };

const scratchChoice = autoChoice();

/** What a good crew would do now, when it is asked. */
export function chooseControls(frame: StepFrame): void {
  const { st, inp, cls } = frame;
  if (!inp.autoTrim && !inp.autoHike && !inp.hikeToFlat) {
    frame.choice = null;
    st.auto = null;
    return;
  }
  let choice: AutoChoice = scratchChoice;
  if (inp.autoHike) {
    // The boat keeps a choice of its own here; the scratch one is shared and overwritten by the
    // next boat that uses it.
    st.auto ??= autoChoice();
    choice = st.auto;
  } else st.auto = null;
  // Undefined lets `autoControls` find and ease the sheet itself; otherwise it works out the hike
  // for the sheet set by hand.
  const sheetNow = inp.autoTrim ? undefined : biasedSheet(frame, given(inp.sheet, st.sheet));
  frame.choice = autoControls(cls, st, frame.aw, frame.aws, st.spinUp > 0.5, sheetNow, choice);
}

function biasedSheet(frame: StepFrame, sheet: number): number {
  return clamp(sheet + given(frame.inp.sheetBias, 0), 0, 1);
}

export function moveControls(frame: StepFrame): void {
  const { st, inp, cls, choice, dt } = frame;
  const sheet = inp.autoTrim && choice ? choice.sheet : given(inp.sheet, st.sheet);
  st.sheet = approach(st.sheet, biasedSheet(frame, sheet), RATE.sheet * dt);
  st.rudder = approach(st.rudder, clamp(given(inp.rudder, 0), -1, 1), RATE.rudder * dt);
  const depower = given(inp.depower, inp.autoHike && choice ? choice.depower : 0);
  st.depower = approach(st.depower, cls.depower ? clamp(depower, 0, 1) : 0, RATE.depower * dt);
  if (cls.reef) moveReef(frame, cls.reef.s);
  if (cls.board) st.board = approach(st.board, wantsBoardUp(frame) ? 1 : 0, RATE.board * dt);
}

function moveReef({ st, inp, dt }: StepFrame, seconds: number): void {
  const reef = st.reef ?? 0;
  const wanted = inp.reef ? 1 : 0;
  // Compared before the move, so it still holds in the step that completes the reef.
  st.reefing = Math.abs(wanted - reef) > 0.001;
  st.reef = approach(reef, wanted, dt / seconds);
}

function wantsBoardUp({ st, inp, atwa }: StepFrame): boolean {
  if (!inp.autoBoard) return Boolean(inp.board);
  // At 110° a board that is fully down stays down, while one already raised stays up until 100°.
  return atwa > (st.board === 0 ? BOARD_TWA.lift : BOARD_TWA.keepUp);
}
