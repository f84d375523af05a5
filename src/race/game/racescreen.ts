import { byId } from '#base/elements';
import type { Race } from '#race/sim/race';
import type { Game } from './game';

const RACE_PARTS = ['top', 'hud', 'bottom', 'labels'];
/** What races put up for a while. */
const PASSING_PARTS = ['hint', 'msg', 'penList', 'lesson', 'sigBar'];
const SHEET_AT_START = 0.4;

export function showRaceScreen(game: Game, race: Race): void {
  for (const id of RACE_PARTS) byId(id).hidden = false;
  Object.assign(game.input, { enabled: true, sheet: SHEET_AT_START, hike: 0 });
  byId('hud').classList.toggle('wet', Boolean(race.cls.water));
  showControls(game, race);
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
