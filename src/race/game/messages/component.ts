import type { Component } from '../component';
import type { Game } from '../game';
import { messageOf } from './texts';

/** Says what happens to the player's boat, as far as the boat's own controls have not said it. */
export function makeMessages({ say, toast, sound }: Game): Component {
  /** When each kind of message was last shown, race seconds. */
  const said = new Map<string, number>();
  const reset = () => said.clear();
  return {
    raceLeft: reset,
    raceReset: reset,
    raceEvent(event, race) {
      const message = messageOf(event, race);
      if (!message) return false;
      const { text, look, ms, everyS = 0 } = message;
      // The rule is no part of the kind: while a boat comes near, the one that asks to keep clear may change.
      const kind = `${event.kind} ${event.what ?? ''}`;
      if (race.t - (said.get(kind) ?? Number.NEGATIVE_INFINITY) < everyS) return true;
      said.set(kind, race.t);
      if (look === 'toast') toast(text, ms);
      else say(text, look, ms);
      if (event.kind === 'ocs' && sound.on) sound.horn('1short');
      return true;
    },
  };
}
