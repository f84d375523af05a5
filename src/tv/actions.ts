import type { HudController } from '#broadcast/hud';
import { raceOver } from '#broadcast/race/outcome';
import type { TvPage } from '#broadcast/tvs';
import { t } from '#texts/lang';
import type { TvClock } from './clock';
import type { Picture } from './picture';

/** What the viewer can do, by keys and by the bar alike. */
export interface Action {
  /** As the help shows them; `KeyboardEvent.key` in lower case. */
  keys: readonly string[];
  does: string;
  run: (key: string) => void;
  /** Its sign on the bar; without one it has keys only. */
  sign?: () => string;
  /** Whether it can be done now; without this, always. */
  isOn?: () => boolean;
}

interface TvParts {
  tvs: TvPage;
  clock: TvClock;
  picture: Picture;
  hud: HudController;
  /** Read anew after a jump, or the panels lag behind the picture. */
  refresh: () => void;
  /** Where a replay begins. */
  start: () => number;
  results: { forced: boolean };
}

const STEP_S = 10;
const LEAP_S = 60;

export function actionsOf(parts: TvParts): Action[] {
  // A session on the water can't be moved about in, until it ends.
  const isOn = () => !parts.clock.isLive;
  return [
    ...replayActions(parts).map((action) => ({ ...action, isOn })),
    ...showActions(parts),
    ...directorActions(parts),
  ];
}

function replayActions({ clock, refresh, start }: TvParts): Action[] {
  const seek = (move: () => void) => () => {
    move();
    refresh();
  };
  return [
    {
      keys: [' '],
      does: t('Play or pause'),
      run: () => clock.toggle(),
      sign: () => (clock.playing ? '❚❚' : '▶'),
    },
    {
      keys: ['arrowleft'],
      does: t('Back 10 seconds'),
      run: seek(() => clock.step(-STEP_S)),
      sign: () => '−10 s',
    },
    {
      keys: ['arrowright'],
      does: t('Forward 10 seconds'),
      run: seek(() => clock.step(STEP_S)),
      sign: () => '+10 s',
    },
    { keys: ['pageup'], does: t('Back a minute'), run: seek(() => clock.step(-LEAP_S)) },
    { keys: ['pagedown'], does: t('Forward a minute'), run: seek(() => clock.step(LEAP_S)) },
    { keys: ['arrowdown'], does: t('Slower'), run: () => clock.change(-1), sign: () => '−' },
    {
      keys: ['arrowup'],
      does: t('Faster'),
      run: () => clock.change(1),
      sign: () => `${clock.speed}× +`,
    },
    { keys: ['home'], does: t('To the start'), run: seek(() => clock.seek(start())) },
  ];
}

function showActions({ tvs, picture, hud, results }: TvParts): Action[] {
  const showResults = () => {
    // Once the race is over they come by themselves, and are there to be put away.
    if (raceOver(tvs.board(), tvs.now())) hud.dismissResults();
    else results.forced = !results.forced;
  };
  return [
    { keys: ['r'], does: t('Results'), run: showResults, sign: () => t('Results') },
    {
      keys: ['m'],
      does: t('Map or 3D'),
      run: () => picture.toggle(),
      sign: () => (picture.isShown ? '2D' : '3D'),
    },
    { keys: ['f'], does: t('Full screen'), run: fullScreen, sign: () => t('Full screen') },
  ];
}

function directorActions({ picture, hud }: TvParts): Action[] {
  const director = () => picture.cast?.director;
  const followRow = (key: string) => {
    const boat = hud.rowIds()[(Number(key) + 9) % 10];
    if (boat) director()?.follow(boat);
  };
  return [
    { keys: ['a'], does: t('Let the director choose'), run: () => director()?.auto(), sign: () => t('Auto') },
    { keys: ['h'], does: t('Hold this shot'), run: () => director()?.hold() },
    { keys: ['n'], does: t('Next shot'), run: () => director()?.step(1) },
    { keys: ['p'], does: t('Previous shot'), run: () => director()?.step(-1) },
    { keys: [...'1234567890'], does: t('Follow a boat by its row'), run: followRow },
  ];
}

function fullScreen(): void {
  const done = document.fullscreenElement
    ? document.exitFullscreen()
    : document.documentElement.requestFullscreen?.();
  done?.catch(() => undefined);
}
