import type { Race } from '#race/sim/race';
import type { BoatClass, BoatState } from '#race/sim/types';
import { t } from '#texts/strings';

interface Advice {
  kind: Kind;
  text: string;
}

/** The most urgent first. */
const KINDS = ['bad', 'warn', 'plain'] as const;
type Kind = (typeof KINDS)[number];

/** From here on a matter is worth a line. */
const WORTH = { helm: 0.3, windwardHeel: 10, shadow: 0.06, reefTws: 7.6 };
const HOISTING = { from: 0.02, to: 0.98 };
const AUTO = { hike: 0.08, leeward: -0.15, depower: 0.2, board: 0.5, stamina: 0.2 };
/** Up to here the wind is light, m/s. */
const LIGHT_TWS = 4;

/** What the player should know about the boat right now. */
export function adviceOn({ me, cls, input, mode, assist }: Race): Advice[] {
  const { st } = me;
  const lines: Advice[] = [];
  const add = (kind: Kind, text: string) => lines.push({ kind, text });
  const isUpright = st.capsized <= 0;
  const shadow = st.shadow ?? 0;

  if (assist === 'easy' && st.auto) add('plain', t('autoIs', { what: autoWork(st, cls).join(' · ') }));
  else if (st.bailing) add('plain', `${t('bailing')} ${percent(st.water)} %`);
  // The tiller pulls then, too, but hiking would make it worse.
  if (isUpright && st.heel * (st.awa < 0 ? -1 : 1) > WORTH.windwardHeel) add('bad', t('windwardHeel'));
  else if (isUpright && Math.abs(st.helm) > WORTH.helm) add('warn', t('helmPull'));
  if (shadow > WORTH.shadow) add('warn', t('dirtyAir', { p: percent(shadow) }));
  if (cls.reef && !input.reef && st.tws > WORTH.reefTws && mode !== 'free') add('warn', t('reefSuggest'));
  if (st.spinUp > HOISTING.from && st.spinUp < HOISTING.to) {
    add('plain', t(st.spinWant ? 'm_hoisting' : 'm_dropping'));
  }
  return lines.sort((a, b) => KINDS.indexOf(a.kind) - KINDS.indexOf(b.kind));
}

/** What the boat does by itself for a player who only steers. */
function autoWork(st: BoatState, cls: BoatClass): string[] {
  if (st.capsized > 0) return [t('m_capsizeAuto')];
  const { hike, eased } = st.auto!;
  const work = [hiking(hike, st.tws)];
  if (eased) work.push(t('autoEase'));
  if (st.depower > AUTO.depower) work.push(t('autoDepower'));
  if (st.bailing) work.push(t('autoBail'));
  if (cls.board && st.board > AUTO.board) work.push(t('autoBoardUp'));
  if (st.stamina < AUTO.stamina) work.push(t('autoTired'));
  return work;
}

/** Downwind the weight comes in as well, in any wind: the sail hardly heels the boat there. */
function hiking(hike: number, tws: number): string {
  if (hike > AUTO.hike) return t('autoHike', { p: percent(Math.min(1, hike)) });
  return t(hike < AUTO.leeward && tws < LIGHT_TWS ? 'autoLeeward' : 'autoSitIn');
}

function percent(share: number): number {
  return Math.round(100 * share);
}
