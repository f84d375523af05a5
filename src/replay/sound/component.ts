/*
 * Feeds a `Sound` with the wind, the boat's speed and the clock each time `show` is called. The
 * horn times follow once the race is read, and `show` does not wait for them.
 */
import { hornTimes, Sound } from '#sound/sound';
import type { Component } from '../component';
import { readRace } from '../course/gun';
import type { ReplayPage } from '../page';

declare module '../page' {
  interface ReplayPage {
    sound?: Sound;
  }
}

/** What is to be heard aboard the viewer's boat. The settings have its switch. */
export function makeSound(page: ReplayPage): Component | undefined {
  const { settings, clock, fleet, api } = page;
  if (!settings) return undefined;
  const sound = new Sound(settings.soundBtn);
  page.sound = sound;
  void readRace(api).then((race) => {
    sound.horns = hornTimes(race);
  });
  let heardAt = clock.t;
  return {
    show({ now, wind }) {
      const boat = fleet.get(page.my.id);
      const windSpeed = wind?.mps ?? 0;
      const aws = boat?.visible ? (boat.aws ?? windSpeed) : windSpeed;
      // The fourth value is replay time since the last call, so it is negative after a jump back.
      sound.update(aws, boat?.s?.sog ?? 0, clock.t, clock.t - heardAt, clock.playing, now / 1000);
      heardAt = clock.t;
    },
    relang: () => sound.relang(),
  };
}
