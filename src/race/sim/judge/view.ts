/*
 * Flattens a boat's state and its class's size into one `RuleBoat`, which `writeRuleView`
 * overwrites and returns, so a kept reference changes with the next write.
 */
import type { BoatClass, RaceBoat, RuleBoat } from '../types';

export function ruleView(): RuleBoat {
  return { id: '', x: 0, z: 0, hdg: 0, twa: 0, boomSide: 1, v: 0, length: 0, beam: 0 };
}

export function writeRuleView({ id, st }: RaceBoat, cls: BoatClass, result: RuleBoat): RuleBoat {
  result.id = id;
  result.x = st.x;
  result.z = st.z;
  result.hdg = st.hdg;
  result.twa = st.twa;
  result.boomSide = st.boomSide;
  result.v = st.v;
  result.length = cls.length;
  result.beam = cls.beam;
  return result;
}
