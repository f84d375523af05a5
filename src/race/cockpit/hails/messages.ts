import type { RaceEvent, RaceEventKind } from '#race/sim/types';
import { t } from '#texts/strings';
import type { Look } from '../around';

/** A line for the player. Without a look it is a small one. */
interface Message {
  text: string;
  ms: number;
  look?: Look;
}

type Tell = (event: RaceEvent, isSailor: boolean) => Message | null | undefined;

/** Quality of a roll tack. */
const ROLL = { good: 0.7, some: 0.25 };

/** What the player's own boat tells; undefined leaves an event to others. */
const MINE: Partial<Record<RaceEventKind, Tell>> = {
  rollTack: ({ q = 0 }) => ({
    text: t(q > ROLL.good ? 'm_rollGood' : q > ROLL.some ? 'm_rollOk' : 'm_rollLate'),
    look: q > ROLL.some ? 'good' : '',
    ms: 1800,
  }),
  pumpOk: () => ({ text: t('m_pumpOk'), ms: 1600 }),
  yellowFlag: (event) => rule(t('m_yellow', { what: breach(event) }), 9000),
  lateDrop: () => rule(t('m_lateDrop'), 4000),
  spinUp: () => ({ text: t('m_spinUp'), ms: 1400 }),
  spinDown: () => ({ text: t('m_spinDown'), ms: 1400 }),
  capsize: (_, isSailor) => rule(t(isSailor ? 'm_capsizeDrill' : 'm_capsizeAuto'), 6000),
  foul(event) {
    if (event.rule !== 'kinetics') return undefined;
    return rule(`${t('m_k42foul', { what: breach(event) })} ${t('k42_line')}`, 6000);
  },
  tack: () => null,
  gybe: () => null,
  bridgeLow: ({ clearance, mast }) => rule(t('bridgeLow', { c: clearance ?? '?', m: mast ?? '?' }), 4000),
};

/** Of other boats, nobody wants to read these. */
const QUIET: ReadonlySet<RaceEventKind> = new Set([
  'rollTack',
  'spinUp',
  'spinDown',
  'tack',
  'gybe',
  'pumpOk',
  'yellowFlag',
  'lateDrop',
  'bridgeLow',
]);

/** What the player reads about an event: null for nothing at all, undefined when that is for others to say. */
export function messageOf(event: RaceEvent, isSailor: boolean): Message | null | undefined {
  if (event.kind === 'markMoved') return { text: t('autoMarkMoved'), look: 'good', ms: 4500 };
  if (!event.mine) return QUIET.has(event.kind) ? null : undefined;
  return MINE[event.kind]?.(event, isSailor);
}

function rule(text: string, ms: number): Message {
  return { text, look: 'rule', ms };
}

function breach({ what }: RaceEvent): string {
  return t(`what_${what ?? 'pump'}`);
}
