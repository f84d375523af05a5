import type { Race } from '#race/sim/race';
import type { RaceEvent } from '#race/sim/types';
import { t } from '#texts/strings';
import type { Around } from '../around';
import { call } from './calls';
import { HAIL_MS, Hubbub } from './hubbub';

export type PlayerHail = 'starboard' | 'room' | 'protest';

const TEXTS: Readonly<Record<string, string>> = {
  room: 'hailRoom',
  protest: 'hailProtest',
  up: 'hailUp',
  hold: 'hailHold',
};
const REPLY_MS = 2800;
const MUTED_MS = 2400;

/** What boats call out to one another, seen and heard. */
export class Hails {
  private readonly hubbub = new Hubbub();
  /** The player has been told that hails can be heard with the sound on. */
  private mute = false;

  constructor(private readonly around: Pick<Around, 'world' | 'sound' | 'toast'>) {}

  reset(): void {
    this.mute = false;
    this.hubbub.reset();
  }

  /** The player's own call is always heard. */
  shout(kind: PlayerHail): void {
    this.show('me', kind);
    this.sound(kind);
  }

  /** Another boat calls. */
  hear(id: string, kind: string, now = performance.now()): void {
    if (!this.hubbub.admits(id, now)) return;
    this.show(id, kind);
    if (this.hubbub.isAudible(now)) this.sound(kind);
  }

  /** A boat answers the player, or nobody does. */
  reply({ id, reply, t: raceTime }: RaceEvent, { boats, me }: Race): void {
    const boat = boats.find((each) => each.id === id);
    const metres = boat ? Math.hypot(boat.st.x - me.st.x, boat.st.z - me.st.z) : 0;
    if (!this.hubbub.isNearest(raceTime, metres)) return;
    this.around.toast(t(reply ?? '', { who: boat?.sail ?? '' }), REPLY_MS);
  }

  private show(id: string, kind: string): void {
    this.around.world.bubble(id, t(TEXTS[kind] ?? 'hailStarboard'), HAIL_MS);
  }

  private sound(kind: string): void {
    if (call(this.around.sound, kind) || this.mute) return;
    this.mute = true;
    this.around.toast(t('hailMuted'), MUTED_MS);
  }
}
