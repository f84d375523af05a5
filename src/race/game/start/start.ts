import type { World } from '#race/world/world';
import { t } from '#texts/strings';
import type { Game } from '../game';
import { loadPicture } from '../picture';
import type { Voyage } from '../voyage';
import { NoStart } from './nostart';
import { showRaceScreen } from './racescreen';
import { planSolo } from './solo';

const NOTE_MS = 3500;
const SOUND_HINT_MS = 2600;
const PICTURE_BACK_MS = 10_000;

/** From the wish to sail to the first frame of the race. `isWanted` tells whether nothing else was asked for since. */
export async function startRace(
  game: Game,
  wish: Voyage | undefined,
  isWanted: () => boolean,
): Promise<void> {
  const { components, loadScreen, prefs } = game;
  const picture = loadPicture(game);
  // Its failure is met where it is awaited below; if the places fail first, that alone is told.
  picture.catch(() => {});
  if (!game.venues.rows.length) await game.venues.read();
  const voyage = wish ?? planSolo(game);
  const world = await picture;
  const venue = await world.setVenue(voyage.venue);
  if (!isWanted()) return;
  voyage.shine(world);
  loadScreen.show(t('loading'), 0.7);
  const race = await makeRace(voyage, venue);
  if (!isWanted()) return;
  game.voyage = voyage;
  game.race = race;
  components.tell('raceMade', race);
  await world.setRace(race, voyage.ghosts?.(race), new Set(prefs.layers));
  await pictureBack(game, world);
  if (!isWanted()) return;
  loadScreen.hide();
  showRaceScreen(game, race);
  components.tell('raceBegins', race);
  if (voyage.kind !== 'recorded') {
    prefs.races = (prefs.races ?? 0) + 1;
    game.savePrefs();
  }
  game.paused = false;
  game.running = true;
  world.view.renderer.domElement.focus({ preventScroll: true });
  game.sheets.fetchAll().catch((error) => console.warn('sheets', error));
  if (voyage.note) game.toast(voyage.note, NOTE_MS);
  else if (!game.sound.on && !game.isTeaching) game.toast(t('m_tapSound'), SOUND_HINT_MS);
}

/** Nobody sails blind: waits a while for a picture that the device has taken away. */
async function pictureBack({ loadScreen }: Game, world: World): Promise<void> {
  if (!world.isLost) return;
  loadScreen.show(t('pictureGone'));
  await new Promise((done) => {
    world.view.renderer.domElement.addEventListener('webglcontextrestored', done, { once: true });
    setTimeout(done, PICTURE_BACK_MS);
  });
  if (world.isLost) throw new NoStart('pictureGone');
}

async function makeRace(voyage: Voyage, venue: Parameters<Voyage['makeRace']>[0]) {
  try {
    return await voyage.makeRace(venue);
  } catch (error) {
    if (error instanceof Error && error.message === 'no course') throw new NoStart('noCourse');
    throw error;
  }
}
