import { tryAgain, WHILE_WAITING } from '#base/tryagain';
import { t } from '#texts/strings';
import type { Game } from './game';
import type { SheetName } from './sheettable';
import { hideRaceScreen } from './start/racescreen';
import type { Voyage } from './voyage';

/** How long the player can read why there is no race. */
const READING_MS = 2500;

/** Counts what was asked for: only the latest wish comes true. */
let wishes = 0;

export function sail(game: Game, voyage?: Voyage): Promise<void> {
  return attempt(game, { text: t('loading'), failure: 'loadFail' }, async (isWanted) => {
    const { startRace } = await tryAgain(() => import('./start/start'), WHILE_WAITING);
    await startRace(game, voyage, isWanted);
  });
}

/** Ends what is sailed for something that takes its time. When that fails, the player is told why and gets the menu;
 *  `failure` is the key of what to say of trouble without a key of its own. `isWanted` tells whether nothing else was
 *  asked for since. */
export async function attempt(
  game: Game,
  { text, failure }: { text: string; failure: string },
  work: (isWanted: () => boolean) => Promise<void>,
): Promise<void> {
  const wish = ++wishes;
  const isWanted = () => wish === wishes;
  leave(game);
  game.sheets.hide();
  game.loadScreen.show(text, 0.1);
  try {
    await work(isWanted);
  } catch (error) {
    console.warn('race', error);
    if (!isWanted()) return;
    game.loadScreen.fail(t(keyOf(error) ?? failure));
    await new Promise((done) => setTimeout(done, READING_MS));
    if (isWanted()) toMenu(game);
  }
}

export function toMenu(game: Game): void {
  toSheet(game, 'menu');
}

/** Ends what is sailed and opens a sheet that the next sail is chosen on. */
export function toSheet(game: Game, name: SheetName): void {
  wishes++;
  leave(game);
  hideRaceScreen();
  game.loadScreen.hide();
  void game.sheets.show(name);
}

/** Ends what is sailed. Its race stays, for whoever draws it or still reads its results. */
function leave(game: Game): void {
  game.running = game.paused = false;
  game.input.enabled = false;
  game.components.tell('raceLeft');
}

function keyOf(error: unknown): string | null {
  return error instanceof Error && 'key' in error ? String(error.key) : null;
}
