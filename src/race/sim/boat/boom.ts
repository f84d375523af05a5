import { sgn } from '../angles';
import { ease, type StepFrame } from './frame';
import { trimOf } from './sail';
import { countCrossing } from './wind';

/** Within 12° of dead astern a boat under way sails by the lee instead of gybing. */
const BY_THE_LEE = { aw: 168, v: 0.2 };
const BACKED_BOOM = 30;
const SWING_S = 0.22;

/** Reads the trim, and swings the boom to its side: a gybe when that happens off the wind. */
export function trimSail(frame: StepFrame): void {
  const { st, cls, aw } = frame;
  const trim = trimOf(cls, st.sheet, aw, frame.trim);
  const side = -sgn(frame.awa) as 1 | -1;
  if (side !== st.boomSide && (aw < BY_THE_LEE.aw || st.v < BY_THE_LEE.v)) {
    st.boomSide = side;
    if (aw > 90 && st.capsized === 0) countCrossing(frame, 'gybe');
  }
  const boom = st.backing ? -BACKED_BOOM : trim.boom;
  st.boom = ease(st.boom, st.boomSide * boom, SWING_S, frame.dt);
  st.eff = trim.eff;
  st.trimErr = trim.err;
  st.trim = trim.word;
}
