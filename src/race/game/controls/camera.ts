/*
 * Carries the camera kept in the preferences over to the world, the input and the button's label;
 * switching stores the next camera before it is shown.
 */
import { byId, pictured } from '#base/elements';
import type { World } from '#race/world/world';
import { t } from '#texts/strings';
import type { Game } from '../game';
import { CAMERAS } from '../prefs';

export const CAMERA_TEXTS = { chase: 'camChase', helm: 'camHelm', top: 'camTop', free: 'camFree' };

/** Looks from where the player has chosen to. */
export function showCamera({ prefs, input }: Game, { cam }: World): void {
  cam.mode = prefs.cam;
  cam.init = false;
  input.freeLook = prefs.cam === 'free';
  byId('camBtn').replaceChildren(...pictured(`🎥 ${t(CAMERA_TEXTS[prefs.cam])}`));
}

export function nextCamera(game: Game): void {
  const { prefs, world } = game;
  // From the last index the remainder is 0, so the list starts over.
  prefs.cam = CAMERAS[(CAMERAS.indexOf(prefs.cam) + 1) % CAMERAS.length]!;
  game.savePrefs();
  // Without a world the choice is only stored.
  if (world) showCamera(game, world);
}
