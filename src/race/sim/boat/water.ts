import { given, type StepFrame } from './frame';

/** Degrees of heel past the rail that let in a class's `fill` per second. */
const RAIL_DEGREES = 6;
/** Spray comes over on a beat in waves: share per second for each m/s of wind above `tws`. */
const SPRAY = { share: 0.004, twa: 60, tws: 6 };

/** Water over the rail and over the bow, and what the bailer takes out again. */
export function takeWater(frame: StepFrame): void {
  const { st, inp, cls, env, dt } = frame;
  const { water } = cls;
  if (!water) return;
  const submerged = frame.heel - water.at;
  if (submerged > 0 && st.capsized === 0) st.water += water.fill * (submerged / RAIL_DEGREES) * dt;
  const waves = given(env.waves, 0);
  if (waves > 0 && frame.atwa < SPRAY.twa && st.tws > SPRAY.tws) {
    st.water += SPRAY.share * waves * (st.tws - SPRAY.tws) * dt;
  }
  st.water = Math.min(1, st.water);
  if (st.bailing) st.water = Math.max(0, st.water - (inp.bailTap ? water.tap : water.bail * dt));
}
