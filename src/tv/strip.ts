import type { RaceBoard } from '#broadcast/board';
import { hms, mmss } from '#broadcast/hud/words';
import type { TvStrip } from '#broadcast/tvs';

const MINUTE = 60_000;

/** The start sequence's flags, by the minutes before the gun between which they fly. */
const FLAGS = [
  { flag: 'flag-class', from: 5, to: 0 },
  { flag: 'flag-p', from: 4, to: 1 },
];

/** What the strip says beside the board: the race's clock, and the flags that fly. Written into `strip`. */
export function writeStrip(strip: TvStrip, board: RaceBoard | null, now: number): void {
  const gun = board?.gun_ms;
  const toGun = gun ? gun - now : 0;
  const isCounting = toGun > 0 && board?.race?.state === 'sequence';
  const isSailing = !!gun && toGun <= 0 && board?.phase !== 'finished';
  strip.T = isCounting ? `−${mmss(1000 * Math.ceil(toGun / 1000))}` : isSailing ? hms(-toGun) : '';
  strip.C = isCounting && toGun < MINUTE ? 'soon' : '';
  strip.F = isCounting ? flagsAt(toGun / MINUTE) : '';
}

function flagsAt(minutes: number): string {
  return FLAGS.filter(({ from, to }) => minutes <= from && minutes > to)
    .map(({ flag }) => `<i class="${flag}"></i>`)
    .join('');
}
