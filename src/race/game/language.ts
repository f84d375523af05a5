import { byId } from '#base/elements';
import { comesLate, loadLang, pickLang, rememberLang, sharedChoice } from '#texts/gametext';
import type { LangId } from '#texts/languages';
import { t } from '#texts/strings';
import type { Game } from './game';
import type { GamePrefs } from './prefs';

/** What the page's document says by itself: the texts of elements, and the names that only a screen reader speaks. */
const TEXTS = {
  steerCap: 'steer',
  sheetOut: 'sheetOut',
  sheetIn: 'sheetIn',
  hikeBtn: 'hike',
  spinBtn: 'spin',
};
const LABELS = {
  gl: 'mode',
  pauseBtn: 'menu',
  steerPad: 'steer',
  sheetPad: 'sheet',
  soundBtn: 'sound',
  pos: 'positions',
  guideBtn: 'guideBtn',
  sigBtn: 'signals',
};

export function firstLang(keys: URLSearchParams, prefs: GamePrefs): LangId {
  return pickLang({
    param: keys.get('lang'),
    saved: prefs.lang ?? sharedChoice(),
    nav: [...navigator.languages],
  });
}

/** Speaks a language from now on, English when its texts cannot be read. */
export async function speak(game: Game, id: LangId): Promise<void> {
  game.lang = await loadLang(id);
  for (const [element, key] of Object.entries(TEXTS)) byId(element).textContent = t(key);
  for (const [element, key] of Object.entries(LABELS)) {
    byId(element).setAttribute('aria-label', t(key));
    if (element.endsWith('Btn')) byId(element).title = t(key);
  }
  game.components.tell('relang');
  game.sheets.redraw();
  if (game.lang !== id) void comesLate(id).then((isThere) => (isThere ? speak(game, id) : undefined));
}

/** The player picked a language, for all of the site's pages. */
export async function pickLanguage(game: Game, id: LangId): Promise<void> {
  game.prefs.lang = id;
  game.savePrefs();
  rememberLang(id);
  await speak(game, id);
}
