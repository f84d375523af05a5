import { Tails } from '#views/tails';
import type { Subject } from './subjects';

const SESSION_HOURS = 3;

declare global {
  interface Window {
    tails?: Tails;
  }
}

/** tails=2, 10 or all: the tracks of the fleet, three hours of them; colour=speed, tack, acc … says what they show. */
export const tails: Subject = (length, { view, keys, wind }) => {
  let t = Number(keys.get('t') ?? 5) * 1000;
  return (_timeS, dt) => {
    const { fleet } = window;
    if (!fleet) return;
    if (!window.tails) {
      const source = { sample: fleet.tracks.sample, onUpdate: null };
      const meta = { start: t - SESSION_HOURS * 3_600_000, end: t + 3_600_000 };
      window.tails = new Tails(view, fleet, source, meta, fleet.myId);
      window.tails.setMode(length);
      window.tails.setMeaning(keys.get('colour') ?? 'boat');
      window.tails.setWind(wind.twd);
    }
    if (!keys.has('t')) t += dt * 1000;
    window.tails.update(t);
  };
};
