import { byId } from '#base/elements';
import { newMe } from '#race/recorded/ownstats';
import { land, seekRun } from '#race/recorded/seek';
import { t } from '#texts/strings';
import type { Game } from '../game';
import { momentText } from '../sessionpicker/times';
import type { RecordedVoyage } from './voyage';

/** The water is covered at least so long: a jump is never a flash. */
const FADE_MS = 260;
const TOAST_MS = { jumped: 3000, noWater: 3500 };

/** Takes a free sail to another moment of the recording, beside the fleet there. Never fails: the player is told. */
export async function jumpTo(game: Game, voyage: RecordedVoyage, wanted: number): Promise<void> {
  const { run, session } = voyage;
  const race = game.race!;
  if (voyage.isJumping || race.mode !== 'free') return;
  voyage.isJumping = true;
  showFade(true);
  const covered = new Promise((done) => setTimeout(done, FADE_MS));
  const jump = await seekRun(session.data, run, wanted).catch((error) => {
    console.warn('jump', error);
    if (game.running) game.toast(t(error?.key ?? 'sessFail'), TOAST_MS.jumped);
    return null;
  });
  await covered;
  voyage.isJumping = false;
  // Another race has begun meanwhile: the fade is no longer this jump's.
  if (game.race !== race) return;
  if (jump && game.running) {
    land(run, jump, race);
    voyage.me = newMe();
    const world = game.world!;
    voyage.shine(world, jump.ms);
    world.cam.init = false;
    world.frame(0);
    if (jump.spawn) game.toast(t('tlJumped', { time: momentText(jump.ms) }), TOAST_MS.jumped);
    else game.toast(t('tlNoWater'), TOAST_MS.noWater);
  }
  showFade(false);
}

export function showFade(isOn: boolean): void {
  byId('sessFade').classList.toggle('on', isOn);
}
