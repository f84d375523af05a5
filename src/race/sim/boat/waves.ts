import { smooth } from '#base/numbers';
import { sin } from '../exactmath';
import { countDown, given, type StepFrame } from './frame';
import { polarSpeed } from './polar';

/** A swell's period (s), and how its phase changes across the water (radians per metre). */
const SWELL = { seconds: 3.2, perX: 0.013, perZ: 0.017 };
/** Wind speeds between which the chop builds. */
const CHOP = { from: 3, to: 8 };
/** Surfing needs this wind angle, and less wind on open water; a crest lifts the boat in real waves only. */
const SURF = { twa: 105, openWater: 0.15, waves: 0.2, crest: 0.75, baseS: 0.6, wavesS: 1.2 };
/** A pump works off the wind; on a wave or in a gust it starts a surf. Gains are shares of the polar. */
const PUMP = { twa: 50, swell: 0.2, gust: 0.1, surfGain: 0.32, gain: 0.07, surfS: 2.2 };
const KICK = { seconds: 0.5, least: 0.002 };

/** The swell at the boat: chop on the beat, crests to surf on off the wind. */
export function meetWaves(frame: StepFrame): void {
  const { st, cls, env, dt } = frame;
  const waves = given(env.waves, 0);
  frame.sea = waves * smooth(CHOP.from, CHOP.to, st.tws);
  const swell = sin((2 * Math.PI * st.t) / SWELL.seconds + SWELL.perX * st.x + SWELL.perZ * st.z);
  st.wave = swell;
  frame.canSurf =
    cls.surf !== undefined &&
    frame.atwa > SURF.twa &&
    st.tws > cls.surf.from * (1 - SURF.openWater * waves) &&
    st.capsized === 0;
  st.surf = countDown(st.surf, dt);
  if (frame.canSurf && waves > SURF.waves && swell > SURF.crest) {
    st.surf = Math.max(st.surf, SURF.baseS + SURF.wavesS * waves);
  }
}

/** A quick sheet-in adds a little speed, much more when it starts a surf. */
export function pumpSheet(frame: StepFrame): void {
  const { st, inp, cls, dt } = frame;
  if (inp.pump && st.capsized === 0 && frame.atwa > PUMP.twa) {
    const starts = frame.canSurf && ((st.wave ?? 0) > PUMP.swell || frame.wind.gust > PUMP.gust);
    const gain = starts ? PUMP.surfGain : PUMP.gain;
    st.kick = Math.max(st.kick, polarSpeed(cls, frame.atwa, st.tws) * gain);
    if (starts) st.surf = Math.max(st.surf, PUMP.surfS);
    st.lastPump = { t: st.t, starts };
  }
  if (st.kick <= 0) return;
  const push = Math.min(st.kick, (st.kick * dt) / KICK.seconds + KICK.least);
  st.v += push;
  st.kick -= push;
}
