import { t } from '#texts/strings';
import { CAMERA_TEXTS, nextCamera } from '../controls/camera';
import type { Game } from '../game';
import { guideOnNow, wishGuide } from '../instruments/guidewish';

interface Switch {
  label: string;
  /** The key of its state's word. */
  state(game: Game): string;
  isOn(game: Game): boolean;
  tap(game: Game): unknown;
}

const flip = (label: string, on: string, off: string, rest: Pick<Switch, 'isOn' | 'tap'>): Switch => ({
  label,
  state: (game) => (rest.isOn(game) ? on : off),
  ...rest,
});

/** The chips of the settings, each with its name and state. */
export const SWITCHES: readonly Switch[] = [
  flip('sound', 'soundOn', 'soundOff', {
    isOn: ({ sound }) => sound.on,
    tap: ({ sound }) => sound.btn.click(),
  }),
  flip('tilt', 'tiltOn', 'tiltOff', { isOn: ({ prefs }) => prefs.tilt, tap: switchTilt }),
  {
    label: 'camera',
    state: ({ prefs }) => CAMERA_TEXTS[prefs.cam],
    isOn: () => false,
    tap: nextCamera,
  },
  flip('guideSet', 'guideOn', 'guideOff', {
    isOn: (game) => (game.running && game.guide ? game.guide.on : guideOnNow(game)),
    tap(game) {
      if (game.running && game.guide) game.guide.toggle();
      else wishGuide(game, !guideOnNow(game));
    },
  }),
  flip('lensOn', 'phoneOnOn', 'phoneOnOff', {
    isOn: ({ prefs }) => prefs.lens !== false,
    tap: ({ prefs }) => {
      prefs.lens = prefs.lens === false;
    },
  }),
  flip('phoneOn', 'phoneOnOn', 'phoneOnOff', {
    isOn: ({ prefs }) => prefs.phone,
    tap: ({ prefs }) => {
      prefs.phone = !prefs.phone;
    },
  }),
];

/** Tells the player when the device does not allow it, or does not feel how it is tilted. */
async function switchTilt({ prefs, input, toast }: Game): Promise<void> {
  const wish = !prefs.tilt;
  const isHad = await input.enableTilt(wish);
  prefs.tilt = wish && isHad;
  if (!isHad) toast(t('noTilt'));
}
