import type { BoatClass } from '#race/sim/types';

export type Control =
  'assist' | 'pump' | 'bail' | 'right' | 'board' | 'reef' | 'flatSail' | 'dep' | 'hail' | 'phone';

interface Crewing {
  cls: BoatClass;
  /** The player trims and hikes. */
  sailor: boolean;
  /** In a live room, where players use signals in place of hails. */
  isLive: boolean;
  hasPhone: boolean;
}

/** When a race has a control; in the rail's order, from the bottom up. */
const HAS: Readonly<Record<Control, (crewing: Crewing) => unknown>> = {
  assist: () => true,
  pump: ({ sailor }) => sailor,
  bail: ({ cls }) => cls.water,
  right: ({ cls }) => cls.capsize,
  board: ({ sailor, cls }) => sailor && cls.board,
  reef: ({ cls }) => cls.reef,
  flatSail: ({ sailor, cls }) => sailor && cls.depower && cls.depowerToggle,
  dep: ({ sailor, cls }) => sailor && cls.depower && !cls.depowerToggle,
  hail: ({ isLive }) => !isLive,
  phone: ({ hasPhone }) => hasPhone,
};

export function controlsOf(crewing: Crewing): Control[] {
  return (Object.keys(HAS) as Control[]).filter((control) => HAS[control](crewing));
}
