import { byId } from '#base/elements';
import type { Race } from '#race/sim/race';
import type { Game } from '../game';

const RACE_PARTS = ['top', 'hud', 'bottom', 'labels'];
/** What races put up for a while. */
const PASSING_PARTS = ['hint', 'msg', 'penList', 'lesson', 'sigBar'];
/** The sheet is `held` a little out. In more wind than `strong` (m/s) it is all the way `out` and the crew hikes, or a
 *  dinghy would capsize before its player has a hand free. */
const SHEET_AT_START = { held: 0.4, out: 1, strong: 7, hike: 0.5 };

export function showRaceScreen(game: Game, race: Race): void {
  for (const id of RACE_PARTS) byId(id).hidden = false;
  game.input.enabled = true;
  takeSheet(game, race);
  byId('hud').classList.toggle('wet', Boolean(race.cls.water));
  showControls(game, race);
}

/** How a boat waits for its player, at the beginning of each start. */
export function takeSheet({ input }: Game, { wind, me }: Race): void {
  const isStrong = wind.tws0 > SHEET_AT_START.strong;
  input.sheet = me.st.sheet = isStrong ? SHEET_AT_START.out : SHEET_AT_START.held;
  input.hike = 0;
  if (isStrong) me.st.hike = SHEET_AT_START.hike;
}

export function hideRaceScreen(): void {
  for (const id of [...RACE_PARTS, ...PASSING_PARTS]) byId(id).hidden = true;
}

/** The pads of a sailor, who trims and hikes, or of a player who only steers. */
export function showControls({ input }: Game, { assist }: Race): void {
  input.sailor = assist === 'sailor';
  byId('sheetPad').hidden = byId('hikeBtn').hidden = !input.sailor;
  byId('hud').classList.toggle('sailor', input.sailor);
}
