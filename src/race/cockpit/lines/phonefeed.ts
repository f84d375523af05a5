/*
 * Translates the race into the phone's own terms and hands the result to its display. The data,
 * race and options objects are kept and overwritten at each call.
 */
import { wrap360 } from '#base/geo';
import type { Race } from '#race/sim/race';
import { type PhoneHud, phoneDataFrom } from '../phone';
import { DEMO, type PhoneDataOptions, type PhoneRace } from '../phone/data';

const DEGREES = 180 / Math.PI;

/** Tells the phone on board what it would measure there. */
export class PhoneFeed {
  private readonly data = { ...DEMO };
  private readonly told: PhoneRace = { kind: 'countdown', msToGun: 0, raceMs: 0, ocs: false };
  private readonly options: PhoneDataOptions = { unit: 'kn' };

  feed(phone: PhoneHud, race: Race): void {
    const { data, told, options } = this;
    const { me, t, mode, cls } = race;
    const { x, z } = me.st;
    const next = race.next();
    told.kind = t < 0 ? 'countdown' : me.p.finished === null ? 'racing' : 'finished';
    // Race time is in seconds and negative before the gun: at −30 this gives 30000 ms to go.
    told.msToGun = -1000 * t;
    told.raceMs = 1000 * t;
    told.ocs = me.p.ocs;
    options.race = mode === 'free' ? null : told;
    // North is towards negative z, so a mark straight along positive x bears 90°, and one along
    // negative x wraps from −90° to 270°.
    options.markBrgDeg = next && wrap360(Math.atan2(next.x - x, z - next.z) * DEGREES);
    options.tS = t;
    phone.set(phoneDataFrom(me.st, cls, null, options, data));
  }
}
