import type { Assist } from '#race/sim/types';
import { t } from '#texts/strings';
import type { Game } from '../game';
import { showControls } from '../start/racescreen';

const TOAST_MS = 2600;

/** Who trims and hikes from now on: in the race that is sailed, and in the next ones. */
export function switchAssist(game: Game, assist: Assist): void {
  const { prefs, race, running, input } = game;
  prefs.assist = assist;
  game.savePrefs();
  if (!race || !running) return;
  race.assist = assist;
  // The sail stays where it is.
  input.sheet = race.me.st.sheet;
  input.hike = race.input.hike = 0;
  showControls(game, race);
  game.components.tell('assistChanged', race);
  game.toast(t(assist === 'sailor' ? 'assistNowSailor' : 'assistNowEasy'), TOAST_MS);
}
